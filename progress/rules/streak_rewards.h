#pragma once
#include <array>
#include <span>
#include <string>
#include <string_view>

namespace QV::Policy {

struct StreakPolicy;

// What an absence leaves of a play streak, and what an ad gives back. The record may be absent.
struct StreakDecisions {
  static constexpr std::array ShippedStreakMilestones{3, 7, 14, 21, 30, 50, 70, 90, 120, 150};
  static int StreakAfterAbsence(const StreakPolicy* streak, int current_streak, int days_missed);
  static bool StreakWasHeld(const StreakPolicy* streak, int days_missed);
  static bool ShouldOfferStreakRepair(const StreakPolicy* streak, int streak_before_absence, int days_missed,
                                      int days_since_last_repair);
  static int StreakAfterRepair(const StreakPolicy* streak, int streak_before_absence, int current_streak);
  static bool IsStreakMilestone(const StreakPolicy* streak, int streak_days);
  static int NextStreakMilestone(const StreakPolicy* streak, int streak_days);  // 0: none
};

// What a play streak earns on its milestone days.
struct StreakReward {
  static constexpr int Days[] = {3, 7, 14, 21, 30, 50, 70, 90, 120, 150};
  static constexpr int Mults[] = {1, 3, 8, 12, 20, 40, 60, 80, 100, 120};
  static constexpr int SkipDays[] = {3, 7, 14, 30, 50, 70, 90, 120, 150};

  static int XpMultiplierForDay(int streak_day);  // 0 on a day without a reward
  static bool IsSkipDay(int streak_day);
  static std::string_view KindForDay(int streak_day, bool zoom_already_held);  // "cosmetic", "skip" or "xp_only"
  static int NextDay(const StreakPolicy* streak, int streak_days, bool zoom_already_held);  // 0: none is left
};

// What the streak is heading for: the next day that brings more than points. All that promise one ask here.
struct StreakTarget {
  // "zoom", "milestone" or "none"
  static std::string_view TargetFor(const StreakPolicy* streak, int streak_days, bool zoom_already_held);
  static int DaysRemaining(const StreakPolicy* streak, int streak_days, bool zoom_already_held);
  static std::string NavLabelFor(const StreakPolicy* streak, int streak_days, bool zoom_already_held);
};

// The zoom is unlocked once, by the first streak of seven days.
struct StreakUnlock {
  static constexpr int ZoomDay = 7;

  static bool AwardsZoom(int streak_days, bool already_unlocked);
  static int DaysUntilZoom(int streak_days, bool already_unlocked);                     // asleep
  static bool PoolIsCorrectlyShaped(std::span<const std::string> promo_names_in_pool);  // asleep
};

}  // namespace QV::Policy
