#include "game/outcome/outcome.h"

#include <algorithm>

#include "core/preferences.h"
#include "core/reliability.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/hub_entrance.h"
#include "game/outcome/camera_shake_manager.h"
#include "game/outcome/continue_offer.h"
#include "game/outcome/dot_light_dark_manager.h"
#include "game/outcome/fail_staging.h"
#include "game/outcome/game_hud.h"
#include "game/outcome/highlight_overlap.h"
#include "game/outcome/pass_rewards.h"
#include "game/outcome/pass_staging.h"
#include "game/outcome/rounds_run.h"
#include "game/outcome/skip_road.h"
#include "game/outcome/zoom_to_dot.h"
#include "progress/daily_challenge_state.h"

namespace QV {

using engine::Guard;

namespace {
constexpr float kLeastClock = 3;  // seconds in which a shot that was given back can be fired
}

void Outcome::Level_Failed(const Failure& what) {
  if (qvP->level_failed || qvP->level_passed) return;
  game->game_over = true;
  const bool staged = Guard("DotGameManager.Level_Failed", [&] {
    fail->Judge(what);
    fail->Begin();
  });
  if (!staged) Never_Hang();
}

void Outcome::Level_Passed() {
  if (std::exchange(game->game_over, true)) return;
  if (!Guard("DotGameManager.Level_Passed", [this] { pass->Begin(); }))
    Guard("DotGameManager.Level_Passed.restore_exit", [this] { pass->Never_Hang(); });
}

void Outcome::Never_Hang(float delay) {
  Guard("DotGameManager.Level_Failed.restore_cut", [this, delay] {
    if (!game->game_over || engine::Pending(fail->fail_cut_id) || engine::Pending(pass->pass_exit_id) ||
        continue_offer->continue_offer_pending || leaving || continue_offer->watching_continue_ad)
      return;
    if (!qvP->level_passed) qvP->level_failed = true;
    fail->Schedule_Fail_Cut(delay);
  });
}

void Outcome::Tapped() {
  if (leaving || game->retry_last_dot) return;
  if (fail->Fail_Tap_To_Skip() || pass->Pass_Tap_To_Skip() || pass->Pass_Tap() || !able_to_speed_up) return;
  if (!qvP->level_failed && !qvP->level_passed && !qvP->replay_mode) return;
  leaving = true;
  able_to_speed_up = false;
  qvP->Menu_Tap();
  QVDailyChallengeState::Bank_Daily_Try(qvP);
  if (pass->replay_over) qvP->Choose_Attempt(Whose::OwnLevel);
  if (qvP->replay_mode) qvP->level_failed = qvP->level_passed = false;
  engine::CancelAll();
  if (qvP->Whose_Attempt() == Whose::Round) return qvP->LoadNextSceneAsync("Dudi");
  skip_road->End_Level_Skip();
}

engine::DelayId Outcome::After_The_End(float delay, std::function<void()> fn) {
  if (!outcome_calls) {
    outcome_calls = engine::Object::Make("Outcome_Calls", object());
    engine::ExemptFromCancelAll(outcome_calls);
  }
  return engine::After(outcome_calls, delay, std::move(fn));
}

void Outcome::Resume_Play(std::string_view card, float card_seconds) {
  const auto entrance = game->object().find<HubEntrance>();
  const SharedBall hub = entrance->Hub();
  fail->Clear();
  continue_offer->continue_offer_pending = false;
  game->highlight_overlap->Hide();
  for (auto& dot : game->collided_pair) {
    if (const auto collider = dot ? dot->find<engine::CircleCollider>() : nullptr) collider->set_enabled(true);
    dot = {};
  }
  game->hud->Take_Verdict_Back();
  game->hud->Show_Verdict("");
  game->hud->Setup_Logo_Colors();
  game->board_colours->Set_Mode();
  Bring_Camera_Home();

  game->fingers.clear();  // one that is still down must press anew
  game->game_over = able_to_speed_up = false;
  game->plays_since = engine::Time::now();
  qvP->last_level_failed = qvP->level_failed = qvP->level_passed = false;
  game->pp_landings_pending = 0;
  game->timeRanOut = false;
  const float clock = std::max({game->countdown, game->clock_at_shot, kLeastClock});
  game->mechanic->Restart();  // which winds the clock up, and gives the hub its colour
  entrance->Come_From(hub);
  game->countdown = game->clock_at_shot = clock;
  game->touch_available = true;
  game->Take_Music_Up();
  const bool stuck = std::exchange(fail->sticky_retry_label, false);
  game->hud->Set_Instruction_Card(stuck ? "LAST SHOT" : card, card_seconds, false);
  game->retry_last_dot = false;
  game->retry_dots_remaining = 0;
}

void Outcome::Bring_Camera_Home() {
  game->zoom_to_dot->set_enabled(false);
  game->camera_shake_manager->set_enabled(false);
  engine::Object& eye = game->camera_obj->object();
  engine::Cancel(eye);
  eye.set_position({0, game->camera_home_y, -10});
  game->camera_obj->size = game->camera_home_size;
  game->progress_lean_snap = true;
}

Outcome& Build_Outcome(DotGameManager& game) {
  engine::Object& object = game.object();
  auto& outcome = object.add<Outcome>();
  outcome.qvP = game.qvP;
  outcome.game = game;
  const auto part = [&]<class Part>(SceneRef<Part>& place) {
    auto& made = object.add<Part>();
    made.qvP = game.qvP;
    made.game = game;
    made.outcome = outcome;
    place = made;
  };
  part(outcome.fail);
  part(outcome.pass);
  part(outcome.rewards);
  part(outcome.continue_offer);
  part(outcome.rounds);
  part(outcome.skip_road);
  return outcome;
}

}  // namespace QV
