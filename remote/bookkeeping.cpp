/*
 * Does the record-keeping behind offers, medals, reminders and interruptions: the methods read
 * counts and dates from the secure store, put them to a rule, and write back what the answer
 * changes. Several answers depend on a stamp written in the same call, so asking is not without
 * effect. Record_Level_End and Record_Interruption feed Push_Ask_May_Interrupt, and
 * ReminderHourFor runs the install-hour repair before it reads the hour. The streak and comeback
 * methods share their store keys with QVStreakRepair.
 */
#include <algorithm>
#include <climits>

#include "ads/rules/interruption_spacing.h"
#include "ads/rules/promo_scheduler.h"
#include "base/date_stamps.h"
#include "base/numbers.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/secure_prefs.h"
#include "core/today.h"
#include "engine/guard.h"
#include "engine/interface.h"
#include "engine/text.h"
#include "engine/time.h"
#include "menu/rules/new_levels.h"
#include "policy/rules/kill_switch.h"
#include "policy/rules/player_context.h"
#include "policy/rules/policy_decisions.h"
#include "policy/rules/retention_policies.h"
#include "progress/first_session_state.h"
#include "progress/phoenix.h"
#include "progress/rules/engagement.h"
#include "progress/rules/medals.h"
#include "progress/rules/reminders.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"
#include "telemetry/journey_funnel.h"

namespace QV {

using namespace Policy;
using engine::Guard;

namespace {

// The repair of the install hour and the choice of the reminder hour both use it, so they judge by
// the same peak.
constexpr int kSessionsForAPeakHour = 4;
constexpr float kMedalLabelRoom = 0.8f;  // of the label's width

std::string SuppressionKey(std::string_view reason) { return "supp_" + std::string(reason); }

bool FitsMedalLabel(const engine::Text& label, std::string_view text) {
  const auto rect = label.object().find<engine::Rect>();
  const float width = rect ? rect->size().x : 0;
  // With no rect, or one without a width yet, there is nothing to measure against, and the text is
  // taken to fit.
  if (width <= 0) return true;
  const engine::TextStyle& style = label.style;
  const bool shrinks = style.auto_size && style.max_size > 0 && style.min_size > 0;  // it is measured at its largest
  // The text is judged at the smallest size the label may shrink to. With sizes 20 to 40 the scale
  // is 0.5, so a text 300 wide counts as 150 and fits a label 200 wide, whose room is 160. Without
  // shrinking it would count as 300 and not fit.
  const float scale = shrinks ? std::min(1.0f, style.min_size / style.max_size) : 1;
  return scale * label.PreferredWidth(text) <= kMedalLabelRoom * width;
}

}  // namespace

void QVPolicyBridge::Detect_New_Levels_Once(State state) {
  if (!state) return;
  Guard("QVPolicyBridge.Detect_New_Levels_Once", [&] {
    const int seen = ZSecurePrefs::GetInt("last_level_seen"), last = state->last_level;
    const NewLevelsDetection found = NewLevels::Detect(seen, last, state->current_level);
    // Nothing to tell and nothing to stamp: the store is left as it is.
    if (!found.Announce && !found.Stamp) return;
    const int added = NewLevels::LevelsAdded(seen, last);
    // An announcement that comes to no added levels leaves the pending count alone.
    if (found.Announce && added > 0) ZSecurePrefs::SetInt("new_levels_pending", added);
    // The next call compares against this value, which keeps the same levels from being found
    // again.
    if (found.Stamp) ZSecurePrefs::SetInt("last_level_seen", found.StampTo);
    ZSecurePrefs::Save();
    QVTestLog::Line("NEW_LEVELS", "seen=" + Text(seen) + " last=" + Text(last) +
                                      " current=" + Text(state->current_level) +
                                      " reason=" + std::string(found.Reason) + " stamp=" + Text(found.Stamp) + "->" +
                                      Text(found.StampTo) + " announce=" + Text(found.Announce));
  });
}

void QVPolicyBridge::Set_Medal_Label(engine::Ref<engine::Text> label, std::string_view preferred,
                                     std::string_view fallback) {
  if (!label) return;
  // An empty text goes straight to the fallback, and so does one whose measuring fails.
  const bool fits = !preferred.empty() &&
                    Guard("QVPolicyBridge.Set_Medal_Label", false, [&] { return FitsMedalLabel(*label, preferred); });
  label->set_text(fits ? preferred : fallback);
}

void QVPolicyBridge::Show_Next_Medal(State state, engine::Ref<engine::Text> label) {
  constexpr int kCountsDownFrom = 10;
  const int medal = state->Next_Medal_Level();
  // Below 1 there is no medal ahead.
  if (medal < 1) return label->set_text("ALL MEDALS");
  const int at = QVPhoenix::Shown_Level(state, medal);
  // Both levels are turned into their shown numbers before subtracting, so the distance agrees
  // with what the player sees. It is held at 0 if the player's number is already past the medal's.
  const int left = std::max(at - QVPhoenix::Shown_Level(state, state->current_level), 0);
  // At exactly 10 the countdown is on. With the medal shown at 50, a player at 43 gets the
  // fallback "7 TO MEDAL", and one at 30 gets "MEDAL AT 50".
  if (left <= kCountsDownFrom)
    Set_Medal_Label(label, MedalLabel::Countdown(left, medal), Text(left) + " TO MEDAL");
  else
    Set_Medal_Label(label, MedalLabel::Held(medal, at), "MEDAL AT " + Text(at));
}

bool QVPolicyBridge::Zoom_Already_Held(State) {
  // Only the key's presence counts, not its value. A failure answers that it is held.
  return Guard("QVPolicyBridge.Zoom_Already_Held", true,
               [] { return ZSecurePrefs::HasKey("promo_custom_zoom_shown"); });
}

bool QVPolicyBridge::Comeback_Card_Due(State state, int days_missed) {
  if (!state) return false;
  return Guard("QVPolicyBridge.Comeback_Card_Due", false, [&] {
    const std::string today = Today();
    const bool shown_today = ZSecurePrefs::GetString("comeback_card_shown_date") == today;
    const StreakPolicy* streak = StreakFor(state);
    const bool enabled = streak && streak->comeback_card_enabled;
    if (!ComebackCard::ShouldShow(enabled, streak, days_missed, state->Days_Since_Install(), shown_today)) return false;
    // QVStreakRepair::Comeback_Card_Due reads and writes the same key, so whichever is asked first
    // uses up the day's card for both.
    ZSecurePrefs::SetString("comeback_card_shown_date", today);
    ZSecurePrefs::Save();
    return true;
  });
}

void QVPolicyBridge::Record_Suppression(std::string_view reason) {
  // Reasons outside the fixed list are dropped before a key is made of them, so stray texts cannot
  // fill the store with counters.
  if (std::ranges::find(Allocator::Reason::All, reason) == std::end(Allocator::Reason::All)) return;
  Guard("QVPolicyBridge.Record_Suppression",
        [&] { ZSecurePrefs::SetInt(SuppressionKey(reason), SaturatingAdd(Suppression_Count(reason), 1)); });
}

int QVPolicyBridge::Suppression_Count(std::string_view reason) { return ZSecurePrefs::GetInt(SuppressionKey(reason)); }

void QVPolicyBridge::Grant_Streak_Repair(State state) {
  if (!state) return;
  Guard("QVPolicyBridge.Grant_Streak_Repair", [&] {
    const int before = ZSecurePrefs::GetInt("streak_before_absence"), current = state->play_streak;
    // The log line needs the streak from before this, which is why current was read first.
    state->Keep(&QVPreferences::play_streak, PolicyDecisions::StreakAfterRepair(StreakFor(state), before, current));
    ZSecurePrefs::SetString("streak_repair_last_date", Today());
    ZSecurePrefs::Save();
    QVJourneyFunnel::Offer_Taken(state, "streak_repair");
    QVTestLog::Line("STREAK_REPAIR",
                    "before=" + Text(before) + " current=" + Text(current) + " -> " + Text(state->play_streak));
  });
}

int QVPolicyBridge::Days_Since_Last_Repair() {
  const int today = Local_Day(), day = Stored_Day("streak_repair_last_date", today);
  // Day 0 stands for no repair yet; INT_MAX then passes whatever cooldown is set.
  return day ? today - day : INT_MAX;
}

bool QVPolicyBridge::Repair_Looks_Available(State state) {
  return Guard("QVPolicyBridge.Repair_Looks_Available", false, [&] {
    const StreakPolicy* streak = StreakFor(state);
    // The policy must allow it, the lost streak must be long enough and the cooldown over. With a
    // minimum of 5 and a cooldown of 14, a streak of 8 last repaired 14 days ago passes, and 13
    // days ago does not.
    return streak && streak->enabled && streak->repair_enabled &&
           ZSecurePrefs::GetInt("streak_before_absence") >= streak->repair_min_streak &&
           Days_Since_Last_Repair() >= streak->repair_cooldown_days;
  });
}

void QVPolicyBridge::Record_Rate_Ask_Blocked(State state, std::string_view reason) {
  if (!state || reason.empty() || !state->qv_firebase_manager) return;
  state->qv_firebase_manager->LogFirebaseAnalyticsEventParam("offer_rate_blocked", "reason", reason);
}

// Tried again at every call until it applies once.
bool QVPolicyBridge::Repair_Install_Hour_Once(State) {
  return Guard("QVPolicyBridge.Repair_Install_Hour_Once", false, [] {
    if (ZSecurePrefs::HasKey("install_hour_repaired_v1")) return false;
    // The default is -1 because 0 is a real hour, midnight.
    const int stamped = ZSecurePrefs::GetInt("install_hour", -1);
    const int user_set = ZSecurePrefs::GetInt("reminder_user_set");
    const bool reminders_on = ZSecurePrefs::GetString("daily_reminder_state") == "on";
    const int peak = QVJourneyFunnel::Peak_Play_Hour(kSessionsForAPeakHour);
    if (!InstallHourRepair::ShouldRepair(stamped, peak, user_set, reminders_on, false)) return false;
    // Takes the same arguments as ShouldRepair, so that the new hour rests on the facts that
    // allowed the repair.
    const int hour = InstallHourRepair::HourAfterRepair(stamped, peak, user_set, reminders_on, false);
    ZSecurePrefs::SetInt("install_hour", hour);
    // Hour and marker go into one Save. The marker is written only after a repair, so a refusal
    // leaves later calls free to try.
    ZSecurePrefs::SetString("install_hour_repaired_v1", "yes");
    ZSecurePrefs::Save();
    QVTestLog::Line("INSTALL_HOUR_REPAIR",
                    "install_hour " + Text(stamped) + " -> " + Text(hour) + " (one-shot, stamped)");
    return true;
  });
}

int QVPolicyBridge::ReminderHourFor(State state) {
  // Must come before the read below, or this call would still use the hour from before the repair.
  Repair_Install_Hour_Once(state);
  // Read outside the Guard because it is also the answer if the decision fails; 10 stands in when
  // no hour was stamped.
  const int stamped = ZSecurePrefs::GetInt("install_hour", 10);
  return Guard("QVPolicyBridge.ReminderHourFor", stamped, [&] {
    const int peak = QVJourneyFunnel::Peak_Play_Hour(kSessionsForAPeakHour);
    return DecisionAlgorithms::ReminderHour(KillSwitchFor(state), ContextFor(state), peak, stamped).Value;
  });
}

void QVPolicyBridge::Record_Level_End() {
  Guard("QVPolicyBridge.Record_Level_End", [] {
    const int ends = ZSecurePrefs::GetInt("level_ends_since_interruption");
    // The count stops at the limit of int and does not wrap to a negative number.
    ZSecurePrefs::SetInt("level_ends_since_interruption", SaturatingAdd(ends, 1));
    ZSecurePrefs::Save();
  });
}

void QVPolicyBridge::Record_Interruption(State state) {
  Guard("QVPolicyBridge.Record_Interruption", [] {
    // This flag tells a player who was never interrupted from one interrupted just now: both can
    // have 0 level ends on the counter.
    ZSecurePrefs::SetInt("had_any_interruption", 1);
    ZSecurePrefs::SetInt("level_ends_since_interruption", 0);
    ZSecurePrefs::Save();
  });
  // Outside the Guard, so the first session hears of the interruption even if the store could not
  // be written.
  QVFirstSessionState::Note_Interruption(state);
}

bool QVPolicyBridge::Push_Ask_May_Interrupt() {
  // If the store cannot be read, the ask is allowed.
  return Guard("QVPolicyBridge.Push_Ask_May_Interrupt", true, [] {
    return InterruptionSpacing::PushAskMayInterrupt(ZSecurePrefs::GetInt("had_any_interruption") == 1,
                                                    ZSecurePrefs::GetInt("level_ends_since_interruption"));
  });
}

}  // namespace QV
