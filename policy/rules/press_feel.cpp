/*
 * Pure arithmetic for press feedback, the progress HUD and toast timing: nothing is stored, so
 * callers keep the clocks and pass them in on each call.
 */
#include "policy/rules/press_feel.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"

namespace QV::Policy {

PressFeel::PressLook PressFeel::LookFor(bool fill_visible, bool child_art_visible) {
  return fill_visible || !child_art_visible ? StateLayer : ScaleOnly;
}

float PressFeel::Luma(float r, float g, float b) { return 0.2126f * r + 0.7152f * g + 0.0722f * b; }

bool PressFeel::LayerIsWhiteFor(float r, float g, float b) { return Luma(r, g, b) < 0.5f; }

bool PressFeel::LabelCanBeLayer(float fill_r, float fill_g, float fill_b, float label_r, float label_g, float label_b) {
  // A white label (1.0) on a fill of luma 0.8 differs by only 0.2 and is refused.
  return std::abs(Luma(fill_r, fill_g, fill_b) - Luma(label_r, label_g, label_b)) >= 0.25f;
}

float PressFeel::PressedScaleFor(float width, float height) {
  const float larger = std::max(width, height);
  // Takes about 24 units off the larger side within the limits: 400 gives 0.94, below 300 it stays
  // at 0.92, above 800 at 0.97. A size of zero, as before layout, gives 0.95.
  return larger > 0 ? std::clamp(1 - 24 / larger, 0.92f, 0.97f) : 0.95f;
}

float PressFeel::EaseOut(float t) {
  if (t <= 0) return 0;
  if (t >= 1) return 1;
  const float left = 1 - t;
  return 1 - left * left * left;
}

float PressFeel::ReleaseAt(float from, float seconds) {
  if (seconds <= 0) return from;
  if (seconds >= 0.4f) return 1;
  // kAtRest is kDecay / kPulse, which makes the starting speed zero. From 0.92 the scale
  // overshoots to about 1.016 near 0.175 s, then settles.
  constexpr double kDecay = 9.047786737476633, kPulse = 17.955404853960246, kAtRest = 0.5039032431218644;
  const double s = seconds;
  const double swing = std::cos(kPulse * s) + kAtRest * std::sin(kPulse * s);
  return static_cast<float>(1 + (from - 1.0) * std::exp(-kDecay * s) * swing);
}

// Only the label decides; the alert name is ignored.
std::string_view ProgressHud::KindFor(std::string_view, std::string_view label) {
  return label.starts_with("Ad in") ? "countdown" : "background";
}

const ProgressHud::Style& ProgressHud::StyleFor(std::string_view kind) {
  static constexpr Style kCountdown{"countdown", false, 0.97f, 0.9f, 0.3f, 0.12f, "out_cubic", "in_cubic"};
  static constexpr Style kBackground{"background", false, 0.6f, 0.92f, 0.2f, 0.14f, "out_cubic", "in_cubic"};
  // An unknown kind gets the background style.
  return kind == kCountdown.Kind ? kCountdown : kBackground;
}

float ProgressHud::ToastSecondsFor(std::string_view message) {
  // 40 characters stay 3.6 s; up to 10 get the minimum of 2 s, and 66 or more the maximum of 5 s.
  return std::clamp(1.4f + 0.055f * static_cast<float>(Characters(message)), 2.f, 5.f);
}

double ProgressHud::WatchdogClockStart(double clock_start, double now, double last_poll, bool focused) {
  // With the last poll at 10 and now at 13, the gap of 3 s counts as time away and the clock
  // restarts at 13. A negative last_poll never does.
  const bool was_away = last_poll >= 0 && now - last_poll > 2;
  return !focused || was_away ? now : clock_start;
}

bool ProgressHud::WatchdogExpired(double clock_start, double now, float max_seconds) {
  return now - clock_start >= max_seconds;
}

float ProgressHud::SweepEase(float phase) {
  if (phase <= 0) return 0;
  if (phase >= 1) return 1;
  // The halves meet at 0.5: both formulas give 0.5 there.
  if (phase < 0.5f) return 4 * phase * phase * phase;
  const float left = 2 - 2 * phase;
  return 1 - left * left * left / 2;
}

}  // namespace QV::Policy
