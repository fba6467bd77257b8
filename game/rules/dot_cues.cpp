#include "game/rules/dot_cues.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"

namespace QV::Policy {
namespace {
constexpr float kLowestPitch = 0.92f, kHighestPitch = 1.08f;
}

float DotVoice::ShotProgress(int total_shots, int queued_including_this) {
  if (total_shots <= 1) return 0;
  return Clamp01((static_cast<float>(total_shots) - queued_including_this) / (total_shots - 1));
}

float DotVoice::LandProgress(float landed_progress, int total_shots) {
  return total_shots < 2 ? 0 : Clamp01(landed_progress);
}

float DotVoice::ShotPitch(float progress) { return Clamp(1 + (kHighestPitch - 1) * PitchRamp(progress)); }

float DotVoice::Clamp(float pitch) { return std::isnan(pitch) ? 1 : std::clamp(pitch, kLowestPitch, kHighestPitch); }

float DotVoice::Ramp(float progress) {
  const float p = Clamp01(progress);
  return p * p;
}

float DotVoice::PitchRamp(float progress) {
  const float p = Clamp01(progress);
  return p * p * p;
}

float DotVoice::Clamp01(float v) { return v > 0 ? std::min(v, 1.f) : 0; }

int SoundOnset::LeadInFrames(std::span<const float> interleaved, int channels, int frequency) {
  if (channels <= 0 || frequency <= 0) return 0;
  const auto loud = std::ranges::find_if(interleaved, [](float sample) { return std::abs(sample) > 0.01f; });
  if (loud == interleaved.end()) return 0;
  const int frames_before_it = 2 * frequency / 1000;
  return std::max(0, static_cast<int>((loud - interleaved.begin()) / channels) - frames_before_it);
}

OverlapFlash::Schedule OverlapFlash::FitTo(float cut_seconds, bool offer_showing, const FailCore& core) {
  const int min = core.overlap_flash_min, max = core.overlap_flash_max;
  const float on = core.overlap_flash_on_seconds, off = core.overlap_flash_off_seconds;
  if (min < 2 || !(on > 0) || !(off > 0)) return {0, on, off};
  if (!(cut_seconds > 0) || offer_showing || !(core.overlap_flash_coverage > 0)) return {min, on, off};
  const float window = cut_seconds * core.overlap_flash_coverage;
  const int n = std::clamp(RoundHalfEven((window + off) / (on + off)), min, std::max(min, max));
  const float stretch = window / (n * on + (n - 1) * off);
  return {n, Clamp(on * stretch, 0.045f, 0.25f), Clamp(off * stretch, 0.045f, 0.25f)};
}

bool OverlapFlash::VisibleAt(float t, int count, float on_seconds, float off_seconds) {
  const float total = TotalSeconds(count, on_seconds, off_seconds);
  return t < 0 || t >= total || std::fmod(t, on_seconds + off_seconds) < on_seconds;
}

float OverlapFlash::TotalSeconds(int count, float on_seconds, float off_seconds) {
  if (count < 2 || !(on_seconds > 0) || !(off_seconds > 0)) return 0;
  return count * on_seconds + (count - 1) * off_seconds;
}

}  // namespace QV::Policy
