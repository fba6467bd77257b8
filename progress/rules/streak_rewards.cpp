/*
 * Works out what a play streak is worth after an absence, which days reward it, and what the
 * interface promises next. StreakDecisions applies the policy record and falls back to shipped
 * milestones when the record is absent, disabled or has no list. StreakReward steps through those
 * milestones and passes over days that bring only points. StreakTarget builds its kind, countdown
 * and label on that one search, so they agree as long as they get the same arguments. Nothing is
 * stored here: callers pass in the streak and whether the zoom is held.
 */
#include "progress/rules/streak_rewards.h"

#include <algorithm>
#include <cstdint>

#include "base/numbers.h"
#include "policy/rules/retention_policies.h"

namespace QV::Policy {
namespace {

// The returned span borrows its numbers, so it must not be kept longer than the policy record.
std::span<const int> Milestones(const StreakPolicy* streak) {
  if (streak && streak->enabled && !streak->milestone_days.empty()) return streak->milestone_days;
  return StreakDecisions::ShippedStreakMilestones;
}

}  // namespace

// With 2 days of grace, a decay of 3 and a floor of 5, a streak of 20 after 5 missed days loses 3
// * 3 and stands at 11. A streak of 3 would be lifted to 5 by the floor, and the last line brings
// it back to 3.
int StreakDecisions::StreakAfterAbsence(const StreakPolicy* streak, int current_streak, int days_missed) {
  const int before = std::max(0, current_streak);
  if (days_missed <= 0) return before;
  if (!streak || !streak->enabled || !streak->pause_enabled) return 0;
  if (days_missed <= streak->grace_days) return before;
  // The product is taken in 64 bits because a large decay times a long absence can exceed an int.
  const std::int64_t lost = std::int64_t{streak->decay_per_day_after_grace} * (days_missed - streak->grace_days);
  const std::int64_t after = std::max<std::int64_t>(before - lost, streak->min_streak);
  return static_cast<int>(std::min<std::int64_t>(after, before));  // an absence never lengthens a streak
}

// True for exactly the absences that the grace branch of StreakAfterAbsence forgives. No missed
// day gives false, as there was nothing to hold.
bool StreakDecisions::StreakWasHeld(const StreakPolicy* streak, int days_missed) {
  return streak && streak->enabled && days_missed > 0 && streak->pause_enabled && days_missed <= streak->grace_days;
}

bool StreakDecisions::ShouldOfferStreakRepair(const StreakPolicy* streak, int streak_before_absence, int days_missed,
                                              int days_since_last_repair) {
  return streak && streak->enabled && streak->repair_enabled && days_missed > streak->grace_days &&
         days_missed <= streak->repair_max_absence_days && streak_before_absence >= streak->repair_min_streak &&
         days_since_last_repair >= streak->repair_cooldown_days;
}

// Takes the larger value, so a repair cannot shorten a streak: 12 before and 3 now gives 12, while
// 14 now stays 14. Whether a repair is due is not checked here.
int StreakDecisions::StreakAfterRepair(const StreakPolicy* streak, int streak_before_absence, int current_streak) {
  const int current = std::max(0, current_streak);
  return streak ? std::max(streak_before_absence, current) : current;
}

bool StreakDecisions::IsStreakMilestone(const StreakPolicy* streak, int streak_days) {
  const auto days = Milestones(streak);
  return std::ranges::find(days, streak_days) != days.end();
}

// Scans the whole list, so a policy may give its days in any order. The comparison is strict:
// standing on 7, the shipped list answers 14.
int StreakDecisions::NextStreakMilestone(const StreakPolicy* streak, int streak_days) {
  int next = 0;
  for (int day : Milestones(streak))
    if (day > streak_days && (next == 0 || day < next)) next = day;
  return next;
}

int StreakReward::XpMultiplierForDay(int streak_day) {
  const auto day = std::ranges::find(Days, streak_day);
  // Days and Mults are paired by position, so both must be edited together. Day 21 is at index 3
  // and gives 12.
  return day == std::end(Days) ? 0 : Mults[day - std::begin(Days)];
}

bool StreakReward::IsSkipDay(int streak_day) { return std::ranges::find(SkipDays, streak_day) != std::end(SkipDays); }

std::string_view StreakReward::KindForDay(int streak_day, bool zoom_already_held) {
  // The zoom has to be asked first because day 7 is also a skip day. Once the zoom is held, day 7
  // falls through to "skip".
  if (StreakUnlock::AwardsZoom(streak_day, zoom_already_held)) return "cosmetic";
  return IsSkipDay(streak_day) ? "skip" : "xp_only";
}

int StreakReward::NextDay(const StreakPolicy* streak, int streak_days, bool zoom_already_held) {
  int day = streak_days;
  // Each step is strictly later than the last or 0, so the loop ends. From 14 on the shipped list
  // it passes 21, which brings points alone, and stops at 30.
  do day = StreakDecisions::NextStreakMilestone(streak, day);
  while (day > 0 && KindForDay(day, zoom_already_held) == "xp_only");
  return day;
}

std::string_view StreakTarget::TargetFor(const StreakPolicy* streak, int streak_days, bool zoom_already_held) {
  const int day = StreakReward::NextDay(streak, streak_days, zoom_already_held);
  return day < 1 ? "none" : StreakUnlock::AwardsZoom(day, zoom_already_held) ? "zoom" : "milestone";
}

int StreakTarget::DaysRemaining(const StreakPolicy* streak, int streak_days, bool zoom_already_held) {
  // When no day is left NextDay gives 0, and the clamp turns the negative difference into 0.
  return std::max(0, StreakReward::NextDay(streak, streak_days, zoom_already_held) - streak_days);
}

std::string StreakTarget::NavLabelFor(const StreakPolicy* streak, int streak_days, bool zoom_already_held) {
  if (streak_days < 2) return "Your Stats";
  const int remaining = DaysRemaining(streak, streak_days, zoom_already_held);
  // The countdown replaces the streak only in the last three days: at 12 the next reward is day
  // 14, so the label says "Reward in 2d", while at 20 it says "20 day streak".
  if (remaining >= 1 && remaining <= 3) return "Reward in " + Text(remaining) + "d";
  return streak_days < 100 ? Text(streak_days) + " day streak" : "Streak " + Text(streak_days);
}

bool StreakUnlock::AwardsZoom(int streak_days, bool already_unlocked) {
  // Only the exact day awards it, so a streak of 8 without the zoom gets nothing here.
  return streak_days == ZoomDay && !already_unlocked;
}

int StreakUnlock::DaysUntilZoom(int streak_days, bool already_unlocked) {
  return already_unlocked ? 0 : std::max(0, ZoomDay - streak_days);
}

bool StreakUnlock::PoolIsCorrectlyShaped(std::span<const std::string> promo_names_in_pool) {
  return std::ranges::find(promo_names_in_pool, "colors") != promo_names_in_pool.end();
}

}  // namespace QV::Policy
