#include "progress/rules/streak_rewards.h"

#include <algorithm>

#include "base/numbers.h"
#include "policy/rules/policy_decisions.h"

namespace QV::Policy {

int StreakReward::XpMultiplierForDay(int streak_day) {
  const auto day = std::ranges::find(Days, streak_day);
  return day == std::end(Days) ? 0 : Mults[day - std::begin(Days)];
}

bool StreakReward::IsSkipDay(int streak_day) { return std::ranges::find(SkipDays, streak_day) != std::end(SkipDays); }

std::string_view StreakReward::KindForDay(int streak_day, bool zoom_already_held) {
  if (StreakUnlock::AwardsZoom(streak_day, zoom_already_held)) return "cosmetic";
  return IsSkipDay(streak_day) ? "skip" : "xp_only";
}

int StreakReward::NextDay(const StreakPolicy* streak, int streak_days, bool zoom_already_held) {
  int day = streak_days;
  do day = PolicyDecisions::NextStreakMilestone(streak, day);
  while (day > 0 && KindForDay(day, zoom_already_held) == "xp_only");
  return day;
}

std::string_view StreakTarget::TargetFor(const StreakPolicy* streak, int streak_days, bool zoom_already_held) {
  const int day = StreakReward::NextDay(streak, streak_days, zoom_already_held);
  return day < 1 ? "none" : StreakUnlock::AwardsZoom(day, zoom_already_held) ? "zoom" : "milestone";
}

int StreakTarget::DaysRemaining(const StreakPolicy* streak, int streak_days, bool zoom_already_held) {
  return std::max(0, StreakReward::NextDay(streak, streak_days, zoom_already_held) - streak_days);
}

std::string StreakTarget::NavLabelFor(const StreakPolicy* streak, int streak_days, bool zoom_already_held) {
  if (streak_days < 2) return "Your Stats";
  const int remaining = DaysRemaining(streak, streak_days, zoom_already_held);
  if (remaining >= 1 && remaining <= 3) return "Reward in " + Text(remaining) + "d";
  return streak_days < 100 ? Text(streak_days) + " day streak" : "Streak " + Text(streak_days);
}

bool StreakUnlock::AwardsZoom(int streak_days, bool already_unlocked) {
  return streak_days == ZoomDay && !already_unlocked;
}

int StreakUnlock::DaysUntilZoom(int streak_days, bool already_unlocked) {
  return already_unlocked ? 0 : std::max(0, ZoomDay - streak_days);
}

bool StreakUnlock::PoolIsCorrectlyShaped(std::span<const std::string> promo_names_in_pool) {
  return std::ranges::find(promo_names_in_pool, "colors") != promo_names_in_pool.end();
}

}  // namespace QV::Policy
