// A maze as it is played: its clock, dashes and rests, and how they end.
#include "game/mechanics/ze/ze_mechanic.h"

#include <algorithm>
#include <cmath>

#include "core/preferences.h"
#include "core/reliability.h"
#include "core/vibration_manager.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/outcome/highlight_overlap.h"
#include "game/outcome/outcome.h"
#include "game/pulse.h"
#include "game/rules/core_feel.h"

namespace QV {
namespace {

using Policy::ZEMaze;

constexpr double kHorizon = 30;  // seconds of a rest that are foretold at once
constexpr double kShortestDash = 0.01;

}  // namespace

void ZEMechanic::Update() {
  engine::GuardOnce("DotGameManager.ZE_Update", update_reported, [this] {
    if (ze_stage == Stage::Over) return;
    ze_clock += QVFrameSmooth::Rotation_Dt(game.qvP);
    ZE_Turn();
    if (ze_stage == Stage::Dashing) {
      const double since = std::min(ze_clock - ze_dash_from, ze_dash_len);
      ze_player->set_world_position(ZE_World(ZEMaze::MoveAt(ze_level, ze_at, since)));
      if (since >= ze_dash_len) ze_dash.Kind == ZEMaze::Kind::Arrive ? ZE_Arrived() : ZE_Touched(ze_dash);
    } else if (ze_clock >= ze_wait_until) {
      ze_wait.Kind == ZEMaze::Kind::Safe ? ZE_Wait_Here() : ZE_Touched(ze_wait);
    }
    ZE_Paint();
  });
}

// --- a tap

Press ZEMechanic::Touched(const Tap&) {
  return ze_player && ze_stage == Stage::Resting && ze_at < ze_level.Last() ? Press::Shot : Press::Ignored;
}

void ZEMechanic::Fire(const Tap&) {
  engine::Guard("DotGameManager.ZE_Tap", [this] {
    game.touch_available = true;
    game.Hide_First_Hint();
    ZE_Dash();
    game.Shot_Audio();
    game.qvP->qv_vibration_manager->Dot_Shot();
  });
}

// Leaving a stop escapes the spoke that was on its way there: only what the dash itself meets counts.
void ZEMechanic::ZE_Dash() {
  game.qvP->dots_shot += 1;
  ze_dash = ZEMaze::Dash(ze_level, ze_at, ze_clock);
  ze_dash_from = ze_clock;
  ze_dash_len = std::max(kShortestDash, ze_dash.Seconds);
  ze_wait_until = std::numeric_limits<double>::infinity();
  ze_stage = Stage::Dashing;
}

void ZEMechanic::ZE_Wait_Here() {
  ze_wait = ZEMaze::Wait(ze_level, ze_at, kHorizon, ze_clock);
  ze_wait_until = ze_clock + ze_wait.Seconds;
}

// --- how it ends

void ZEMechanic::ZE_Arrived() {
  ze_at = ze_dash.Next;
  game.totalDots = ze_level.MovesFrom(ze_at);
  game.totalDotsRound += 1;
  game.qvP->dots_landed += 1;
  if (!game.Core_Feel().ClassicDotFeel) game.Run(game.Land_Feedback_After_Physics_Step());
  if (ze_at < ze_level.Last()) {
    ze_stage = Stage::Resting;
    return ZE_Wait_Here();
  }
  ze_stage = Stage::Over;
  game.outcome->Level_Passed();
}

void ZEMechanic::ZE_Touched(const ZEMaze::Touch& touch) {
  ze_stage = Stage::Over;
  const bool staged = engine::Guard("DotGameManager.ZE_Touched", [&] {
    const engine::Vec3 at = ze_player->world_position() - board.ww_origin;
    const auto contact = ZEMaze::Pressed(ze_level, {at.x, at.y}, ze_clock, touch);
    ze_player->set_world_position(ZE_World(contact.player));
    const auto rotor = static_cast<std::size_t>(touch.Rotor), spoke = static_cast<std::size_t>(touch.Spoke);
    game.highlight_overlap->Clear_Bar2();
    if (touch.Kind == ZEMaze::Kind::Dot) {
      game.Dots_Collided(*ze_player, *ze_spokes[rotor][spoke]->sprite);
      if (game.collision_focus) game.collision_focus->set_world_position(ZE_World(contact.focus));
      return;
    }
    engine::CancelAll();
    engine::Object& hub = game.rings[rotor]->object();
    game.collided_last_dot = ze_player;
    if (touch.Kind == ZEMaze::Kind::Spoke)
      game.highlight_overlap->Use_Bar2(hub, ze_spokes[rotor][spoke]->sprite, static_cast<float>(ZEMaze::kSpoke));
    game.outcome->Level_Failed({.shot = ze_player, .met = hub, .focus = ZE_World(contact.focus)});
  });
  if (!staged) {
    game.game_over = true;
    game.outcome->Never_Hang();
  }
}

}  // namespace QV
