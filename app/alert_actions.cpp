/*
 * Links the name of an alert to what happens when the player accepts or declines it. Action_Of
 * returns a closure to be run later, or an empty function for a name with no action, so callers
 * must test it before the call. Reset, tracking and phoenix actions need only the state, while the
 * actions in kMenuActions also need a live menu.
 */
#include "ads/advertising_manager.h"
#include "app/card_presenters.h"
#include "base/numbers.h"
#include "core/preferences.h"
#include "core/stored.h"
#include "core/testers.h"
#include "engine/app.h"
#include "engine/guard.h"
#include "engine/store.h"
#include "menu/fail_screen.h"
#include "menu/jump_ahead.h"
#include "menu/menu_manager.h"
#include "menu/play.h"
#include "menu/streak.h"
#include "progress/phoenix.h"
#include "remote/firebase_manager.h"
#include "social/notification_manager.h"

namespace QV {
namespace {

using State = Ref<QVPreferences>;
using Menu = Ref<MenuManager>;

void Ask_For_Tracking(const State& state) {
  const auto& ads = state->qv_advertising_manager;
  if (ads && !ads->init_setup_called) ads->init_setup_called = true;
}

// Nothing of this process reaches the store after it.
void Reset_Everything(const State& state) {
  constexpr Stored<std::string> kReset{"app_reset"};
  constexpr Stored<bool> kNoRestore{"admin_suppress_restore"};  // for testers
  // Both values are read before DeleteAll and live only in these locals until they are written
  // back.
  const bool no_restore = kNoRestore.Get();
  const std::string parked = QVTesters::kBackup.Get();
  ZSecurePrefs::DeleteAll();
  if (!parked.empty()) QVTesters::kBackup.Set(parked), QVTesters::Touch();
  ZSecurePrefs::Save();
  // The marker is set after the wipe, which would otherwise take it along, and needs the second
  // Save.
  kReset.Set("yes");
  if (no_restore) kNoRestore.Set(true);
  ZSecurePrefs::Save();
  state->qv_notification_manager->Set_Reminders_Off();
  // Raised only once the wiped store, the marker and the kept values have been saved.
  ZSecurePrefs::Resetting = true;
  engine::Guard("QVAlertView.Reset.flush", [] { engine::Store::Get().Save(); });
  engine::App::AskToQuit();
}

// With the menu at hand; over the game these only close.
constexpr struct {
  // The lambdas capture nothing, so they fit a plain function pointer; state and menu arrive as
  // arguments.
  std::string_view alert;
  void (*act)(const State& state, MenuManager& menu);
} kMenuActions[] = {
    {"streak_repair_view", [](const State&, MenuManager& menu) { menu.streak->Start_Streak_Repair_Ad(); }},
    {"jump_ahead_view", [](const State&, MenuManager& menu) { menu.jump_ahead->Start_Jump_Ahead(); }},
    {"victory_lap_view",
     [](const State&, MenuManager& menu) {
       // A level of 0 means there is no lap to start.
       if (menu.fail_screen->victory_lap_level > 0) menu.play->Start_Victory_Lap(menu.fail_screen->victory_lap_level);
     }},
    {"stuck_level_view",
     [](const State& state, MenuManager& menu) {
       // Logged before the start, so the event carries current_level as it was when the player
       // accepted.
       if (state->qv_firebase_manager)
         state->qv_firebase_manager->LogFirebaseAnalyticsEventPair("stuck_route_taken", "destination", "clearable",
                                                                   "level", Policy::Text(state->current_level));
       menu.play->Start_Stuck_Level();
     }},
};

}  // namespace

std::function<void()> QVCardPresenters::Action_Of(std::string_view alert_name) {
  // A local Ref lets the closures hold the state themselves instead of this presenter.
  const State state = qvP;
  if (alert_name == "reset_confirm_view") return [state] { Reset_Everything(state); };
  if (alert_name == "att_priming_view") return [state] { Ask_For_Tracking(state); };
  if (alert_name == "phoenix_rest_view") return [state] { QVPhoenix::Rest_Keep_Pressed(state); };
  for (const auto& action : kMenuActions)
    if (alert_name == action.alert)
      return [state, act = action.act] {
        // The menu is looked up when the action runs, not when the closure is made, as it may have
        // come or gone in between.
        if (const Menu menu = engine::FindAny<MenuManager>()) act(state, *menu);
      };
  return {};
}

void QVCardPresenters::Declined(std::string_view alert_name) {
  if (alert_name == "streak_repair_view") MenuStreak::Decline_Streak_Repair();
}

}  // namespace QV
