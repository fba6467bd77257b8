#include "ads/banner_room.h"

#include <algorithm>

#include "ads/google_ads_manager.h"
#include "core/preferences.h"
#include "engine/engine.h"

namespace QV {
namespace {

constexpr float kUsual = 78, kNarrowPhone = 420, kHighest = 0.4f;  // pixels of a narrow phone; of the screen's height
constexpr float kWidestPhone = 9 / 16.0f;                          // to its height

}  // namespace

float BannerRoom::Phone_Bar() { return engine::Screen::safe_area().y / engine::Screen::pixels_per_unit(); }

float BannerRoom::Phone_Width() {
  const auto width = static_cast<float>(engine::Screen::width()), height = static_cast<float>(engine::Screen::height());
  return std::min(width, height * kWidestPhone);
}

void BannerRoom::Lay_Strip(engine::Rect& strip) {
  strip.set_anchors({0, 0}, {1, 0});
  strip.set_pivot({0.5f, 0});
  strip.set_position({});
  strip.set_size({0, kStrip + Phone_Bar()});
}

std::optional<float> BannerRoom::Measured(const QVPreferences& state) {
  const auto height = state.qv_google_ads_manager ? state.qv_google_ads_manager->Banner_Height() : std::nullopt;
  const bool sound = height && *height > 1 && *height < kHighest * static_cast<float>(engine::Screen::height());
  return sound ? height : std::nullopt;
}

float BannerRoom::Pixels(const QVPreferences& state) {
  return Measured(state).value_or(kUsual * std::max(1.0f, Phone_Width() / kNarrowPhone));
}

}  // namespace QV
