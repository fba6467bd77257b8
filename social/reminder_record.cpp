#include "social/reminder_record.h"

#include "ads/rules/promo_scheduler.h"
#include "base/numbers.h"
#include "core/install.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/stored.h"
#include "core/testers.h"
#include "core/today.h"
#include "engine/guard.h"
#include "journal/journey_funnel.h"
#include "policy/rules/kill_switch.h"
#include "progress/midnight.h"
#include "progress/player_context.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

using engine::Guard;
using Policy::InstallHourRepair, Policy::PushSchedule;
using StoredText = Stored<std::string>;

constexpr StoredText kTime{"reminder_24_time"};  // "20:0"
constexpr Stored<bool> kTimeChosen{"reminder_user_set"}, kTurnedOff{"reminder_user_off"};
constexpr Stored<bool> kTurnedOffWhole{"reminder_user_off_whole"};
constexpr StoredText kChallenge{"daily_challenge_reminder_state", "off"};
constexpr StoredText kDailyWords{"daily_reminder_copy", QVReminders::Usual};
constexpr Stored<int> kHour{"reminder_hour_last_set", -1};
constexpr StoredText kHourLookedAt{"reminder_retuned_on"};  // the day
constexpr Stored<int> kWaiting{"push_schedule_ok", -1};
constexpr StoredText kStreakEnding{"streak_reminder_day"};
constexpr StoredText kNudged{"second_session_nudged_date"};
constexpr StoredText kFirstDaySent{"last_local_push_sent"}, kFirstDayWords{"push_first_day_copy"};
constexpr StoredText kPunchyLine{"push_punchy_last"};
constexpr StoredText kOpened{"push_last_responded_id"};
constexpr StoredText kHourRepaired{"install_hour_repaired_v1"};

constexpr int kHourWithoutInstall = 10;
constexpr const char* kMinute = "dd_MM_yyyy HH:mm";

template <class T, class Value>
void Keep(const Stored<T>& row, const Value& value) {
  row.Set(T(value));
  row.Save();
}

std::string_view On_Off(bool on) { return on ? "on" : "off"; }

}  // namespace

// --- what the player wants

bool QVReminders::Daily_On(const QVPreferences& state) { return state.daily_reminders_state; }
void QVReminders::Set_Daily(QVPreferences& state, bool on) { state.Keep(&QVPreferences::daily_reminders_state, on); }

std::optional<QVReminders::Time> QVReminders::Daily_Time() { return PushSchedule::ReadTime(kTime.Get()); }
void QVReminders::Set_Daily_Time(Time time) { Keep(kTime, time.Stored()); }
bool QVReminders::Time_Chosen() { return kTimeChosen.Get(); }
void QVReminders::Choose_Time(Time time) {
  Set_Daily_Time(time);
  Keep(kTimeChosen, true);
}

bool QVReminders::Turned_Off() { return kTurnedOff.Get(); }
void QVReminders::Heed_Earlier_Turn_Off() {
  if (kTurnedOffWhole.Get()) return;
  if (Turned_Off()) Set_Challenge(false);
  Keep(kTurnedOffWhole, true);
}
void QVReminders::Turn_Off(QVPreferences& state) {
  Set_Daily(state, false);
  Keep(kTurnedOff, true);
}
void QVReminders::Wish_For() { Keep(kTurnedOff, false); }

bool QVReminders::Challenge_On() { return kChallenge.Get() == "on"; }
void QVReminders::Set_Challenge(bool on) { Keep(kChallenge, On_Off(on)); }

bool QVReminders::Held_Back(State state) { return QVMidnight::On(state) && !Time_Chosen(); }

// --- the daily one, as it waits

std::string QVReminders::Daily_Words() { return kDailyWords.Get(); }
void QVReminders::Note_Daily_Words(std::string_view words) { Keep(kDailyWords, words); }

int QVReminders::Note_Hour(int hour) {
  const int before = kHour.Get();
  if (before != hour) Keep(kHour, hour);
  return before;
}

bool QVReminders::First_Look_At_Hour_Today() {
  const std::string today = Today();
  if (kHourLookedAt.Get() == today) return false;
  Keep(kHourLookedAt, today);
  return true;
}

void QVReminders::Note_Waiting(int waiting) {
  if (!kWaiting.Has() || kWaiting.Get() != waiting) Keep(kWaiting, waiting);
}
int QVReminders::Waiting() { return kWaiting.Get(); }

// --- the others

void QVReminders::Note_Streak_Ending(Policy::DateTime fire_local) {
  Keep(kStreakEnding, Policy::FormatDate(fire_local, kMinute));
}
bool QVReminders::Streak_Ending_Set_For(Policy::DateTime fire_local) {
  return kStreakEnding.Get() == Policy::FormatDate(fire_local, kMinute);
}

bool QVReminders::Nudged_Today() { return kNudged.Get() == Today(); }
void QVReminders::Note_Nudge() { Keep(kNudged, Today()); }

std::string QVReminders::First_Day_Words() { return kFirstDayWords.Get(); }
void QVReminders::Note_First_Day(std::string_view words) {
  kFirstDaySent.Set(Policy::FormatDate(engine::Clock::Local(), "MM/dd/yyyy HH:mm:ss"));
  Keep(kFirstDayWords, words);
}

std::string QVReminders::Last_Punchy_Line() { return kPunchyLine.Get(); }
void QVReminders::Note_Punchy_Line(std::string_view line) { Keep(kPunchyLine, line); }
int QVReminders::Forced_Words() { return QVTesters::Choice("force_push_copy"); }

bool QVReminders::Counts_As_Opened(std::string_view key) {
  if (!Policy::PushDedupe::ShouldCount(key, kOpened.Get())) return false;
  Keep(kOpened, key);
  return true;
}

// --- the hour

int QVReminders::Peak_Hour() {
  constexpr int kSessions = 4;  // fewer show no habit
  return QVJourneyFunnel::Peak_Play_Hour(kSessions);
}

// Tried again at every call until it applies once.
bool QVReminders::Repair_Install_Hour_Once(State state) {
  return Guard("QVReminders.Repair_Install_Hour_Once", false, [&] {
    if (kHourRepaired.Has()) return false;
    const int stamped = QVInstall::Hour(), peak = Peak_Hour();
    if (!InstallHourRepair::ShouldRepair(stamped, peak, Time_Chosen(), Daily_On(*state), false)) return false;
    const int hour = InstallHourRepair::HourAfterRepair(stamped, peak, Time_Chosen(), Daily_On(*state), false);
    QVInstall::Correct_Hour(hour);
    Keep(kHourRepaired, "yes");
    QVTestLog::Line("INSTALL_HOUR_REPAIR",
                    "install_hour " + Policy::Text(stamped) + " -> " + Policy::Text(hour) + " (one-shot, stamped)");
    return true;
  });
}

int QVReminders::Usual_Hour(State state) {
  Repair_Install_Hour_Once(state);
  const int installed = QVInstall::Hour();
  const int stamped = installed < 0 || installed > 23 ? kHourWithoutInstall : installed;
  return Guard("QVReminders.Usual_Hour", stamped, [&] {
    return Policy::DecisionAlgorithms::ReminderHour(QVPolicyBridge::KillSwitchFor(state), Player_Context(state),
                                                    Peak_Hour(), stamped)
        .Value;
  });
}

}  // namespace QV
