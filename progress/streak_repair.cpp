/*
 * Grants a streak repair and decides whether a repair or the comeback card can be offered, from
 * the streak policy and a few counts and dates in the secure store. Granting stamps
 * streak_repair_last_date, which Days_Since_Last_Repair turns into a distance for
 * Repair_Looks_Available to hold against the cooldown. Comeback_Card_Due stamps its own date when
 * it answers true, so asking uses the card up.
 */
#include "progress/streak_repair.h"

#include <climits>

#include "base/numbers.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/secure_prefs.h"
#include "core/today.h"
#include "engine/guard.h"
#include "journal/journey_funnel.h"
#include "policy/rules/policy_decisions.h"
#include "policy/rules/retention_policies.h"
#include "progress/rules/engagement.h"
#include "remote/policy_bridge.h"

namespace QV {

using namespace Policy;
using engine::Guard;

void QVStreakRepair::Grant_Streak_Repair(State state) {
  if (!state) return;
  Guard("QVStreakRepair.Grant_Streak_Repair", [&] {
    // The current streak is read before Keep overwrites it: the log line below needs the old
    // value.
    const int before = ZSecurePrefs::GetInt("streak_before_absence"), current = state->play_streak;
    state->Keep(&QVPreferences::play_streak,
                PolicyDecisions::StreakAfterRepair(QVPolicyBridge::StreakFor(state), before, current));
    // This starts the cooldown: for the rest of the day the distance to the last repair is 0.
    ZSecurePrefs::SetString("streak_repair_last_date", Today());
    ZSecurePrefs::Save();
    QVJourneyFunnel::Offer_Taken(state, "streak_repair");
    QVTestLog::Line("STREAK_REPAIR",
                    "before=" + Text(before) + " current=" + Text(current) + " -> " + Text(state->play_streak));
  });
}

int QVStreakRepair::Days_Since_Last_Repair() {
  const int today = Local_Day(), day = Stored_Day("streak_repair_last_date", today);
  // Day 0 stands for no repair yet, and INT_MAX passes whatever cooldown is set. Stored day 20000
  // and today 20003 give 3.
  return day ? today - day : INT_MAX;
}

bool QVStreakRepair::Repair_Looks_Available(State state) {
  return Guard("QVStreakRepair.Repair_Looks_Available", false, [&] {
    const StreakPolicy* streak = QVPolicyBridge::StreakFor(state);
    return streak && streak->enabled && streak->repair_enabled &&
           ZSecurePrefs::GetInt("streak_before_absence") >= streak->repair_min_streak &&
           Days_Since_Last_Repair() >= streak->repair_cooldown_days;
  });
}

bool QVStreakRepair::Comeback_Card_Due(State state, int days_missed) {
  if (!state) return false;
  return Guard("QVStreakRepair.Comeback_Card_Due", false, [&] {
    const std::string today = Today();
    const bool shown_today = ZSecurePrefs::GetString("comeback_card_shown_date") == today;
    const StreakPolicy* streak = QVPolicyBridge::StreakFor(state);
    const bool enabled = streak && streak->comeback_card_enabled;
    if (!ComebackCard::ShouldShow(enabled, streak, days_missed, state->Days_Since_Install(), shown_today)) return false;
    ZSecurePrefs::SetString("comeback_card_shown_date", today);
    ZSecurePrefs::Save();
    return true;
  });
}

}  // namespace QV
