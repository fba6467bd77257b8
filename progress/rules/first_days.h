#pragma once
#include <string>
#include <string_view>

#include "ads/rules/allocator.h"

namespace QV::Policy {

// The recap card of the install day.
struct D0Recap {
  static bool ShouldShow(bool enabled, int install_age_days, bool already_shown_today);
  static bool ReadableOnPass(float hold_seconds);
  static std::string MinutesClause(int minutes);
  static std::string RecapLine(int level_passed, int passed_today, int minutes_played);
  static std::string StreakLine(int passed_today, int streak_day);
  static bool SeedTheStreak(int levels_passed_today);                             // asleep
  static bool PartAvailable(std::string_view part, bool daily_challenge_exists);  // asleep
};

// The goal that invites a player back for another session: "next_medal", "streak_day" or "none".
struct SecondSession {
  static std::string GoalFor(int current_level, int streak_days, int max_levels_to_medal);
  static bool ShouldShowCard(bool enabled, int install_age_days, bool already_shown_today, int hour_now,
                             std::string_view goal);
  static std::string StreakLineFor(int streak_days);
  static bool ShouldNudge(int install_age_days, bool has_active_streak, bool already_nudged_today, int hour_now);
  static Allocator::Candidate CandidateFor(int install_age_days, std::string_view goal);
};

}  // namespace QV::Policy
