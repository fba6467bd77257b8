// The phone may lose the daily reminder without a word: after whatever could have cost it, the game looks, and puts it
// back.
#include "base/numbers.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "platform/notifications.h"
#include "platform/services.h"
#include "policy/rules/retention_policies.h"
#include "remote/firebase_manager.h"
#include "social/notification_manager.h"
#include "social/push.h"
#include "social/reminder_record.h"

namespace QV {
namespace {

using engine::Guard, engine::Time;
using Policy::PushSchedule, Policy::Text;

constexpr float VerifyWarmSeconds = 1.5f, VerifySettleSeconds = 1.5f;
constexpr int VerifyMaxPasses = 3;
constexpr double VerifyStaleSeconds = 60;

}  // namespace

void QVNotificationManager::Request_Reminder_Verify(std::string_view why, bool force, bool rerecord_authorization) {
  if (!Phone_Reminds()) return;
  Guard("QVNotificationManager.Request_Reminder_Verify", [&] {
    const double now = Time::real_now(), since_last = verify_last_done_at < 0 ? -1 : now - verify_last_done_at;
    if (!verify_dirty &&
        !PushSchedule::CheckDue(!verify_ran_this_process, force, qvP->device_push_state, verify_last_auth, since_last))
      return;
    verify_dirty = true;
    verify_why = why;
    verify_rerecord_auth |= rerecord_authorization;
    if (verify_running && now - verify_started_at <= VerifyStaleSeconds) return;  // it makes another pass
    verify_running = verify_ran_this_process = true;
    verify_started_at = now;
    Run(Reminder_Verify_Loop(this));
  });
}

engine::Routine QVNotificationManager::Reminder_Verify_Loop(Ref<QVNotificationManager> self) {
  const struct Done {
    const Ref<QVNotificationManager> checked;
    ~Done() {
      if (!checked) return;
      checked->verify_running = false;
      checked->verify_last_done_at = Time::real_now();
    }
  } done{self};
  for (int passes = 0; self->verify_dirty && passes < VerifyMaxPasses; ++passes) {
    self->verify_dirty = false;
    co_await engine::RealSeconds{VerifyWarmSeconds};
    if (!self->Verify_Pass()) continue;
    co_await engine::RealSeconds{2 * VerifySettleSeconds};
    self->Verify_Record_After_Schedule();
  }
}

bool QVNotificationManager::Verify_Pass() {
  return Guard("QVNotificationManager.Verify_Pass", false, [this] {
    const int auth = qvP->device_push_state, pending = Verify_Read_Pending();
    if (std::exchange(verify_rerecord_auth, false) && qvP->qv_firebase_manager)
      qvP->qv_push->Record_Push_Authorization();
    const bool on = QVReminders::Daily_On(*qvP);
    const bool allowed = !Rules() || Rules()->daily_reminder_enabled;
    const auto verdict = PushSchedule::Decide(auth, pending, on, allowed);
    verify_last_auth = qvP->device_push_state;
    QVTestLog::Line("PUSH_VERIFY", "why=" + verify_why + " auth=" + Text(auth) + " pending=" + Text(pending) +
                                       " on=" + Text(on) + " policy=" + Text(allowed) + " -> " +
                                       (verdict.Reschedule ? "RESTORE" : "ok=" + Text(verdict.ScheduleOk)));
    if (!verdict.Reschedule) return QVReminders::Note_Waiting(verdict.ScheduleOk), false;
    const auto set = QVReminders::Daily_Time();
    const auto time = set ? *set : QVReminders::Time{QVReminders::Usual_Hour(qvP)};
    Set_Daily_Reminder(time.hour, time.minute, false);
    return true;
  });
}

int QVNotificationManager::Verify_Read_Pending() {
  using enum platform::NotificationStatus;
  return Guard("QVNotificationManager.Verify_Read_Pending", -1, [] {
    const auto status = platform::Services::Get().notifications->StatusOf(DailyId);
    return status == Unavailable ? -1 : status == None ? 0 : 1;
  });
}

void QVNotificationManager::Verify_Record_After_Schedule() {
  Guard("QVNotificationManager.Verify_Record_After_Schedule", [this] {
    const int pending = Verify_Read_Pending();
    QVReminders::Note_Waiting(pending);
    QVTestLog::Line("PUSH_VERIFY", "after restore pending=" + Text(pending) + " ok=" + Text(pending));
    if (pending == 0)
      QVReliability::Report("QVNotificationManager.Verify_Record_After_Schedule",
                            "daily reminder still not pending after a restore (why=" + verify_why + ")");
  });
}

}  // namespace QV
