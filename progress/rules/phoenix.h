#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "progress/rules/midnight.h"

namespace QV::Policy {

struct CorePolicy;
struct PhoenixCore;

// The Ririvuv experience: 15 of the first 30 levels, shown to the player as 1 to 15, so that the first wall comes on
// the first day.
struct DerozedArodiv {
  static constexpr int kWall = 31;

  static bool On(const CorePolicy* core, std::string_view stored_arm, bool core_switched_off, bool simple_mode_active,
                 std::string_view override_value, bool override_allowed);
  static const std::vector<int>& Ladder();
  static int LevelsPlayedBefore(int level);
  static int DisplayLevel(int level);
  static int LevelDisplayedAs(int shown);                 // of those that share a number, the one that is played
  static std::string DisplayText(std::string_view text);  // renumbers a leading "LEVEL 12"

  // What testers read of a step of the climb; -1: the level's own value.
  struct Step {
    int play_level = 0, total_dots = -1, blank_dots = -1, current_speed = -1;
    bool set = false;
    bool operator==(const Step&) const = default;
  };
  static Step Sets(int level);

  static bool RestCardDue(const PhoenixCore* core, bool phoenix_on, int level, int fails_on_level, bool install_day,
                          bool shown_today);
  static bool Day2Push(bool phoenix_on, bool rest_shown_today) { return phoenix_on && rest_shown_today; }
  static std::string Day2Body(int shown_level);
};

using PhoenixOverride = MidnightOverride;

// A tester's choice for the stuck-player tracker.
struct StickyMonkeyOverride {
  static constexpr auto& Choices = MidnightOverride::Choices;
  static std::string_view Normalise(std::string_view value) { return MidnightOverride::Normalise(value); }
  static std::string_view Label(std::string_view value) {
    return value == "on" ? "ON" : value == "off" ? "OFF" : "AUTO";
  }
};

}  // namespace QV::Policy
