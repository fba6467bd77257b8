#pragma once
#include <span>
#include <string>
#include <string_view>

namespace QV::Policy {

// A target for the calendar week. Days are local days numbered from 1 January 1970; weeks start on Monday.
struct WeekGoal {
  static constexpr bool BadgeSurfaceEnabled = false;  // while off the menu never asks for the badge

  enum class Kind { None, ReachLevel, ClearCount };
  struct Goal {
    WeekGoal::Kind Kind = WeekGoal::Kind::None;
    int Target = 0;
    int Progress = 0;        // the level the goal was set at, for ReachLevel
    std::string_view Basis;  // "new_player", "tenured", "too_early" or "disabled"
  };

  // A new player's target counts from current_level: pass the level at which the week began, or it moves away.
  static Goal For(bool enabled, int install_age_days, int current_level, int levels_passed_trailing_week,
                  int levels_passed_trailing_pace);
  static int WeekStartDayFor(int today_day);
  static bool WindowIsOver(int start_day, int today_day);
  static int ProgressFor(const Goal& goal, int start_level, int current_level);
  static bool IsMet(const Goal& goal, int progress);
  static bool IsAchieved(const Goal& goal, int progress) { return IsMet(goal, progress); }
  static std::string BadgeFor(const Goal& goal, int progress);
  static bool RewardIsAllowed(std::string_view reward_key);
};

struct RecapCard {
  bool Show = false;
  int Levels = 0;
  int Medals = 0;
  int StreakDay = 0;        // 0 unless the streak stands on a milestone
  std::string_view Reason;  // "disabled", "too_new", "empty_week" or "shown"
};

// Once a week, what the last seven days brought.
struct WeeklyRecap {
  static RecapCard For(bool enabled, int install_age_days, int levels_passed, int medals_earned, int streak_day);
  static bool IsDue(int last_shown_day, int today_day);
  static int MedalsCrossed(std::span<const int> tiers, int from_level_exclusive, int to_level_inclusive);
};

}  // namespace QV::Policy
