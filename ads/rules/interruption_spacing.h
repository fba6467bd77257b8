#pragma once
#include <algorithm>

namespace QV::Policy {

// Play between two things that interrupt it. Level ends are counted since the last interruption.
struct InterruptionSpacing {
  static constexpr int LevelEnds = 3;

  static constexpr bool BannerMayInterrupt() { return true; }
  static constexpr bool EnoughPlaySince(int level_ends) { return level_ends >= LevelEnds; }
  static constexpr bool PushAskMayInterrupt(bool had_any_interruption, int level_ends) {
    return !had_any_interruption || EnoughPlaySince(level_ends);
  }
};

// The experiment that keeps the install day free of ads until the first walls.
struct AdGatePeak {
  static constexpr int Level = 30;

  static constexpr bool InterstitialArmMatters(bool install_day, int current_level) {
    return install_day && current_level <= Level;
  }
  static constexpr bool BannerArmMatters(bool install_day, int current_level, int control_level) {
    return install_day && current_level >= control_level && current_level < Level;
  }
  static constexpr int BannerLevel(bool peak_on, bool install_day, int control_level) {
    return peak_on && install_day ? std::max(control_level, Level) : control_level;
  }
};

// From which level on an iOS player is asked for tracking.
struct AttAtLaunch {
  static constexpr int TriggerLevel(bool att_at_launch, int control_level) { return att_at_launch ? 0 : control_level; }
};

}  // namespace QV::Policy
