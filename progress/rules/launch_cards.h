#pragma once
#include <iterator>
#include <string_view>

namespace QV::Policy {

// At most one card greets the player on each arrival at the menu. The menu keeps the holder of that slot, 0 when free.
struct LaunchCards {
  static constexpr int StreakView = 1, AttPriming = 2, StreakRepair = 3, NewLevels = 4, WeeklyRecap = 5, FailLayout = 6,
                       Announcement = 7, JumpAhead = 8, Promo = 9;

  // The streak card alone may take the slot from another card.
  static constexpr bool MayShow(int holder, int candidate) {
    return candidate != 0 && (holder == 0 || (candidate == StreakView && holder != StreakView));
  }
  static constexpr bool Deferrable(int card) { return card != StreakView; }  // may an open modal card put it off?
  static constexpr std::string_view NameFor(int card) {
    constexpr std::string_view kNames[] = {"streak_view", "att_priming",  "streak_repair", "new_levels", "weekly_recap",
                                           "fail_layout", "announcement", "jump_ahead",    "promo"};
    return card >= 1 && card <= static_cast<int>(std::size(kNames)) ? kNames[card - 1] : std::string_view();
  }
};

}  // namespace QV::Policy
