#pragma once
#include <array>
#include <span>

namespace QV::Policy {

struct FeelCore;

// How fast the game asks to be drawn, and how a measured frame compares with what the panel can show.
struct QVFramePacing {
  static int TargetFpsFor(bool is_ios) { return is_ios ? 120 : 60; }
  static int TargetFpsFor(bool is_ios, bool simple_mode, const FeelCore* policy);
  static float ExpectedFps(float panel_refresh_hz, int target_fps);
  static float FpsRatio(float measured_fps, float expected_fps);
  static float PerFrameScale(float delta_seconds);  // for steps tuned at 60 frames a second; at most 1
  static float VblankMs(float refresh_hz);
  // Whether no whole number of display refreshes makes this frame time.
  static bool IsImpossibleAt(float frame_ms, float refresh_hz, float tolerance_ms = 1);
  static int CountImpossibleAt(std::span<const float> samples_ms, int count, float refresh_hz);
};

// The mean of the last five frame times.
class FrameSmoothing {
 public:
  float Push(float delta_time);  // seconds; answers the mean
  void Reset() { *this = {}; }

 private:
  std::array<float, 5> samples{};
  int count = 0, next = 0;
};

}  // namespace QV::Policy
