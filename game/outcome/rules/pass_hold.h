#pragma once
#include <limits>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "game/outcome/rules/pass_choreography.h"

namespace QV::Policy {

struct PassCore;

// How long a pass is shown before the game moves on.
struct PassHold {
  static float BaseSecondsFor(bool flat_hold, const PassCore* policy, int level);
  static float SecondsFor(bool flat_hold, const PassCore* policy, const PassChoreography::Passed& passed);
};

// A scale and a ceiling of the hold that grow with the days played. Reads lists from text: once a pass, not each frame.
struct PassJourney {
  static float SecondsFor(const PassCore* policy, float base_seconds, int level, int days_played_index, bool flat_hold);
  static bool Valid(const PassCore* policy);
  static float Interpolate(std::span<const float> xs, std::span<const float> ys, float x);
  static std::optional<std::vector<float>> Floats(std::string_view text);
};

// Shorter holds for players who keep tapping the pass away.
struct PassAdapt {
  static float Damp(const PassCore* policy, int streak);
  static float Apply(const PassCore* policy, float seconds, int streak);
  static int AfterSkip(int streak);
  static int AfterWatched(int streak);
};

// What a tap does while the pass is shown.
struct PassTap {
  static constexpr float kAnyTime = std::numeric_limits<float>::max();

  static bool SkipAllowed(const PassCore* policy, bool simple_mode, bool midnight_thunder, int days_played_index,
                          float elapsed_seconds);
  static float NextExitSeconds(const PassCore* policy, float exit_seconds, float elapsed_seconds);
  static float RevAfterTap(const PassCore* policy, float rev);
  static float RevAfter(float rev, float dt);
  static float SpinDegPerSecond(float base_deg_per_second, float rev);
};

}  // namespace QV::Policy
