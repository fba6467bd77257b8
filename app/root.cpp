#include "app/root.h"

#include <optional>

#include "ads/google_ads_manager.h"
#include "base/date_stamps.h"
#include "base/numbers.h"
#include "core/install.h"
#include "core/last_exit.h"
#include "core/logged.h"
#include "core/preferences.h"
#include "core/stored.h"
#include "core/today.h"
#include "engine/device.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "journal/first_session_state.h"
#include "journal/journey_funnel.h"
#include "menu/launch_logo.h"
#include "platform/notifications.h"
#include "platform/services.h"
#include "policy/rules/ad_policies.h"
#include "policy/rules/core/launch.h"
#include "policy/rules/policy_decisions.h"
#include "progress/days.h"
#include "progress/midnight.h"
#include "progress/play_time_manager.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"
#include "social/notification_manager.h"
#include "social/own_promos.h"

namespace QV {
namespace {

constexpr Stored<std::string> kFirstReturnDay{"app_open_day"}, kLastLevelState{"last_level_state"};
constexpr double kNewSessionAfter = 300;  // seconds away

bool First_Return_Today() {
  const std::string today = Today();
  if (kFirstReturnDay.Get() == today) return false;
  kFirstReturnDay.Set(today);
  ZSecurePrefs::Save();
  return true;
}

struct AppOpenLimits {
  int min_level, min_away_seconds = 20, min_gap_seconds = 15, min_play_dates = 1;
};
AppOpenLimits Limits_For(const QVPreferences& state, const Policy::AppOpenPolicy* policy) {
  if (!policy || !policy->enabled) return {state.app_open_enabled_trigger};
  return {policy->min_level, policy->min_away_seconds, policy->min_gap_seconds, policy->min_play_dates};
}

}  // namespace

// --- the start

void QVRoot::OnEnable() { ZSecurePrefs::Initialize(password, salt); }

void QVRoot::OnStart() {
  Show_Launch_Logo();
  Run(LoadQVDDOL(*this));
}

// The configuration client is not running yet: the cached record decides.
void QVRoot::Show_Launch_Logo() {
  engine::Guard("QVDDOL.Show_Launch_Logo", [] {
    const Policy::LaunchCore core = QVPolicyBridge::CoreForAssignment<Policy::LaunchCore>();
    if (core.launch_logo_handover) QVLaunchLogo::Show(core.launch_logo_handover_seconds);
  });
}

engine::Routine QVRoot::LoadQVDDOL(QVRoot& self) {
  co_await engine::NextFrame{};
  self.qvP->Debug("QVDDOL - LoadQVDDOL()");
  self.object().Keep();
  engine::SetConsole(self.EnableLogging && engine::Device::Get().development_build);
  self.qvP->set_enabled(true);
  Logged(self.qvP, "QVDDOL - Focus", [&] { self.AppFocused(true, true); });
  self.Show_Overlays();
}

void QVRoot::Show_Overlays() {
  const std::pair<bool, const Template&> overlays[] = {
      {EnableFPSMonitor, fps_view}, {Screen_Capturing(), capture_view}, {true, clock_view}};
  for (const auto& [wanted, build] : overlays)
    if (wanted && build) build().Keep();
}

// --- leaving and returning

// Nothing is written before the load, which would lose what is stored, nor after a full reset.
bool QVRoot::Keeps_Books() const { return qvP->loaded && !ZSecurePrefs::Resetting; }

// The boot itself counts the launch, so the platform's first focus is no second visit, whichever comes first.
void QVRoot::OnFocus(bool gained) {
  if (!qvP->loaded) {
    if (gained) firstFocus = false;
    return;
  }
  const bool done = Logged(qvP, "QVDDOL - Focus", [&] {
    if (gained || !firstFocus) AppFocused(gained, firstFocus);
  });
  if (done) firstFocus = false;
}

void QVRoot::OnPause(bool paused) {
  if (!Keeps_Books()) return;
  if (const auto& reminders = qvP->qv_notification_manager)
    Logged(qvP, "QVDDOL - Pause",
           [&] { paused ? reminders->Set_Second_Session_Reminder() : reminders->Check_Notification_Launch(); });
  if (paused) Logged(qvP, "QVDDOL - Pause", [&] { Handle_Application_Shutdown(); });
}

void QVRoot::OnQuit() {
  Logged(qvP, "QVDDOL - Quit", [&] { Handle_Application_Shutdown(); });
}

void QVRoot::AppFocused(bool focus, bool first) { focus ? Return_To_App(first) : Leave_App(first); }

void QVRoot::Return_To_App(bool first) {
  const auto& reminders = qvP->qv_notification_manager;
  ignore_due_to_push_request = false;
  if (reminders) reminders->Check_Push_State(false);
  if (!first && !ignoreFocus) Logged(qvP, "QVDDOL - App_Open", [&] { Offer_App_Open_Ad(); });
  ignoreFocus = false;
  if (!first) Count_Session();
  if (reminders) {
    reminders->Cancel_Local_Notif();
    reminders->Cancel_Winback_Reminders();
  }
  if (QVLastExit::Seconds_Away().value_or(0) > kNewSessionAfter) qvP->inter_ads_this_session = 0;
  ClearNotifications();
  if (!first && qvP->qv_firebase_manager)
    qvP->qv_firebase_manager->LogDetailedAnalyticsEventBackgroundStates("to_foreground",
                                                                        QVDays::Reported_First_Session(qvP));
}

void QVRoot::Offer_App_Open_Ad() {
  QVPreferences& state = *qvP;
  if (!state.qv_firebase_manager || !state.qv_play_time_manager || !state.qv_google_ads_manager) return;
  const Policy::AppOpenPolicy* policy = QVPolicyBridge::AppOpenFor(qvP);
  const AppOpenLimits limits = Limits_For(state, policy);
  if (QVMidnight::On(qvP) || state.first_session || !state.app_open_ads_enabled ||
      state.total_play_dates <= limits.min_play_dates || state.current_level < limits.min_level ||
      state.qv_play_time_manager->time_between_app_open_ads <= limits.min_gap_seconds)
    return;
  const auto away = QVLastExit::Seconds_Away();
  if (!away) return;
  const bool first_today = First_Return_Today();
  const bool spared = first_today && Policy::PolicyDecisions::SkipsFirstOpenToday(policy, QVInstall::Day_Of_Life());
  if (*away > limits.min_away_seconds && !spared) state.qv_google_ads_manager->Show_App_Open_Ad();
}

void QVRoot::Count_Session() { qvP->Keep(&QVPreferences::user_session_count, qvP->user_session_count + 1); }

void QVRoot::Leave_App(bool first) {
  if (!first) Handle_Application_Shutdown();
  ClearNotifications();
  const auto& analytics = qvP->qv_firebase_manager;
  if (first || !analytics) return;
  analytics->LogDetailedAnalyticsEventBackgroundStates("to_background", QVDays::Reported_First_Session(qvP));
  if (qvP->first_session && qvP->On_Own_Level() && !ignore_due_to_push_request)
    analytics->LogFirebaseAnalyticsEventValue("to_background_level", "level", qvP->current_level);
}

void QVRoot::Handle_Application_Shutdown() {
  if (!Keeps_Books()) return;
  const QVPreferences& state = *qvP;
  if (state.first_session) kLastLevelState.Set(state.last_level_failed ? "failed" : "passed");
  if (state.qv_notification_manager) state.qv_notification_manager->Set_Reminders_For_Absence();
  const bool on_result = state.last_scene == 1 && state.On_Own_Level();
  const std::string_view screen = !on_result ? "" : state.level_failed ? "failed" : state.level_passed ? "passed" : "";
  QVLastExit::Set_Screen(screen);
  QVFirstSessionState::Note_Exit(qvP, !screen.empty() ? screen : state.last_scene == 2 ? "mid_level" : "menu");
  QVLastExit::Note();
  state.Store_Play_Counts();
  Save_Promo_Counters();
}

void QVRoot::Save_Promo_Counters() {
  if (!qvP || !Keeps_Books()) return;
  QVPromos::Keep_Counts(*qvP);
}

void QVRoot::ClearNotifications() {
  Logged(qvP, "QVDDOL - ClearNotifications", [] { platform::Services::Get().notifications->ClearShown(); });
}

}  // namespace QV
