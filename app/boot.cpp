#include "app/boot.h"

#include "admin/admin_testing_view.h"
#include "ads/advertising_manager.h"
#include "ads/google_ads_manager.h"
#include "core/alert_view_manager.h"
#include "core/boot_pacing.h"
#include "core/connectivity.h"
#include "core/ddol.h"
#include "core/main_thread_dispatcher.h"
#include "core/medal_pictures.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/secure_prefs.h"
#include "core/theming.h"
#include "core/versioning.h"
#include "engine/app.h"
#include "engine/device.h"
#include "engine/guard.h"
#include "engine/scenes.h"
#include "engine/time.h"
#include "game/audio_manager.h"
#include "game/outcome/plus_manager.h"
#include "game/scene.h"
#include "game/sim_volume.h"
#include "game/vibration_manager.h"
#include "menu/daily_entry.h"
#include "menu/menu_manager.h"
#include "menu/menu_scene.h"
#include "progress/journey_day_state.h"
#include "progress/play_time_manager.h"
#include "progress/rules/challenge_links.h"
#include "remote/experiment_arms.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"
#include "social/google_play_services.h"
#include "social/notification_manager.h"
#include "social/rate_manager.h"
#include "social/share_manager.h"
#include "telemetry/fps_counter.h"
#include "telemetry/journey_funnel.h"
#include "telemetry/perf_probe.h"

namespace QV {
namespace {

constexpr float kManagersAfter = 0.4f;  // seconds from the load to the managers
constexpr float kTooFarToastSeconds = 4;

template <class Manager>
void Add_Manager(engine::Object& root, QVPreferences& state, Ref<Manager>& place) {
  Manager& manager = root.add_off<Manager>();
  manager.qvP = state;
  place = manager;
}

void Build_Root(engine::Object& root) {
  QVPreferences& state = root.add_off<QVPreferences>();
  state.DEBUG_MODE = Build::kDebugMode;
  state.app_url_android = Build::kStorePage;
  state.medal_tier_images = Draw_Medals();
  Add_Manager(root, state, state.qv_firebase_manager);
  Add_Manager(root, state, state.qv_advertising_manager);
  Add_Manager(root, state, state.qv_google_ads_manager);
  Add_Manager(root, state, state.qv_notification_manager);
  Add_Manager(root, state, state.qv_connectivity);
  Add_Manager(root, state, state.qv_audio_manager);
  Add_Manager(root, state, state.qv_vibration_manager);
  Add_Manager(root, state, state.qv_versioning);
  Add_Manager(root, state, state.qv_share_manager);
  Add_Manager(root, state, state.qv_rate_manager);
  Add_Manager(root, state, state.qv_alert_view_manager);
  Add_Manager(root, state, state.qv_theming);
  Add_Manager(root, state, state.qv_main_thread_dispatcher);
  Add_Manager(root, state, state.qv_play_time_manager);
  Add_Manager(root, state, state.qv_fps_counter);
  state.qv_sim_volume = root.add<QVSimVolume>();
  QVDDOL& ddol = root.add<QVDDOL>();
  ddol.qvP = state;
  state.qv_ddol = ddol;
}

}  // namespace

void Boot() {
  ++launches;
  engine::SetFailureSink(QVReliability::Caught);
  QVBootPacing::Pin_Frame_Clock();
  engine::Scenes::Add("Menu", Build_Menu_Scene);
  engine::Scenes::Add("Game", Build_Game_Scene);
  engine::Scenes::Add("Dudi", Build_Rounds_Scene);
  engine::Object::Build("QVDDOL", {}, Build_Root);
}

Ref<QVPreferences> FindPreferences() { return engine::FindAny<QVPreferences>(); }

// --- the state object's start-up, once it is switched on

void QVPreferences::OnEnable() {
  Debug("QVPreferences - OnEnable()");
  QVReliability::Log_To_Console(DEBUG_MODE);
  QVReliability::Watch_Low_Memory();
  engine::Guard("QVPreferences.Set_Prefs", [this] { Set_Prefs(); });
  engine::Guard("QVPreferences.Journey_Day_At_Boot", [this] { QVJourneyDayState::Apply_At_Boot(this); });
  engine::Guard("QVPreferences.Settings_Setup", [this] { Settings_Setup(); });
  engine::Guard("QVPreferences.Check_Notification_Launch", [this] {
    if (qv_notification_manager) qv_notification_manager->Check_Notification_Launch();
  });
  engine::Guard("QVPreferences.DeepLink", [this] { Take_Links(); });
  engine::Guard("QVPreferences.Go_To_Menu", [this] {
    Once("Enable_Required_Scripts", kManagersAfter, [this] { Enable_Required_Scripts(); });
    Go_To_Menu();
  });
}

void QVPreferences::Settings_Setup() {
  Debug("QVPreferences - Settings_Setup()");
  QVBootPacing::Apply_Target_Fps(*this, true);
  engine::Time::fixed_step = 0.0167f;
  engine::Time::max_delta = 0.1f;
  engine::Time::set_scale(1);
}

void QVPreferences::Take_Links() {
  engine::App::OnLink([self = Ref<QVPreferences>(this)](const std::string& url) { self->Handle_Challenge_Link(url); });
  Handle_Challenge_Link(engine::App::TakeLink());
}

void QVPreferences::Handle_Challenge_Link(const std::string& url) {
  if (url.empty()) return;
  engine::Guard("QVPreferences.Handle_Challenge_Link", [&] {
    const std::string_view outcome = Policy::ChallengeLink::RouteForUrl(url, current_level, last_level);
    if (qv_firebase_manager)
      qv_firebase_manager->LogFirebaseAnalyticsEventParam("challenge_link_opened", "outcome", outcome);
    pending_challenge_level = outcome == "replay" ? Policy::ChallengeLink::LevelFrom(url) : 0;
    if (menu_manager) menu_manager->daily->Check_Pending_Challenge();  // else on the next arrival there
    if (outcome == "not_yet_reached" && qv_alert_view_manager)
      Once_Up([this] {
        qv_alert_view_manager->Show_Toast("That challenge is further ahead.\nKeep playing to reach it!",
                                          kTooFarToastSeconds);
      });
  });
}

void QVPreferences::Go_To_Menu() {
  Debug("QVPreferences - Go_To_Menu()");
  engine::Scenes::OnLoaded(this, [this](const std::string&) {
    if (std::exchange(up_, true)) return;
    if (QVAdminTestingView::When_First_Scene_Is_Up) QVAdminTestingView::When_First_Scene_Is_Up();
    Once("Show_What_Waited", 0, [this] { Show_What_Waited(); });
  });
  LoadNextSceneAsync("Menu");
}

void QVPreferences::Once_Up(std::function<void()> show) {
  if (up_) return show();
  waiting_.push_back(std::move(show));
}

void QVPreferences::Show_What_Waited() {
  for (const auto& show : std::exchange(waiting_, {})) engine::Guard("QVPreferences.Show_What_Waited", show);
}

// Each manager starts its own work when it is switched on; the order matters.
void QVPreferences::Enable_Required_Scripts() {
  Debug("QVPreferences - Enable_Required_Scripts()");
  for (const Ref<engine::Component>& manager : std::initializer_list<Ref<engine::Component>>{
           qv_firebase_manager, qv_advertising_manager, qv_google_ads_manager, qv_notification_manager, qv_connectivity,
           qv_audio_manager, qv_vibration_manager, qv_versioning, qv_share_manager, qv_rate_manager,
           qv_alert_view_manager, qv_theming, qv_main_thread_dispatcher, qv_play_time_manager, qv_fps_counter})
    engine::Guard("QVPreferences.Enable_Required_Scripts", [&] { manager->set_enabled(true); });
  if (qv_sim_volume) qv_sim_volume->set_enabled(false);
  managers_on_ = true;
  qv_google_play_services = object().add<QVGooglePlayServices>();
  QVPerfProbe::Install(this);
}

}  // namespace QV
