/*
 * Brings the app up: Boot registers the hooks and scenes, then builds a root object that carries
 * the shared state and its managers. Start_Up, set as the state's start-up hook, loads the player,
 * applies day and time settings, handles notification and link launches, and goes to the menu. The
 * managers exist from Build_Root on, but are enabled by Start_Managers only after a short delay,
 * so early code must cope with managers that are still off. The state object is the meeting point:
 * managers hold it, and it holds them.
 */
#include "app/boot.h"

#include "ads/advertising_manager.h"
#include "ads/fps_counter.h"
#include "ads/google_ads_manager.h"
#include "app/card_presenters.h"
#include "app/joints.h"
#include "app/root.h"
#include "core/audio_manager.h"
#include "core/connectivity.h"
#include "core/main_thread_dispatcher.h"
#include "core/medal_pictures.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/secure_prefs.h"
#include "core/sim_volume.h"
#include "core/testers.h"
#include "core/theming.h"
#include "core/versioning.h"
#include "core/vibration_manager.h"
#include "engine/app.h"
#include "engine/device.h"
#include "engine/guard.h"
#include "engine/scenes.h"
#include "engine/time.h"
#include "game/outcome/plus_manager.h"
#include "game/scene.h"
#include "journal/journey_funnel.h"
#include "menu/arrival_cards.h"
#include "menu/daily_entry.h"
#include "menu/menu_manager.h"
#include "menu/menu_scene.h"
#include "progress/journey_day_state.h"
#include "progress/load.h"
#include "progress/play_time_manager.h"
#include "progress/rules/challenge_links.h"
#include "remote/boot_pacing.h"
#include "remote/experiment_arms.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"
#include "social/google_play_services.h"
#include "social/notification_manager.h"
#include "social/push.h"
#include "social/rate_manager.h"
#include "social/share_manager.h"
#include "telemetry/perf_probe.h"

namespace QV {
namespace {

constexpr float kManagersAfter = 0.4f;  // seconds from the load to the managers
constexpr float kTooFarToastSeconds = 4;

// Special lets a derived class fill a slot typed as its base; left at void, the slot's own type is
// created.
template <class Special = void, class Place>
void Add_Manager(engine::Object& root, QVPreferences& state, Ref<Place>& place) {
  // Added switched off, so that qvP is in place before the manager is enabled.
  auto& manager = root.add_off<std::conditional_t<std::is_void_v<Special>, Place, Special>>();
  manager.qvP = state;
  place = manager;
  state.managers.push_back(manager);
}

void Build_Root(engine::Object& root) {
  // Comes first because each manager added below is given this state.
  QVPreferences& state = root.add_off<QVPreferences>();
  state.DEBUG_MODE = Build::kDebugMode;
  state.app_url_android = Build::kStorePage;
  state.medal_tier_images = Draw_Medals();
  Add_Manager(root, state, state.qv_firebase_manager);
  Add_Manager(root, state, state.qv_advertising_manager);
  Add_Manager(root, state, state.qv_google_ads_manager);
  Add_Manager(root, state, state.qv_notification_manager);
  Add_Manager(root, state, state.qv_push);
  Add_Manager(root, state, state.qv_connectivity);
  Add_Manager(root, state, state.qv_audio_manager);
  Add_Manager(root, state, state.qv_vibration_manager);
  Add_Manager(root, state, state.qv_versioning);
  Add_Manager(root, state, state.qv_share_manager);
  Add_Manager(root, state, state.qv_rate_manager);
  Add_Manager<QVCardPresenters>(root, state, state.qv_alert_view_manager);
  Add_Manager(root, state, state.qv_theming);
  Add_Manager(root, state, state.qv_main_thread_dispatcher);
  Add_Manager(root, state, state.qv_play_time_manager);
  Add_Manager(root, state, state.qv_fps_counter);
  // Added switched on and left out of state.managers; Start_Managers turns it off after enabling
  // the managers.
  state.qv_sim_volume = root.add<QVSimVolume>();
  QVRoot& ddol = root.add<QVRoot>();
  ddol.qvP = state;
  state.qv_ddol = ddol;
}

// --- the state object's start-up, once it is switched on

void Set_Up_Time(QVPreferences& state) {
  QVBootPacing::Apply_Target_Fps(state, true);
  // 0.0167 s is about 60 steps a second, and the 0.1 s limit below is about six such steps.
  engine::Time::fixed_step = 0.0167f;
  engine::Time::max_delta = 0.1f;
  engine::Time::set_scale(1);
}

// Serves both the link that launched the app and links arriving while it runs. The route depends
// on current_level and last_level, so the player must be loaded first.
void Follow_Challenge_Link(QVPreferences& state, const std::string& url) {
  if (url.empty()) return;
  engine::Guard("QVPreferences.Handle_Challenge_Link", [&] {
    const std::string_view outcome = Policy::ChallengeLink::RouteForUrl(url, state.current_level, state.last_level);
    if (state.qv_firebase_manager)
      state.qv_firebase_manager->LogFirebaseAnalyticsEventParam("challenge_link_opened", "outcome", outcome);
    // Any outcome other than "replay" resets the level to 0, so an earlier link does not linger.
    // The value is set before the menu is asked to check it.
    state.pending_challenge_level = outcome == "replay" ? Policy::ChallengeLink::LevelFrom(url) : 0;
    if (state.menu_manager) state.menu_manager->daily->Check_Pending_Challenge();  // else on the next arrival there
    if (outcome == "not_yet_reached" && state.qv_alert_view_manager)
      state.Once_Up([state = Ref<QVPreferences>(state)] {
        const std::string words = "That challenge is further ahead.\nKeep playing to reach it!";
        if (state->menu_manager) return state->menu_manager->cards->Tell(words, kTooFarToastSeconds);
        state->qv_alert_view_manager->Show_Toast(words, kTooFarToastSeconds);
      });
  });
}

void Take_Links(QVPreferences& state) {
  engine::App::OnLink(
      [state = Ref<QVPreferences>(state)](const std::string& url) { Follow_Challenge_Link(*state, url); });
  // The handler is registered first, then the link that was already waiting is taken; an empty one
  // is dropped at once.
  Follow_Challenge_Link(state, engine::App::TakeLink());
}

void Start_Managers(QVPreferences& state) {
  state.Enable_Managers();
  if (state.qv_sim_volume) state.qv_sim_volume->set_enabled(false);
  // Not part of Build_Root: this one is created only after the other managers have been enabled.
  state.qv_google_play_services = state.object().add<QVGooglePlayServices>();
  QVPerfProbe::Install(state);
}

void Start_Up(QVPreferences& state) {
  state.Debug("QVPreferences - OnEnable()");
  QVReliability::Log_To_Console(state.DEBUG_MODE);
  QVReliability::Watch_Low_Memory();
  // The player is loaded before the steps that use the levels and saved progress. Each step runs
  // in a Guard of its own, under its own name.
  engine::Guard("QVPreferences.Set_Prefs", [&] { Load_Player(state); });
  engine::Guard("QVPreferences.Journey_Day_At_Boot", [&] { QVJourneyDayState::Apply_At_Boot(state); });
  engine::Guard("QVPreferences.Settings_Setup", [&] { Set_Up_Time(state); });
  // Runs before the managers are enabled, so this call has to work on a notification manager that
  // is still off.
  engine::Guard("QVPreferences.Check_Notification_Launch", [&] {
    if (state.qv_notification_manager) state.qv_notification_manager->Check_Notification_Launch();
  });
  state.Once_Up(QVTesters::When_First_Scene_Is_Up);
  engine::Guard("QVPreferences.DeepLink", [&] { Take_Links(state); });
  engine::Guard("QVPreferences.Go_To_Menu", [&] {
    // Scheduled ahead of Go_To_Menu, so the managers start 0.4 s later while the menu is already
    // on its way.
    state.Once("Enable_Required_Scripts", kManagersAfter, [&state] { Start_Managers(state); });
    state.Go_To_Menu();
  });
}

}  // namespace

void Boot() {
  ++launches;
  // Set before anything is built, so that failures in the steps below have somewhere to go.
  engine::SetFailureSink(QVReliability::Caught);
  QVBootPacing::Pin_Frame_Clock();
  // Has to be in place before the root is built, since the state created there uses it when
  // switched on.
  QVPreferences::start_up = Start_Up;
  Join_Rooms();
  engine::Scenes::Add("Menu", Build_Menu_Scene);
  engine::Scenes::Add("Game", Build_Game_Scene);
  engine::Scenes::Add("Dudi", Build_Rounds_Scene);
  // Comes last: start-up leads to the menu, which needs the joined rooms and registered scenes.
  engine::Object::Build("QVDDOL", {}, Build_Root);
}

}  // namespace QV
