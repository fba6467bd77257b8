#include "social/reminder_hour.h"

#include "ads/rules/promo_scheduler.h"
#include "base/numbers.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/secure_prefs.h"
#include "engine/guard.h"
#include "policy/rules/kill_switch.h"
#include "policy/rules/player_context.h"
#include "progress/player_context.h"
#include "progress/rules/reminders.h"
#include "remote/policy_bridge.h"
#include "journal/journey_funnel.h"

namespace QV {

using namespace Policy;
using engine::Guard;

namespace {
constexpr int kSessionsForAPeakHour = 4;
}

// Tried again at every call until it applies once.
bool Repair_Install_Hour_Once() {
  return Guard("Repair_Install_Hour_Once", false, [] {
    if (ZSecurePrefs::HasKey("install_hour_repaired_v1")) return false;
    const int stamped = ZSecurePrefs::GetInt("install_hour", -1);
    const int user_set = ZSecurePrefs::GetInt("reminder_user_set");
    const bool reminders_on = ZSecurePrefs::GetString("daily_reminder_state") == "on";
    const int peak = QVJourneyFunnel::Peak_Play_Hour(kSessionsForAPeakHour);
    if (!InstallHourRepair::ShouldRepair(stamped, peak, user_set, reminders_on, false)) return false;
    const int hour = InstallHourRepair::HourAfterRepair(stamped, peak, user_set, reminders_on, false);
    ZSecurePrefs::SetInt("install_hour", hour);
    ZSecurePrefs::SetString("install_hour_repaired_v1", "yes");
    ZSecurePrefs::Save();
    QVTestLog::Line("INSTALL_HOUR_REPAIR",
                    "install_hour " + Text(stamped) + " -> " + Text(hour) + " (one-shot, stamped)");
    return true;
  });
}

int ReminderHourFor(const engine::Ref<QVPreferences>& state) {
  Repair_Install_Hour_Once();
  const int stamped = ZSecurePrefs::GetInt("install_hour", 10);
  return Guard("ReminderHourFor", stamped, [&] {
    const int peak = QVJourneyFunnel::Peak_Play_Hour(kSessionsForAPeakHour);
    return DecisionAlgorithms::ReminderHour(QVPolicyBridge::KillSwitchFor(state), Player_Context(state), peak, stamped)
        .Value;
  });
}

}  // namespace QV
