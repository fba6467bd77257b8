#include "social/notification_manager.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "core/logged.h"
#include "core/today.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "journal/journey_funnel.h"
#include "platform/notifications.h"
#include "platform/services.h"
#include "policy/rules/retention_policies.h"
#include "progress/midnight.h"
#include "remote/experiment_arms.h"
#include "remote/policy_bridge.h"
#include "social/push_permission.h"
#include "social/reminder_record.h"

namespace QV {
namespace {

using engine::Guard;
using platform::NotificationChannel;
using Policy::PushLaunch;

platform::Notifications& Phone() { return *platform::Services::Get().notifications; }

const NotificationChannel kDaily{"daily_notifications", "daily notifications", "daily notifications channel"},
    kStreak{"streak_ending", "streak notifications", "streak notifications channel"},
    kFirstDay{"first_day_reminder_notifications", "first day reminder notifications",
              "first day reminder notifications channel"},
    kWinback{"winback_notifications", "win back notifications", "win back notifications channel", false};

// What all reminders under an id have in common.
struct Kind {
  int id;
  const NotificationChannel& channel;
  bool auto_cancel = false;
  const char *data = "", *small_icon = "", *large_icon = "";
};
const Kind& Kind_Of(int id) {
  using M = QVNotificationManager;
  constexpr const char* kIcon = "ic_stat_ic_notification";
  static const Kind kKinds[] = {{M::DailyId, kDaily, true, R"({"title": "Notification 1", "data": "200"})"},
                                {M::StreakEndingId, kStreak, true, R"({"title": "Notification 4", "data": "400"})"},
                                {M::FirstDayId, kFirstDay, true, R"({"title": "Notification 5", "data": "200"})"},
                                {M::AbandonTestIdAndroid, kFirstDay, true},
                                {M::DailyChallengeIdAndroid, kDaily, false, "", kIcon},
                                {M::SecondSessionIdAndroid, kDaily, false, "", kIcon},
                                {M::WINBACK_ID_BASE, kWinback, false, "", "icon_0", "icon_1"}};
  const auto found = std::ranges::find(kKinds, id, &Kind::id);
  return found == std::end(kKinds) ? *std::rbegin(kKinds) : *found;  // ids of win-backs go on from theirs
}

// Nothing asks in the Midnight experience, nor where the phone has no notifications. A failure answers as in simple
// mode with the shipped record.
bool Allows(const char* site, const Ref<QVPreferences>& state, bool (*rule)(bool, const Policy::RemindersCore*)) {
  if (!Phone().Exists()) return false;
  bool answer = rule(true, nullptr);
  Guard(site, [&] {
    answer = !QVMidnight::On(state) &&
             rule(QVExperiments::Simple_Mode(state), QVPolicyBridge::CoreFor<Policy::RemindersCore>(state));
  });
  return answer;
}

}  // namespace

void QVNotificationManager::OnEnable() {
  Check_QVP();
  qvP->Debug("QVNotificationManager - OnEnable");
  QVReminders::Heed_Earlier_Turn_Off();
  Check_Push_State(false);
}

// --- the phone's book

// All that a clock far behind books would come at once as soon as it is right.
bool QVNotificationManager::Book(int id, std::string_view title, std::string_view body, Policy::DateTime fire_local) {
  if (Clock_Is_Wrong() && id != DailyId) return false;
  Cancel(id);
  if (fire_local <= engine::Clock::Local()) return false;
  const Kind& kind = Kind_Of(id);
  Phone().AddChannel(kind.channel);
  const bool taken = Phone().Schedule({.id = id,
                                       .channel = kind.channel.id,
                                       .title = std::string(title),
                                       .text = std::string(body),
                                       .fire_local = fire_local,
                                       .daily = id == DailyId,
                                       .auto_cancel = kind.auto_cancel,
                                       .data = kind.data,
                                       .small_icon = kind.small_icon,
                                       .large_icon = kind.large_icon});
  if (taken && id != AbandonTestIdAndroid) QVJourneyFunnel::Push_Scheduled(qvP);
  return taken;
}

void QVNotificationManager::Cancel(int id) { Phone().Cancel(id); }

void QVNotificationManager::Set_Reminders_Off() {
  Logged(qvP, "QVNotificationManager - Set_Reminders_Off", [this] {
    qvP->Debug("QVNotificationManager - Set_Reminders_Off");
    Phone().CancelAll();
  });
}

void QVNotificationManager::Follow_Config() {
  if (!Phone_Reminds() || !QVReminders::Held_Back(qvP)) return;
  Set_Reminders_Off();
  if (QVReminders::Daily_On(*qvP)) QVReminders::Set_Daily(*qvP, false);
}

const Policy::NotifPolicy* QVNotificationManager::Rules() const {
  const Policy::NotifPolicy* record = QVPolicyBridge::NotifFor(qvP);
  return record && record->enabled ? record : nullptr;
}

// --- may the game ask?

bool QVNotificationManager::Ask_At_Launch(State state) {
  return Allows("QVNotificationManager.Ask_At_Launch", state, PushLaunch::AskAtLaunch);
}
bool QVNotificationManager::Soft_Card_Allowed(State state) {
  return Allows("QVNotificationManager.Soft_Card_Allowed", state, PushLaunch::SoftCardAllowed);
}
bool QVNotificationManager::Reminders_Card_Allowed(State state) {
  return Allows("QVNotificationManager.Reminders_Card_Allowed", state, PushLaunch::RemindersCardAllowed);
}

// --- does the phone let it notify?

bool QVNotificationManager::Phone_Reminds() { return platform::Services::Get().notifications->Exists(); }

bool QVNotificationManager::Android_Has_Notification_Permission() {
  return Guard("QVNotificationManager.Android_Has_Notification_Permission", false,
               [] { return Phone().HasPermission(); });
}

void QVNotificationManager::Android_Request() {
  try {
    Phone().RequestPermission();
  } catch (const std::exception& e) {
    engine::Log(std::string("[NativeNotificationPermission] Failed: ") + e.what());
  }
}

bool QVNotificationManager::Check_Push_State(bool update_ui_after) {
  Check_QVP();
  const bool from_settings = std::exchange(qvP->went_to_notif_device_settings, false);
  if (!Phone().Exists()) return false;
  bool allowed = false;
  const bool read = Logged(qvP, "QVNotificationManager - Check_Push_State", [&] {
    qvP->Debug("QVNotificationManager - Check_Push_State");
    const bool hour_repaired = QVReminders::Repair_Install_Hour_Once(qvP);
    allowed = Phone().Allowed();
    qvP->Debug(std::string("QVNotificationManager - AuthorizationStatus: ") + (allowed ? "ON" : "OFF"));
    QVPushPermission::Note_Device_Switch(*qvP, allowed);
    const bool due = allowed && (from_settings || hour_repaired) && !QVReminders::Turned_Off();
    if (due) Turn_On_Daily_Reminder();
    if (allowed && from_settings) {
      if (!due) Set_Daily_Challenge_Reminder();
      Permission_Answered();
    }
    if (allowed && update_ui_after && qvP->last_scene != 0) Reminders_Changed(*qvP);
    Request_Reminder_Verify("push_state", due, false);
  });
  return read && allowed;
}

void QVNotificationManager::Open_Device_Settings() {
  Logged(qvP, "QVNotificationManager - Open_Device_Settings", [this] {
    qvP->Debug("QVNotificationManager - Open_Device_Settings");
    Phone().OpenSettings();
  });
}

}  // namespace QV
