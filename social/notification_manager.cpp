#include "social/notification_manager.h"

#include "engine/guard.h"
#include "platform/notifications.h"
#include "platform/services.h"
#include "policy/rules/core_policy.h"
#include "progress/midnight.h"
#include "progress/rules/reminders.h"
#include "remote/experiment_arms.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

using Policy::PushLaunch;

// Nothing asks in the Midnight experience, nor where the phone has no notifications. A failure answers as in simple
// mode with the shipped record.
bool Allows(const char* site, const Ref<QVPreferences>& state, bool (*rule)(bool, const Policy::CorePolicy*)) {
  if (!platform::Services::Get().notifications->Exists()) return false;
  bool answer = rule(true, nullptr);
  engine::Guard(site, [&] {
    answer = !QVMidnight::On(state) && rule(QVExperiments::Simple_Mode(state), QVPolicyBridge::CoreFor(state));
  });
  return answer;
}

}  // namespace

bool QVNotificationManager::Ask_At_Launch(State state) {
  return Allows("QVNotificationManager.Ask_At_Launch", state, PushLaunch::AskAtLaunch);
}
bool QVNotificationManager::Soft_Card_Allowed(State state) {
  return Allows("QVNotificationManager.Soft_Card_Allowed", state, PushLaunch::SoftCardAllowed);
}
bool QVNotificationManager::Reminders_Card_Allowed(State state) {
  return Allows("QVNotificationManager.Reminders_Card_Allowed", state, PushLaunch::RemindersCardAllowed);
}

bool QVNotificationManager::Android_Has_Notification_Permission() { return false; }
void QVNotificationManager::Android_Request() {}
bool QVNotificationManager::Check_Push_State(bool /*update_ui_after*/) { return false; }
void QVNotificationManager::Open_Device_Settings() {}

void QVNotificationManager::Set_Daily_Reminder(int /*hour*/, int /*minute*/, bool /*show_alert*/,
                                               std::string_view /*title*/, std::string_view /*body*/) {}
void QVNotificationManager::Mark_Daily_Reminder_On(int /*hour*/, int /*minute*/) {}
void QVNotificationManager::Cancel_Daily_Reminder_Notif() {}
void QVNotificationManager::Refresh_Sticky_Copy() {}

void QVNotificationManager::Set_Streak_Finishing_Reminder(bool /*set_today*/) {}
bool QVNotificationManager::Check_Streak_Ending_Notif_Set_Today() { return false; }
bool QVNotificationManager::Check_Notification_Set_For_Tomorrow() { return false; }

void QVNotificationManager::Set_Daily_Challenge_Reminder() {}
void QVNotificationManager::Daily_Challenge_Reminder_Off() {}
bool QVNotificationManager::Daily_Challenge_Reminder_Suppressed() { return false; }

void QVNotificationManager::Send_Local_Push_Reminder_Now() {}
void QVNotificationManager::Cancel_Local_Notif() {}
void QVNotificationManager::Set_Second_Session_Reminder() {}
void QVNotificationManager::Set_Winback_Reminders() {}
void QVNotificationManager::Cancel_Winback_Reminders() {}

void QVNotificationManager::Set_Reminders_Off() {}
void QVNotificationManager::Request_Reminder_Verify(std::string_view /*why*/, bool /*force*/,
                                                    bool /*rerecord_authorization*/) {}
void QVNotificationManager::Check_Notification_Launch() {}

}  // namespace QV
