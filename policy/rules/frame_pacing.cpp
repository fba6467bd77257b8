#include "policy/rules/frame_pacing.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "policy/rules/core/feel.h"

namespace QV::Policy {

int QVFramePacing::TargetFpsFor(bool is_ios, bool simple_mode, const FeelCore* policy) {
  return TargetFpsFor(is_ios && (!simple_mode || OrShipped(policy).ios_120_fps));
}

float QVFramePacing::ExpectedFps(float panel_refresh_hz, int target_fps) {
  const float panel = panel_refresh_hz > 0 ? panel_refresh_hz : 60;
  return target_fps > 0 ? std::min(panel, static_cast<float>(target_fps)) : panel;
}

float QVFramePacing::FpsRatio(float measured_fps, float expected_fps) {
  return std::min(measured_fps, expected_fps) > 0 ? measured_fps / expected_fps : 0;
}

float QVFramePacing::PerFrameScale(float delta_seconds) {
  return delta_seconds > 0 ? std::min(1.f, delta_seconds * 60) : 0;
}

float QVFramePacing::VblankMs(float refresh_hz) { return refresh_hz > 0 ? 1000 / refresh_hz : 0; }

bool QVFramePacing::IsImpossibleAt(float frame_ms, float refresh_hz, float tolerance_ms) {
  const float interval = VblankMs(refresh_hz);
  if (frame_ms < 4 || interval <= 0) return false;
  const float refreshes = std::max(1.f, std::trunc(frame_ms / interval + 0.5f));
  return std::abs(frame_ms - refreshes * interval) > tolerance_ms;
}

int QVFramePacing::CountImpossibleAt(std::span<const float> samples_ms, int count, float refresh_hz) {
  const auto used = samples_ms.first(std::min(samples_ms.size(), static_cast<std::size_t>(std::max(0, count))));
  return static_cast<int>(std::ranges::count_if(used, [&](float ms) { return IsImpossibleAt(ms, refresh_hz); }));
}

float FrameSmoothing::Push(float delta_time) {
  samples[next] = std::max(0.f, delta_time);
  next = (next + 1) % static_cast<int>(samples.size());
  count = std::min(count + 1, static_cast<int>(samples.size()));
  return std::accumulate(samples.begin(), samples.begin() + count, 0.f) / count;
}

}  // namespace QV::Policy
