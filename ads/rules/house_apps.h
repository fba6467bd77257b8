#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace QV::Policy {

struct HouseAppsCore;

// Our other apps: the catalogue "id|name|tagline|iOS link|Android link;…", and the fan of their tiles in the menu. A
// distance counts tiles from the middle one, to the left below 0; lengths are canvas units.
struct HouseApps {
  struct Entry {
    std::string Id;
    std::string Name;
    std::string Line;
    std::string IosUrl;
    std::string AndroidUrl;

    bool operator==(const Entry&) const = default;
  };
  using List = std::vector<Entry>;

  static std::optional<List> TryParse(std::string_view text);
  static List Parse(const HouseAppsCore* core);               // the record's, or the built-in ones
  static int IndexOf(const List& apps, std::string_view id);  // -1: none
  static bool RowDue(const HouseAppsCore* core, int play_dates, int level);

  // --- links and icons
  static bool IsLink(std::string_view text);  // empty, or a web link
  static bool Linkable(const Entry& app, std::string_view running) { return app.Id != running; }
  static std::string UrlFor(const Entry& app, bool ios, std::string_view ios_fallback,
                            std::string_view android_fallback);
  static std::string TagIos(const std::string& url, std::string_view campaign, std::string_view provider);
  static std::string SpritePath(std::string_view id);  // "" for an id that would lead out of the icons' folder

  // --- the fan
  static constexpr float TileSize = 190;  // of the middle one
  static std::vector<int> RowIndices(int count, int centre, int each_side);
  static float TileScale(int distance);
  static float TileOffset(int distance);
  static float RowWidth(int each_side);
  static float TightShadowAlpha(int distance) { return distance == 0 ? 0.12f : 0.06f; }
  static float SoftShadowAlpha(int distance) { return distance == 0 ? 0.22f : 0; }

  static constexpr float FloatSeconds = 3.2f;         // down and up again
  static float IdleFloat(float seconds);              // how far it has sunk
  static float FloatShadow(float seconds);            // the strength of its shadow meanwhile
  static float DealtAt(int distance, float seconds);  // 0 … 1 of the way out from the middle

  static float ListBottomPadding(float banner_height, float margin);
};

}  // namespace QV::Policy
