#pragma once
#include <string_view>

namespace QV::Policy {

// The sticks between dots and centre: lines with a soft edge one pixel wide.
struct GameLook {
  static constexpr bool LineGrows = false;     // sticks appear whole
  static constexpr bool StreakEnabled = true;  // a flying shot leaves a short streak

  static float GeometryWidth(float width, float world_per_pixel);
  // Asleep: the painter feathers lines by itself. v: 0 at one edge of the line, 1 at the other.
  static float FeatherAlpha(float v, float geometry_px);
  static float LineGrowth(float elapsed);
};

// Relative luminance and contrast ratios of colours with channels from 0 to 1 as stored.
struct Contrast {
  static double Linear(double c);
  static double Luminance(double r, double g, double b);
  static double RatioAgainstWhite(double r, double g, double b);
  static double RatioAgainstBlack(double r, double g, double b);
  static bool PreferBlackOn(double r, double g, double b);
  static double Ratio(double luminance, double other);
};

// An earlier version could store a preset's dot and background colours in reverse order.
struct ColourRepair {
  static bool NeedsSwap(std::string_view stored_dot, std::string_view stored_background);
  static bool Same(std::string_view a, std::string_view b);
};

}  // namespace QV::Policy
