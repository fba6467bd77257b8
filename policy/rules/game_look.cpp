#include "policy/rules/game_look.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "policy/rules/press_feel.h"

namespace QV::Policy {
namespace {

struct Preset {
  std::string_view dot, background;
};
constexpr Preset kPresets[] = {{"AA77FF", "D0F4F4"}, {"35358C", "FFE3ED"}, {"6A4646", "F2FFE6"}, {"267D7D", "C8FFC4"}};

}  // namespace

float GameLook::GeometryWidth(float width, float world_per_pixel) { return width + std::max(0.f, world_per_pixel); }

float GameLook::FeatherAlpha(float v, float geometry_px) {
  return geometry_px > 0 ? std::clamp(std::min(v, 1 - v) * geometry_px, 0.f, 1.f) : 1;
}

float GameLook::LineGrowth(float elapsed) { return PressFeel::EaseOut(elapsed / 0.15f); }

double Contrast::Linear(double c) {
  if (c <= 0) return 0;
  if (c >= 1) return 1;
  return c <= 0.04045 ? c / 12.92 : std::pow((c + 0.055) / 1.055, 2.4);
}

double Contrast::Luminance(double r, double g, double b) {
  return 0.2126 * Linear(r) + 0.7152 * Linear(g) + 0.0722 * Linear(b);
}

double Contrast::RatioAgainstWhite(double r, double g, double b) { return 1.05 / (Luminance(r, g, b) + 0.05); }
double Contrast::RatioAgainstBlack(double r, double g, double b) { return (Luminance(r, g, b) + 0.05) / 0.05; }

bool Contrast::PreferBlackOn(double r, double g, double b) {
  return RatioAgainstBlack(r, g, b) >= RatioAgainstWhite(r, g, b);
}

double Contrast::Ratio(double luminance, double other) {
  return (std::max(luminance, other) + 0.05) / (std::min(luminance, other) + 0.05);
}

bool ColourRepair::NeedsSwap(std::string_view stored_dot, std::string_view stored_background) {
  return std::ranges::any_of(kPresets, [&](const Preset& preset) {
    return Same(stored_dot, preset.background) && Same(stored_background, preset.dot);
  });
}

bool ColourRepair::Same(std::string_view a, std::string_view b) { return Lower(a) == Lower(b); }

}  // namespace QV::Policy
