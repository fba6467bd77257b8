#include "progress/streak.h"

#include <algorithm>
#include <climits>
#include <optional>

#include "base/date_stamps.h"
#include "base/numbers.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/stored.h"
#include "core/today.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "journal/journey_funnel.h"
#include "policy/rules/retention_policies.h"
#include "progress/days.h"
#include "progress/midnight.h"
#include "progress/rules/engagement.h"
#include "progress/rules/streak_rewards.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

using engine::Guard;
using Policy::StreakDecisions, Policy::StreakPolicy, Policy::Text;
using State = QVStreak::State;

// Days, like Today(). The streak itself is play_streak of the state.
constexpr Stored<std::string> kCounted{"last_streak_date"};     // the last day that counts
constexpr Stored<std::string> kLooked{"streak_updated_today"};  // the day whose first arrival is done
constexpr Stored<std::string> kGapFrom{"streak_gap_from"};      // the day counted before the last absence
constexpr Stored<int> kBeforeAbsence{"streak_before_absence"};
constexpr Stored<std::string> kRepaired{"streak_repair_last_date"}, kComebackCard{"comeback_card_shown_date"};

// Days from the one last counted to today; none when there is no such day.
std::optional<int> Days_Since_Counted() {
  const auto last = Policy::ParseDate(kCounted.Get(), "dd_MM_yyyy");
  if (!last) return std::nullopt;
  return static_cast<int>(engine::Clock::Local().DayNumber() - last->DayNumber());
}

// The day last counted lies ahead. When a gap led there, it was the clock's, and the streak from before it goes on,
// unless today's is worth more.
bool Take_Back_False_Gap(State state) {
  const int from = Stored_Day(kGapFrom.key(), Local_Day()), before = kBeforeAbsence.Get();
  if (from == 0) return false;
  const int missed = Local_Day() - from - 1;
  if (StreakDecisions::StreakAfterAbsence(QVPolicyBridge::StreakFor(state), before, missed) <= state->play_streak)
    return false;
  state->play_streak = before;
  kCounted.Set(kGapFrom.Get());
  kGapFrom.Forget();
  return true;
}

void Come_Back(State state, int missed, QVStreak::Day& day) {
  const StreakPolicy* policy = QVPolicyBridge::StreakFor(state);
  const int before = state->play_streak;
  day.missed = missed;
  day.held = StreakDecisions::StreakWasHeld(policy, missed);
  day.comeback_card = QVStreak::Comeback_Card_Due(state, missed);
  kBeforeAbsence.Set(before);
  kGapFrom.Set(kCounted.Get());
  state->play_streak = StreakDecisions::StreakAfterAbsence(policy, before, missed);
  state->Debug("MenuManager - streak absence: missed=" + Text(missed) + " carried " + Text(before) + " -> " +
               Text(state->play_streak) + (day.held ? " (held)" : " (eroded)"));
  QVJourneyFunnel::Note_Action(state, (day.held ? "streakheld:" : "streakcut:") + Text(state->play_streak));
}

// What is left of the streak today. False: today adds nothing to it.
bool Carry_Over(State state, QVStreak::Day& day) {
  if (kCounted.Get().empty()) return true;
  const auto days = Days_Since_Counted();
  if (!days) return state->play_streak = 1, false;
  if (*days == 0) return false;
  if (*days < 0) return Take_Back_False_Gap(state) && Carry_Over(state, day);  // flown west, or a clock that was wrong
  if (*days > 1) Come_Back(state, *days - 1, day);
  return true;
}

}  // namespace

bool QVStreak::Counted_Today() { return kLooked.Get() == Today(); }

QVStreak::Day QVStreak::Count_Today(State state) {
  Day day;
  day.counted = Carry_Over(state, day);
  if (day.counted) {
    state->play_streak += 1;
    state->longest_streak = std::max(state->longest_streak, state->play_streak);
    if (state->play_streak >= 2) state->first_session = false, state->new_day_check = true;
  }
  // All in one save: a day that is stamped but not counted would be lost.
  state->Keep(&QVPreferences::play_streak);
  state->Keep(&QVPreferences::longest_streak);
  if (Days_Since_Counted().value_or(0) >= 0) kCounted.Set(Today());  // else it counts twice
  kLooked.Set(Today());
  kLooked.Save();
  return day;
}

int QVStreak::Before_Absence() { return kBeforeAbsence.Get(); }

void QVStreak::Grant_Streak_Repair(State state) {
  if (!state) return;
  Guard("QVStreak.Grant_Streak_Repair", [&] {
    const int before = Before_Absence(), current = state->play_streak;
    state->Keep(&QVPreferences::play_streak,
                StreakDecisions::StreakAfterRepair(QVPolicyBridge::StreakFor(state), before, current));
    kRepaired.Set(Today());
    kRepaired.Save();
    QVJourneyFunnel::Offer_Taken(state, "streak_repair");
    QVTestLog::Line("STREAK_REPAIR",
                    "before=" + Text(before) + " current=" + Text(current) + " -> " + Text(state->play_streak));
  });
}

int QVStreak::Days_Since_Last_Repair() {
  const int today = Local_Day(), day = Stored_Day(kRepaired.key(), today);
  return day ? today - day : INT_MAX;
}

bool QVStreak::Repair_Due(State state, int days_missed) {
  const int before = Before_Absence();
  return !QVMidnight::On(state) && before > state->play_streak &&
         StreakDecisions::ShouldOfferStreakRepair(QVPolicyBridge::StreakFor(state), before, days_missed,
                                                  Days_Since_Last_Repair());
}

bool QVStreak::Repair_Looks_Available(State state) {
  return Guard("QVStreak.Repair_Looks_Available", false, [&] {
    const StreakPolicy* streak = QVPolicyBridge::StreakFor(state);
    return streak && streak->enabled && streak->repair_enabled && Before_Absence() >= streak->repair_min_streak &&
           Days_Since_Last_Repair() >= streak->repair_cooldown_days;
  });
}

bool QVStreak::Comeback_Card_Due(State state, int days_missed) {
  if (!state) return false;
  return Guard("QVStreak.Comeback_Card_Due", false, [&] {
    const std::string today = Today();
    const StreakPolicy* streak = QVPolicyBridge::StreakFor(state);
    const bool enabled = streak && streak->comeback_card_enabled;
    if (!Policy::ComebackCard::ShouldShow(enabled, streak, days_missed, QVDays::Since_Install(),
                                          kComebackCard.Get() == today))
      return false;
    kComebackCard.Set(today);
    kComebackCard.Save();
    return true;
  });
}

}  // namespace QV
