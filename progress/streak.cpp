/*
 * Keeps the daily play streak by working it out from the days played and a stored list of bases,
 * each a day and the streak reached on it. Follow_Days does the count and stores the result;
 * Count_Today calls it and adds what the menu needs to know about an absence. Left_On runs the
 * same calculation without storing anything. The repair methods rely on the streak before the
 * absence that Follow_Days left behind, and a granted repair becomes a base itself.
 */
#include "progress/streak.h"

#include <algorithm>
#include <climits>

#include "base/date_stamps.h"
#include "base/numbers.h"
#include "core/install.h"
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
using Policy::PlayStreak, Policy::StreakDecisions, Policy::StreakPolicy, Policy::Text;
using State = QVStreak::State;

// The streak itself is play_streak of the state.
constexpr Stored<std::string> kCounted{"last_streak_date"};  // the last day that counts, like Today()
constexpr Stored<std::string> kBases{"streak_bases"};
constexpr Stored<std::string> kGapFrom{"streak_gap_from"};  // of an earlier version: the day before the last absence
// Written only when a run has missed days, so it outlasts the unbroken days that follow and a
// repair can still use it.
constexpr Stored<int> kBeforeAbsence{"streak_before_absence"};
constexpr Stored<std::string> kRepaired{"streak_repair_last_date"}, kComebackCard{"comeback_card_shown_date"};

// A stamp that does not parse gives day 0.
int Day_Of(const Stored<std::string>& stamp) {
  const auto day = Policy::ParseDate(stamp.Get(), "dd_MM_yyyy");
  return day ? static_cast<int>(day->DayNumber()) : 0;
}

// What the streak came to on the last day that was counted, however the clock stood, is never worked out again.
std::vector<PlayStreak::Base> Bases(State state, int today) {
  auto bases = PlayStreak::Read(kBases.Get());
  const int counted = Day_Of(kCounted);
  // Reached only without stored bases and with the last counted day ahead of the clock's today.
  // The base then comes from before the last absence.
  if (bases.empty() && counted > today) PlayStreak::Remember(bases, {Day_Of(kGapFrom), kBeforeAbsence.Get()});
  // A new day first fixes what the last one came to: counted on day 100 with a streak of 5, day
  // 101 starts from the base {100, 5}. A second call on day 101 adds nothing and works from the
  // same bases.
  if (bases.empty() || counted != today) PlayStreak::Remember(bases, {counted, state->play_streak});
  return bases;
}

}  // namespace

bool QVStreak::Counted_Today() { return !QVDays::To_Greet(); }

Policy::PlayStreak::Run QVStreak::Follow_Days(State state) {
  const std::vector<int> days = QVInstall::Days_Played();
  if (days.empty()) return {};  // the clock is wrong
  // Has to come before the writes below, because it reads the counted day and play_streak as the
  // previous count left them.
  const auto bases = Bases(state, days.back());
  const auto run = PlayStreak::Of(QVPolicyBridge::StreakFor(state), days, bases);
  kBases.Set(PlayStreak::Stored(bases));
  kCounted.Set(Policy::DateStamps::Day(Policy::DateTime::FromDayNumber(days.back())));
  if (run.Missed > 0) kBeforeAbsence.Set(run.Before);
  state->Keep(&QVPreferences::play_streak, run.Streak);
  state->Keep(&QVPreferences::longest_streak, std::max(state->longest_streak, run.Streak));
  return run;
}

// Treats the given day as played and takes that day off again: a streak of 6 with it means 5
// without. The bases are not stored, so asking changes nothing.
int QVStreak::Left_On(State state, int day) {
  std::vector<int> days = QVInstall::Days_Played();
  const auto bases = Bases(state, days.empty() ? day : days.back());
  days.push_back(day);
  return PlayStreak::Of(QVPolicyBridge::StreakFor(state), days, bases).Streak - 1;
}

QVStreak::Day QVStreak::Count_Today(State state) {
  const auto run = Follow_Days(state);
  const StreakPolicy* policy = QVPolicyBridge::StreakFor(state);
  // A streak of two days can't belong to a first session.
  if (run.Streak >= 2) state->first_session = false, state->new_day_check = true;
  QVDays::Note_Greeted();
  Day day{.missed = run.Missed, .grown = run.Grown};
  // Without an absence, held and comeback_card keep their defaults.
  if (run.Missed == 0) return day;
  day.held = StreakDecisions::StreakWasHeld(policy, run.Missed);
  day.comeback_card = Comeback_Card_Due(state, run.Missed);
  // For the log and the funnel only; play_streak was already set by Follow_Days.
  const std::string left = Text(StreakDecisions::StreakAfterAbsence(policy, run.Before, run.Missed));
  state->Debug("MenuManager - streak absence: missed=" + Text(run.Missed) + " carried " + Text(run.Before) + " -> " +
               left + (day.held ? " (held)" : " (eroded)"));
  QVJourneyFunnel::Note_Action(state, (day.held ? "streakheld:" : "streakcut:") + left);
  return day;
}

int QVStreak::Before_Absence() { return kBeforeAbsence.Get(); }

void QVStreak::Grant_Streak_Repair(State state) {
  if (!state) return;
  Guard("QVStreak.Grant_Streak_Repair", [&] {
    const int before = Before_Absence(), current = state->play_streak;
    state->Keep(&QVPreferences::play_streak,
                StreakDecisions::StreakAfterRepair(QVPolicyBridge::StreakFor(state), before, current));
    auto bases = PlayStreak::Read(kBases.Get());
    // Without this base the next Follow_Days could work the streak out from the older ones and
    // lose the repair.
    PlayStreak::Remember(bases, {Day_Of(kCounted), state->play_streak});
    kBases.Set(PlayStreak::Stored(bases));
    kRepaired.Set(Today());
    kRepaired.Save();
    QVJourneyFunnel::Offer_Taken(state, "streak_repair");
    QVTestLog::Line("STREAK_REPAIR",
                    "before=" + Text(before) + " current=" + Text(current) + " -> " + Text(state->play_streak));
  });
}

int QVStreak::Days_Since_Last_Repair() {
  const int today = Local_Day(), day = Stored_Day(kRepaired.key(), today);
  // With no repair on record the answer is INT_MAX, which satisfies any cooldown.
  return day ? today - day : INT_MAX;
}

bool QVStreak::Repair_Due(State state, int days_missed) {
  const int before = Before_Absence();
  // A repair must have something to give back: 12 before and 3 now may be offered, 3 and 3 not.
  return !QVMidnight::On(state) && before > state->play_streak &&
         StreakDecisions::ShouldOfferStreakRepair(QVPolicyBridge::StreakFor(state), before, days_missed,
                                                  Days_Since_Last_Repair());
}

// Needs no count of missed days, so it tests the policy's own limits directly. No policy, or an
// exception, gives false.
bool QVStreak::Repair_Looks_Available(State state) {
  return Guard("QVStreak.Repair_Looks_Available", false, [&] {
    const StreakPolicy* streak = QVPolicyBridge::StreakFor(state);
    return streak && streak->enabled && streak->repair_enabled && Before_Absence() >= streak->repair_min_streak &&
           Days_Since_Last_Repair() >= streak->repair_cooldown_days;
  });
}

// More than a question: a true answer stamps today as shown, and later calls today pass that on to
// ShouldShow.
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
