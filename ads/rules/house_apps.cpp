/*
 * Reads the catalogue of our other apps, builds their links, and lays out and moves the fan of
 * tiles. A single bad entry rejects the whole text, and Parse then takes the built-in list. In the
 * fan, RowIndices picks the tiles, while size, place and movement follow from distance and time,
 * with no state kept between calls.
 */
#include "ads/rules/house_apps.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <numbers>
#include <numeric>

#include "base/numbers.h"
#include "policy/rules/core/house_apps.h"

namespace QV::Policy {
namespace {

constexpr std::size_t kMostApps = 40, kLongestId = 12;
constexpr int kMostEachSide = 5;
constexpr float kOverlap = 0.07f;  // of a middle tile
constexpr float kFloatDepth = 3;
constexpr float kDealSeconds = 0.64f, kDealApart = 0.075f;
constexpr int kDealSteps = 4;  // tiles further out start together

int EachSide(int wanted) { return std::clamp(wanted, 0, kMostEachSide); }

}  // namespace

bool HouseApps::IsLink(std::string_view text) {
  const std::string start = Lower(text.substr(0, 8));
  return text.empty() || start.starts_with("http://") || start == "https://";
}

std::optional<HouseApps::List> HouseApps::TryParse(std::string_view text) {
  List apps;
  for (const std::string& piece : Split(text, ';')) {
    if (Trim(piece).empty()) continue;
    std::vector<std::string> fields = Split(piece, '|');
    if (fields.size() < 3) return std::nullopt;
    // Missing links become empty, which IsLink accepts, and fields past the fifth are dropped.
    fields.resize(5);
    for (std::string& field : fields) field = std::string(Trim(field));
    Entry app{fields[0], fields[1].empty() ? fields[0] : fields[1], fields[2], fields[3], fields[4]};
    if (app.Id.empty() || Characters(app.Id) > kLongestId || !IsLink(app.IosUrl) || !IsLink(app.AndroidUrl))
      return std::nullopt;
    // IndexOf finds the first match, so it couldn't reach a second app with the same id.
    if (std::ranges::find(apps, app.Id, &Entry::Id) != apps.end()) return std::nullopt;
    apps.push_back(std::move(app));
    if (apps.size() > kMostApps) return std::nullopt;
  }
  // Nothing but blanks counts as no list, which lets Parse fall back.
  if (apps.empty()) return std::nullopt;
  return apps;
}

HouseApps::List HouseApps::Parse(const HouseAppsCore* core) {
  auto apps = TryParse(OrShipped(core).house_apps_list);
  return apps ? *apps : TryParse(Shipped::house_apps).value_or(List());
}

int HouseApps::IndexOf(const List& apps, std::string_view id) {
  const auto found = std::ranges::find(apps, id, &Entry::Id);
  return found == apps.end() ? -1 : static_cast<int>(found - apps.begin());
}

bool HouseApps::RowDue(const HouseAppsCore* core, int play_dates, int level) {
  const HouseAppsCore& record = OrShipped(core);
  return record.house_apps_enabled && play_dates >= record.house_apps_min_play_dates &&
         level >= record.house_apps_min_level;
}

// --- links and icons

std::string HouseApps::UrlFor(const Entry& app, bool ios, std::string_view ios_fallback,
                              std::string_view android_fallback) {
  const std::string& own = ios ? app.IosUrl : app.AndroidUrl;
  const std::string_view fallback = ios ? ios_fallback : android_fallback;
  return !own.empty() ? own : IsLink(fallback) ? std::string(fallback) : "";
}

std::string HouseApps::TagIos(const std::string& url, std::string_view campaign, std::string_view provider) {
  campaign = Trim(campaign), provider = Trim(provider);
  // A link with a query stays as it is, since a second question mark wouldn't start new
  // parameters.
  if (url.empty() || campaign.empty() || provider.empty() || url.find('?') != std::string::npos) return url;
  return url + "?ct=" + std::string(campaign) + "&pt=" + std::string(provider);
}

std::string HouseApps::SpritePath(std::string_view id) {
  const bool leads_out = id.find_first_of("/\\") != id.npos || id.find("..") != id.npos;
  return leads_out ? "" : "HouseApps/" + std::string(id);
}

// --- the fan

std::vector<int> HouseApps::RowIndices(int count, int centre, int each_side) {
  if (count <= 0) return {};
  if (centre < 0 || centre >= count) centre = 0;
  // At the ends the row gets shorter and doesn't shift: of 10 tiles, centre 1 with 3 each side
  // gives 0 to 4.
  const int first = std::max(0, centre - EachSide(each_side)), last = std::min(count - 1, centre + EachSide(each_side));
  std::vector<int> indices(static_cast<std::size_t>(last - first + 1));
  std::iota(indices.begin(), indices.end(), first);
  return indices;
}

// 1 in the middle, about 0.62 next to it and 0.45 after that.
float HouseApps::TileScale(int distance) { return 1 / (0.62f * static_cast<float>(std::abs(distance)) + 1); }

float HouseApps::TileOffset(int distance) {
  float offset = 0;
  // Each step is half of both neighbours' widths less the overlap: for distance 1, (1 + 0.617) / 2
  // - 0.07 = 0.739 tiles, about 140 units.
  for (int i = 1; i <= std::abs(distance); ++i) offset += (TileScale(i - 1) + TileScale(i)) / 2 - kOverlap;
  return std::copysign(offset * TileSize, static_cast<float>(distance));
}

float HouseApps::RowWidth(int each_side) {
  const int outermost = EachSide(each_side);
  // The offsets reach the centres of the outermost tiles, so half a tile is added on either side:
  // about 398 units for 1 each side.
  return 2 * TileOffset(outermost) + TileSize * TileScale(outermost);
}

// Runs from 0 to -6 at 1.6 seconds and back to 0 at 3.2.
float HouseApps::IdleFloat(float seconds) {
  return (1 - std::cos(2 * std::numbers::pi_v<float> * seconds / FloatSeconds)) * -kFloatDepth;
}

// 1 at rest and 0.7 at the lowest point, where IdleFloat is -6.
float HouseApps::FloatShadow(float seconds) { return IdleFloat(seconds) / (2 * kFloatDepth) * 0.3f + 1; }

float HouseApps::DealtAt(int distance, float seconds) {
  // Distance 1 starts after 0.075 seconds, 4 and beyond after 0.3.
  const float start = kDealApart * static_cast<float>(std::min(std::abs(distance), kDealSteps));
  const float left = 1 - std::clamp((seconds - start) / kDealSeconds, 0.0f, 1.0f);
  // Fast at first, then slowing: halfway through its time a tile is at 0.875.
  return 1 - left * left * left;
}

float HouseApps::ListBottomPadding(float banner_height, float margin) {
  return std::max(0.0f, banner_height) + std::max(0.0f, margin);
}

}  // namespace QV::Policy
