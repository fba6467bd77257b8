// The notification that opened the game, or brought it back: counted once, and followed to where it leads.
#include <cstdlib>

#include "base/numbers.h"
#include "core/logged.h"
#include "engine/guard.h"
#include "journal/journey_funnel.h"
#include "platform/notifications.h"
#include "platform/services.h"
#include "policy/rules/retention_policies.h"
#include "progress/streak.h"
#include "remote/policy_bridge.h"
#include "social/notification_manager.h"
#include "social/reminder_record.h"

namespace QV {
namespace {

using engine::Guard;
using Policy::PushDedupe, Policy::Text;

}  // namespace

void QVNotificationManager::Check_Notification_Launch() {
  const auto& phone = *platform::Services::Get().notifications;
  if (!qvP || !phone.Exists()) return;
  Retune_To_Observed_Play_Hour();
  Guard("QVNotificationManager.Check_Notification_Launch", [&] {
    if (const auto opened = phone.Opened())
      Route_And_Count_Responded(Text(opened->id), PushDedupe::DiscriminatorFromFireTime(opened->fire_local),
                                opened->title);
  });
}

// The phone tells of the same one again and again.
void QVNotificationManager::Route_And_Count_Responded(std::string_view id, std::string_view discriminator,
                                                      std::string_view title) {
  if (!QVReminders::Counts_As_Opened(PushDedupe::KeyFor(id, discriminator))) return;
  Guard("QVNotificationManager.Check_Notification_Launch/route", [&] {
    const auto* streak = QVPolicyBridge::StreakFor(qvP);
    const bool routes = streak && streak->notification_route_enabled;
    if (Policy::NotificationRoute::RouteFor(routes, id, QVStreak::Repair_Looks_Available(qvP)) == "streak_repair")
      qvP->came_from_streak_notification = true;
  });
  if (Policy::NotificationRoute::IsStreakNotification(id)) Streak_Reminder_Tapped(*qvP);
  QVJourneyFunnel::Push_Opened(qvP, id, title, QVReminders::First_Day_Words());
  qvP->Debug("QVNotificationManager - opened from notification " + std::string(id));
}

// A reminder whose time the player did not choose comes at the hour at which they play.
void QVNotificationManager::Retune_To_Observed_Play_Hour() {
  Logged(qvP, "QVNotificationManager - Retune_To_Observed_Play_Hour", [this] {
    if (!QVReminders::Daily_On(*qvP) || QVReminders::Time_Chosen() || !QVReminders::First_Look_At_Hour_Today()) return;
    const int peak = QVReminders::Peak_Hour();
    if (peak < 0) return;
    const int hour = Policy::InstallHour::Resolve(peak, 0);
    const auto set = QVReminders::Daily_Time();
    const int current = set ? set->hour : -1;
    if (current >= 0 && std::abs(current - hour) <= 1) return;
    qvP->Debug("QVNotificationManager - retuning daily reminder " + Text(current) + ":00 -> " + Text(hour) +
               ":00 (observed peak)");
    Set_Daily_Reminder(hour, 0, false);
  });
}

}  // namespace QV
