/*
 * Decides what greets a player in the first days and words it: the recap card on install day, then
 * from the next day a card or nudge towards another session. Nothing is stored here, so the caller
 * supplies the age, the hour and the already-shown flags. GoalFor picks the goal that
 * ShouldShowCard and CandidateFor then take as input.
 */
#include "progress/rules/first_days.h"

#include <algorithm>

#include "base/numbers.h"
#include "progress/rules/medals.h"

namespace QV::Policy {

bool D0Recap::ShouldShow(bool enabled, int install_age_days, bool already_shown_today) {
  return install_age_days == 0 && enabled && !already_shown_today;
}

bool D0Recap::ReadableOnPass(float hold_seconds) { return hold_seconds >= 3.5f; }

std::string D0Recap::MinutesClause(int minutes) {
  if (minutes < 1) return "under a minute";
  return minutes == 1 ? "1 minute" : Text(minutes) + " minutes";
}

// With 3 levels passed today and 0 minutes this gives "3 levels in under a minute."; with just
// one, level 7, it names the level: "Level 7 cleared in under a minute."
std::string D0Recap::RecapLine(int level_passed, int passed_today, int minutes_played) {
  const std::string clause = " in " + MinutesClause(minutes_played) + ".";
  return passed_today > 1 ? Text(passed_today) + " levels" + clause
                          : "Level " + Text(level_passed) + " cleared" + clause;
}

std::string D0Recap::StreakLine(int passed_today, int streak_day) {
  // A streak day of 0 still reads "Day 1".
  return passed_today < 2 ? "" : "Day " + Text(std::max(1, streak_day)) + " of your streak.";
}

bool D0Recap::SeedTheStreak(int levels_passed_today) { return levels_passed_today > 1; }

bool D0Recap::PartAvailable(std::string_view part, bool daily_challenge_exists) {
  return part == "recap" || part == "streak_seed" || (part == "daily_tease" && daily_challenge_exists);
}

std::string SecondSession::GoalFor(int current_level, int streak_days, int max_levels_to_medal) {
  const int medal = MedalArc::NextBoundaryFor(current_level);
  // A near medal goes before the streak: at level 12 with a maximum of 5, boundary 15 is 3 away
  // and wins. The medal >= 1 test is needed because 0 means no further medal, and 0 minus the
  // level would pass as near.
  if (medal >= 1 && medal - current_level <= max_levels_to_medal) return "next_medal";
  return streak_days >= 1 ? "streak_day" : "none";
}

bool SecondSession::ShouldShowCard(bool enabled, int install_age_days, bool already_shown_today, int hour_now,
                                   std::string_view goal) {
  // Hour 21 is the last that counts, the same limit ShouldNudge writes as hour_now < 22.
  return install_age_days >= 1 && enabled && !already_shown_today && hour_now <= 21 &&
         (goal == "next_medal" || goal == "streak_day");
}

std::string SecondSession::StreakLineFor(int streak_days) {
  return (streak_days > 1 ? Text(streak_days) + " days in a row. " : "") + "See how far you get tonight.";
}

bool SecondSession::ShouldNudge(int install_age_days, bool has_active_streak, bool already_nudged_today, int hour_now) {
  return hour_now < 22 && install_age_days >= 1 && !has_active_streak && !already_nudged_today;
}

Allocator::Candidate SecondSession::CandidateFor(int install_age_days, std::string_view goal) {
  return {"second_session", Allocator::Category::Retention, 50, install_age_days >= 1 && goal != "none", false};
}

}  // namespace QV::Policy
