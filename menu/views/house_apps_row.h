#pragma once
#include <string_view>
#include <vector>

#include "ads/rules/house_apps.h"
#include "core/component.h"
#include "engine/interface.h"

namespace QV {

class Widgets;

// Our other apps, at the end of the settings' list: a fan of tiles that is dealt out when it comes into view. A tap
// opens them all (house_apps_list.cpp).
class QVHouseAppsRow final : public QVComponent {
 public:
  // Under what a scroll view moves; none without an app to show.
  static Ref<QVHouseAppsRow> Build_Section(const Ref<QVPreferences>& state, const Widgets& content,
                                           const Policy::HouseAppsCore* core);
  void Row_Tapped();
  void Open_Modal();
  void Close_Modal();

  Ref<engine::Object> modal;  // the whole list, while it is open

 protected:
  void OnEnable() override { since = 0; }
  void OnLateFrame() override;

 private:
  using App = Policy::HouseApps::Entry;
  struct Tile {
    Ref<engine::Object> object;
    int distance;  // from the middle one, to the left below 0
  };
  struct Caster {
    Ref<engine::Image> image;
    float alpha;
  };

  void Make(const Widgets& section, int each_side);
  static void Icon_Face(const Widgets& tile, const App& app, float side);
  static engine::Image& Make_Caster(const Widgets& tile, float side, float blur, float drop, float alpha);
  bool Scrolled_Into_View() const;
  void Pose();
  void Log(std::string_view action, std::string_view app) const;

  void Add_Head(const Widgets& page);
  void Make_Row(const Widgets& list, const App& app);
  std::string Link_Of(const App& app) const;
  void App_Tapped(const App& app);
  float Bottom_Reserve_Units() const;

  Policy::HouseApps::List apps;
  Ref<engine::Object> row;
  std::vector<Tile> tiles;
  std::vector<Caster> casters;
  float since = 0;  // it came into view, once for each switching on; without the time under cards
  bool shown_logged = false;
};

}  // namespace QV
