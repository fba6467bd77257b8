#include "social/share_card_art.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <map>

#include "base/numbers.h"
#include "core/preferences.h"
#include "core/theming.h"
#include "policy/rules/game_look.h"

namespace QV {
namespace {

using engine::Colour, engine::Picture, engine::PicturePtr;

constexpr float kDimmed = 0.8962264f;  // green in the dark
constexpr float kBox = 320, kHub = 62, kReach = 138, kDot = 17, kStick = 5;

float Smooth(float t) { return t * t * (3 - 2 * t); }
std::uint32_t White(float alpha) {
  return static_cast<std::uint32_t>(Policy::RoundHalfEven(255 * alpha)) << 24 | 0xFFFFFF;
}

// A board with a dot for each day, in white.
PicturePtr Ring_Of_Days(int days) {
  static std::map<int, PicturePtr> drawn;
  PicturePtr& picture = drawn[days];
  if (picture) return picture;
  const float middle = kBox / 2, dot = std::min(kDot, 290 / static_cast<float>(days));
  char part[80];
  std::snprintf(part, sizeof part, "O%.1f,%.1f,%.1f", middle, middle, kHub);
  std::string balls = part, sticks;
  for (int i = 0; i < days; ++i) {
    const float turn = 2 * engine::kPi * static_cast<float>(i) / static_cast<float>(days);
    const float x = middle + kReach * std::sin(turn), y = middle - kReach * std::cos(turn);
    std::snprintf(part, sizeof part, "O%.2f,%.2f,%.2f", x, y, dot);
    balls += part;
    std::snprintf(part, sizeof part, "M%.1f %.1fL%.2f %.2f", middle, middle, x, y);
    sticks += part;
  }
  return picture = Picture::Drawing({{sticks, kStick, {}, {}}, {balls, 0, {}, {}}}, kBox, kBox);
}

}  // namespace

QVShareCardArt::Colours QVShareCardArt::Colours::Of(State state, bool dark) {
  Colours colours{Theme::Ground(dark), Theme::Ink(dark), Theme::kPassed, Theme::kFailed, Theme::kActivated};
  if (state && state->qv_theming) {
    const QVTheming& theme = *state->qv_theming;
    colours = {dark ? theme.dark_color_1 : theme.light_color_1, dark ? theme.dark_color_2 : theme.light_color_2,
               theme.success_color, theme.fail_color, theme.activated_color};
  }
  if (dark) colours.success = Mix({0, 0, 0}, colours.success, kDimmed);
  return colours;
}

Colour QVShareCardArt::Contrasting(Colour ground) {
  return Policy::Contrast::PreferBlackOn(ground.r, ground.g, ground.b) ? Colour{0, 0, 0} : Colour{1, 1, 1};
}

QVShareCardArt::Hero QVShareCardArt::For(State state, const Policy::ShareCards::Moment& moment) {
  using Policy::ShareCards;
  if (moment.Kind == "streak") return {Ring_Of_Days(ShareCards::HatDays[ShareCards::HatIndexFor(moment.Streak)]), true};
  if (moment.Kind != "medal" && moment.Kind != "anniversary") return {};
  if (const PicturePtr medal = state ? state->Medal_Image(moment.Medal) : nullptr) return {medal};
  return moment.Kind == "medal" ? Hero{} : Hero{Ring_Of_Days(*std::rbegin(ShareCards::HatDays)), true};
}

PicturePtr QVShareCardArt::Glow() {
  constexpr int kSide = 128;
  constexpr float kMiddle = (kSide - 1) / 2.0f;
  static const PicturePtr glow = [] {
    std::vector<std::uint32_t> pixels;
    for (int i = 0; i < kSide * kSide; ++i) {
      const auto x = static_cast<float>(i % kSide) - kMiddle, y = static_cast<float>(i / kSide) - kMiddle;
      pixels.push_back(White(Smooth(std::clamp(1 - std::hypot(x, y) / kMiddle, 0.0f, 1.0f))));
    }
    return Picture::FromPixels(kSide, kSide, std::move(pixels));
  }();
  return glow;
}

PicturePtr QVShareCardArt::Fade() {
  constexpr int kWidth = 4, kHeight = 64;
  static const PicturePtr fade = [] {
    std::vector<std::uint32_t> pixels;
    for (int i = 0; i < kWidth * kHeight; ++i)
      pixels.push_back(White(Smooth(1 - static_cast<float>(i / kWidth) / (kHeight - 1))));
    return Picture::FromPixels(kWidth, kHeight, std::move(pixels));
  }();
  return fade;
}

}  // namespace QV
