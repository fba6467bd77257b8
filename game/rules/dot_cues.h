#pragma once
#include <span>

#include "policy/rules/core/fail.h"

namespace QV::Policy {

// Pitch of the dots and level of the music as the queue empties. Progress runs from 0 to 1.
struct DotVoice {
  static float ShotProgress(int total_shots, int queued_including_this);
  static float LandProgress(float landed_progress, int total_shots);
  static float ShotPitch(float progress);
  static float LandPitch(float progress) { return Clamp(ShotPitch(progress)); }
  static float BackgroundLevel(float progress) { return 1 - Ramp(progress); }
  static float Clamp(float pitch);
  static float Ramp(float progress);
  static float PitchRamp(float progress);
  static float Clamp01(float v);  // 0 for what is no number
};

struct SoundOnset {
  // Frames of silence to skip at the start of a clip.
  static int LeadInFrames(std::span<const float> interleaved, int channels, int frequency);
};

// Blinks of the overlap of two dots that touched, fitted into the time the failed board is held.
struct OverlapFlash {
  struct Schedule {
    int Count = 0;
    float On = 0, Off = 0;  // seconds

    float Total() const { return TotalSeconds(Count, On, Off); }
  };

  static Schedule FitTo(float cut_seconds, bool offer_showing, const FailCore& core);
  static bool VisibleAt(float t, int count, float on_seconds, float off_seconds);  // t: seconds since the impact
  static float TotalSeconds(int count, float on_seconds, float off_seconds);
  static float Clamp(float v, float lo, float hi) { return v < lo ? lo : v > hi ? hi : v; }
};

}  // namespace QV::Policy
