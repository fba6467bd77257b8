/*
 * Takes the player from the menu into the game. MenuTouchManager records where a touch began,
 * Play_Pressed turns away a tap that does not count, and Past_The_End stops a level that does not
 * exist; only then does the advertising manager enter the game. Replays and stuck levels choose
 * their level first and join the same road without the tap's check.
 */
#include "menu/play.h"

#include <utility>

#include "ads/advertising_manager.h"
#include "base/date_stamps.h"
#include "base/numbers.h"
#include "core/alert_view_manager.h"
#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "core/today.h"
#include "engine/engine.h"
#include "journal/first_session_state.h"
#include "journal/journey_funnel.h"
#include "menu/buttons.h"
#include "menu/cold_launch.h"
#include "menu/daily_entry.h"
#include "menu/jump_ahead.h"
#include "menu/menu_manager.h"
#include "menu/menu_touch_manager.h"
#include "menu/replay.h"
#include "menu/stage.h"
#include "policy/rules/policy_decisions.h"
#include "policy/rules/retention_policies.h"
#include "progress/own_level.h"
#include "progress/phoenix.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

using engine::Guard;

constexpr float kAnimIn = 0.3f, kCompletedSeconds = 8;
constexpr const char* kCompleted =
    "YOU'VE COMPLETED JJ 2!\n\nNEW LEVELS ARE COMING SOON!\n\nTHANKS FOR PLAYING!\n\nPLAY JJ 2 ROUNDS!\n\n"
    "REPLAY AT ANY TIME\n\nWE LOVE YOU!";

}  // namespace

// --- the touch gate

void MenuTouchManager::OnEnable() {
  Check_QVP();
  engine::Input::Watch(this, [this](const engine::Touch& touch) {
    if (touch.phase == engine::Touch::Phase::Began) Pointer_Down();
    if (touch.phase == engine::Touch::Phase::Ended || touch.phase == engine::Touch::Phase::Cancelled) Pointer_Up();
  });
}

void MenuTouchManager::Pointer_Down() {
  if (!qvP->menu_manager) return;
  is_touching = true;
  // A finger still down from the game has not set touch_up_ended, so its touch does not become the
  // menu's. The exchange also keeps a second finger from counting before one is lifted.
  if (std::exchange(qvP->touch_up_ended, false)) qvP->last_touch_scene = 1;
}

void MenuTouchManager::Pointer_Up() {
  if (!qvP->menu_manager) return;
  is_touching = false;
  qvP->touch_up_ended = true;
}

void MenuPlay::Open_Touch_Gate() {
  qvP->touch_up_ended = true;
  qvP->last_touch_scene = 1;
}

// --- the road into the game

void MenuPlay::Play_Pressed(bool play_sound) {
  Check_QVP();
  QVFirstSessionState::Note_Fail_Screen_Left(qvP);
  QVJourneyFunnel::Note_First_Tap_Mark();
  qvP->Debug("Play_Pressed");
  // play_sound also marks a real tap: Play_Own_Level and Start_Replay_Of pass false and so skip
  // the gate.
  if (play_sound && !Tap_Counts()) {
    qvP->Debug("Play_Pressed - Touch blocked");
    return Open_Touch_Gate();  // for the next tap
  }
  Open_Touch_Gate();
  // An offer that is shown ends the press here, before an attempt is noted.
  if (menu->jump_ahead->jump_offer_pending && menu->jump_ahead->Offer_Jump_Ahead_If_Due()) return;
  if (play_sound) qvP->Menu_Tap();
  Note_First_Attempt();
  menu->daily->Renew_Daily();
  if (Past_The_End()) return;
  Reset_Idle_Time();
  QVAdvertisingManager::Enter_Game(qvP);
}

std::string MenuPlay::Promise(const Ref<QVPreferences>& state) {
  // The same test as in Play_Own_Level, so the words match the act: with a last level of 500, 501
  // promises a replay and 500 a level to play.
  return state->current_level > state->last_level ? "Replay a Level"
                                                  : "Play Level " + Policy::Text(QVPhoenix::Shown_Own_Level(state));
}

void MenuPlay::Play_Own_Level() {
  qvP->Choose_Attempt(Whose::OwnLevel);
  qvP->current_level > qvP->last_level ? menu->replay->Open_Replay_Picker() : Play_Pressed(false);
}

void MenuPlay::Note_First_Attempt() {
  if (qvP->On_Own_Level()) QVOwnLevel::Note_Attempt(qvP);
}

bool MenuPlay::Past_The_End() {
  const bool replay = !qvP->On_Own_Level();
  // With a last level of 500, an attempt at 500 goes on and one at 501 stops. True tells
  // Play_Pressed that the press is dealt with and no game follows.
  if (qvP->last_level >= qvP->Attempt_Level()) return false;
  if (!replay && Policy::PolicyDecisions::ShouldOpenEndOfContentPicker(QVPolicyBridge::LegendFor(qvP),
                                                                       qvP->current_level, qvP->last_level)) {
    qvP->Debug("Play_Pressed - end of content, opening picker");
    menu->replay->Open_Replay_Level_Picker();
    return true;
  }
  // The toast is the fallback for when the completed view reports that it did not show.
  if (const auto& alerts = qvP->qv_alert_view_manager; alerts && !alerts->Show_Completed_View())
    alerts->Show_Toast(kCompleted, kCompletedSeconds);
  qvP->Debug(replay ? "Play_Pressed Returning 2" : "Play_Pressed Returning 1");
  // A launch that was starting the game by itself has to give the menu back, as no game will open;
  // the flag is cleared so this happens once.
  if (std::exchange(menu->cold_launch->auto_starting, false)) {
    menu->stage->Let_Go(false);
    menu->buttons->Animate_Start_Views_In(kAnimIn, false);
  }
  return true;
}

// --- earlier levels

void MenuPlay::Start_Replay_Of(int level, std::string_view event) {
  // The level must be chosen first, because Play_Pressed checks the attempt's level.
  menu->replay->Enter_Replay(level);
  Log_Event_Value(event, "level", level);
  Play_Pressed(false);
}

void MenuPlay::Start_Victory_Lap(int level) {
  Guard("MenuManager.Start_Victory_Lap", [&] {
    Check_QVP();
    if (level >= 1) Start_Replay_Of(level, "victory_lap_started");
  });
}

void MenuPlay::Start_Stuck_Level() {
  Guard("MenuManager.Start_Stuck_Level", [&] {
    Check_QVP();
    // Cleared even if the level is then refused, so a second call finds 0 and does nothing. With
    // the player at 40, 39 is started and 40 is not.
    const int level = std::exchange(qvP->pending_stuck_level, 0);
    if (level > 0 && level < qvP->current_level) Start_Replay_Of(level, "stuck_level_started");
  });
}

}  // namespace QV
