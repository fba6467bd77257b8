/*
 * Sets a weekly goal from install age and recent passes, measures progress against it and words
 * its badge; a separate recap sums up a week. The goal's kind decides how progress is read: For
 * picks the kind, ProgressFor gives a number in the matching unit, and IsMet and BadgeFor expect
 * that number. All dates are plain day numbers from the caller, which also keeps the start day and
 * start level.
 */
#include "progress/rules/week_goal.h"

#include <algorithm>

#include "base/numbers.h"
#include "progress/rules/streak_rewards.h"

namespace QV::Policy {

WeekGoal::Goal WeekGoal::For(bool enabled, int install_age_days, int current_level, int levels_passed_trailing_week,
                             int levels_passed_trailing_pace) {
  if (!enabled) return {Kind::None, 0, 0, "disabled"};
  if (install_age_days <= 1) return {Kind::None, 0, 0, "too_early"};
  if (install_age_days > 7) {
    // A quarter of the longer pace, held between 3 and 20: 50 passes give 12, and 5 passes give 3.
    return {Kind::ClearCount, std::clamp(levels_passed_trailing_pace / 4, 3, 20), 0, "tenured"};
  }
  // The early return for ages up to 1 also keeps this division from meeting zero. At age 4 with 10
  // passes, per_day is 2 and 3 days remain, so the target lies 6 levels ahead.
  const int per_day = std::max(levels_passed_trailing_week / install_age_days, 1);
  const int ahead = std::max(std::max(7 - install_age_days, 1) * per_day, 3);
  return {Kind::ReachLevel, current_level + ahead, current_level, "new_player"};
}

// Day 0 was a Thursday, three days after a Monday, hence the 3. Day 4, the first Monday after it,
// gives a remainder of 0 and is its own week start.
int WeekGoal::WeekStartDayFor(int today_day) { return today_day - FloorMod(today_day + 3, 7); }

bool WeekGoal::WindowIsOver(int start_day, int today_day) {
  // Comparing week starts ends a goal on the next Monday even if it was set midweek. A start below
  // 1 means none is stored and counts as over.
  return start_day < 1 || WeekStartDayFor(start_day) < WeekStartDayFor(today_day);
}

// ReachLevel is measured in absolute levels, ClearCount in levels gained: from 40 to 46 is 6.
int WeekGoal::ProgressFor(const Goal& goal, int start_level, int current_level) {
  switch (goal.Kind) {
    case Kind::ReachLevel:
      return current_level;
    case Kind::ClearCount:
      return std::max(0, current_level - start_level);
    case Kind::None:
      break;
  }
  return 0;
}

bool WeekGoal::IsMet(const Goal& goal, int progress) { return goal.Kind != Kind::None && progress >= goal.Target; }

std::string WeekGoal::BadgeFor(const Goal& goal, int progress) {
  if (goal.Kind == Kind::None) return "";
  if (progress >= goal.Target) return "WEEK +" + Text(progress - goal.Target);
  if (goal.Kind == Kind::ReachLevel) return "WEEK L" + Text(goal.Target);
  return "WEEK " + Text(progress) + "/" + Text(goal.Target);
}

bool WeekGoal::RewardIsAllowed(std::string_view reward_key) {
  return reward_key == "xp" || reward_key == "colour" || reward_key == "zoom";
}

RecapCard WeeklyRecap::For(bool enabled, int install_age_days, int levels_passed, int medals_earned, int streak_day) {
  RecapCard card{false, std::max(levels_passed, 0), std::max(medals_earned, 0),
                 StreakReward::XpMultiplierForDay(streak_day) > 0 ? streak_day : 0, "disabled"};
  if (!enabled) return card;
  // One of the three is enough, so a milestone alone shows the card. The counts stay filled in
  // even when it is not shown.
  card.Show = install_age_days >= 7 && (card.Levels > 0 || card.Medals > 0 || card.StreakDay > 0);
  card.Reason = card.Show ? "shown" : install_age_days < 7 ? "too_new" : "empty_week";
  return card;
}

bool WeeklyRecap::IsDue(int last_shown_day, int today_day) {
  return last_shown_day < 1 || today_day - last_shown_day >= 7;
}

int WeeklyRecap::MedalsCrossed(std::span<const int> tiers, int from_level_exclusive, int to_level_inclusive) {
  // The lower end is excluded, so adjoining ranges do not count a medal twice: tiers 10, 20 and 30
  // from 10 to 20 give 1.
  return static_cast<int>(std::ranges::count_if(
      tiers, [&](int tier) { return tier > from_level_exclusive && tier <= to_level_inclusive; }));
}

}  // namespace QV::Policy
