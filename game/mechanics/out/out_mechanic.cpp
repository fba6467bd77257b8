/*
 * Runs a level in which a turning hand of dots fires onto a circle at rest. Build lays out the
 * circle, the hub, the queue and the hand's line; after that Update turns current_angle and eases
 * the queued dots towards their places along it. Fire takes the head out of the queue and fixes
 * its landing angle, and Landed joins it to the circle at that same angle. Contact goes by the
 * dots' names, so those given in Make_Queue and Fire carry state.
 */
#include "game/mechanics/out/out_mechanic.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "core/preferences.h"
#include "core/vibration_manager.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/mechanics/guides.h"
#include "game/mechanics/out/rules/out_mode_shot.h"
#include "game/pulse.h"
#include "game/sticks.h"
#include "progress/phoenix.h"

namespace QV {
namespace {

constexpr float kCircle = 2, kHead = 1.6f, kApart = 0.4f;  // from the hub's centre; between two dots of the hand
// The places run 1.6, 1.2, 0.8 and then 0.4, so three dots of the hand show at once.
constexpr float kHidden = 0.5f;                            // dots nearer to the hub wait inside it
constexpr float kFollow = 5;                               // of the way to its place, each second
// Easing at kFollow settles roughly 1/5 of a second behind a steadily turning hand, so a change to
// one calls for a change to the other.
constexpr float kBehind = 0.17f;                           // seconds that the dots trail behind the hand
constexpr float kUntouchable = 0.15f, kPopSeconds = 0.15f;
constexpr float kHubRadius = 0.42f, kLevelSize = 7.3f;

}  // namespace

void OutMechanic::Build(bool /*retrying*/) {
  game.Start_Rings();
  auto& ring = *game.dot_rotation_manager;
  ring.radius = kCircle;
  ring.rot_speed = 0;
  ring.Add_Blank_Dots(game.blankDots);
  game.dot_line_manager->Remove_All_Lines();  // nothing on this circle has a stick
  Make_Hub_Small();
  Make_Queue();
  game.Start_Pulses();
  // Made after the other lines are removed, or it would go with them.
  stick = game.dot_line_manager->Make_Line("Hand");
}

void OutMechanic::Make_Hub_Small() {
  game.centre_dot->find<engine::Sprite>()->size = {2 * kHubRadius, 2 * kHubRadius};
  game.centre_label->set_text("");
  engine::Text& level = *game.centre_label_2;
  level.object().set_position({});
  level.style.size = kLevelSize;
  level.style.spacing = 0;
  level.set_text(game.qvP->Whose_Attempt() == Whose::Daily
                     ? "DAILY"
                     : "L" + Policy::Text(QVPhoenix::Shown_Level(game.qvP, game.jj2_row.Level)));
}

void OutMechanic::Make_Queue() {
  for (int i = 0; i < game.totalDots; ++i) {
    const auto own = static_cast<std::size_t>(i);
    // With five dots the labels run from 5 at the head down to 1, so the head shows how many are
    // left.
    engine::Object& dot = game.Make_Dot("Dot_Out", game.centre_dot->world_position(), Policy::Text(game.totalDots - i));
    if (game.controlled_dot_sizes && own < game.dot_size_array.size())
      dot.set_scale(game.dot_size_array[own] * DotGameManager::kDotScale);
    const auto collider = dot.find<engine::CircleCollider>();
    // The dots all start on one point, the hub, so they touch nothing until they have had a moment
    // to spread.
    collider->set_enabled(false);
    game.After(kUntouchable, [collider] { collider->set_enabled(true); });
    game.dot_queue.emplace_back(dot);
  }
}

// --- the hand

void OutMechanic::Update() {
  const float turned = game.currentSpeed * engine::Time::delta() * engine::kDegrees;
  current_angle = std::remainder(current_angle + (game.normalDirection ? -turned : turned), engine::kFullTurn);
  float away = kHead;
  for (const Dot& dot : game.dot_queue) {
    if (dot) Follow_Hand(dot, away);
    away -= kApart;
  }
  Draw_Stick();
}

void OutMechanic::Follow_Hand(const Dot& dot, float away) {
  const engine::Vec3 place =
      DotRotationManager::CalculateNewPosition(game.centre_dot->world_position(), current_angle, away);
  // At 60 frames a second a dot covers 1/12 of what is left in a frame; the cap keeps a frame
  // longer than 0.2 seconds from overshooting.
  dot->set_position(engine::Mix(dot->position(), place, std::min(engine::Time::delta() * kFollow, 1.0f)));
  const bool shown = away > kHidden;
  if (dot->active_self() == shown) return;
  dot->set_active(shown);
  if (!shown) return;
  // Read before it is set to zero, so a dot with a size of its own grows back to it.
  const engine::Vec3 size = dot->scale();
  dot->set_scale(0);
  engine::Tween::Scale(dot, size, kPopSeconds).Ease(engine::Ease::OutBack);
}

void OutMechanic::Draw_Stick() {
  const bool drawn = !game.dot_queue.empty() && game.dot_queue.front();
  stick->set_enabled(drawn);
  if (drawn) stick->points = {game.dot_queue.front()->world_position(), game.centre_dot->world_position()};
}

// --- the shot

Press OutMechanic::Touched(const Tap&) {
  return Policy::OutModeShot::CanFire(static_cast<int>(game.dot_queue.size())) ? Press::Shot : Press::Ignored;
}

float OutMechanic::CalculateShotAngle() const {
  // At 90 degrees a second this is 15.3 degrees, taken against the turn: the shot goes where the
  // dots are seen, not where the hand already points.
  const float behind = game.currentSpeed * kBehind * engine::kDegrees;
  return current_angle + (game.normalDirection ? behind : -behind);
}

void OutMechanic::Fire(const Tap&) {
  game.Shot_Audio();
  game.qvP->qv_vibration_manager->Light_Impact();
  const Dot dot = game.Take_Queue_Head();
  if (!dot) return;
  game.last_shot_dot = dot;
  dot->set_name("Dot_Shot");
  // Worked out once, as the hand turns on during the flight.
  const float angle = CalculateShotAngle();
  const auto place = DotRotationManager::CalculateNewPosition(game.centre_dot->world_position(), angle, kCircle);
  engine::Tween::MoveLocal(dot, place, game.moveInTime).Then([this, dot, angle] { Landed(dot, angle); });
}

void OutMechanic::Landed(const Dot& dot, float angle) {
  game.dot_rotation_manager->Join_At(dot, angle);
  game.Dot_Landed(dot);
}

// Dots of the hand may brush each other; whatever else one of them touches ends the attempt.
bool OutMechanic::Contact(engine::Object& own, engine::Object& other) {
  const auto waits = [](const engine::Object& dot) { return dot.name() == "Dot_Out"; };
  if (!waits(own) || !waits(other)) game.Dots_Collided(own, other);
  return true;
}

void OutMechanic::Passed() { Put_Away(*stick); }

}  // namespace QV
