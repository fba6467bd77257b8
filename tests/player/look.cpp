/*
 * Turns the running game into what a player can reckon with. Look picks the reader for the row's
 * mechanic from kLooks and returns nothing for kinds outside it. The other functions describe how
 * a ring turns and when that changes, where a dot comes to rest, where to touch for it, and which
 * intervals make up the beat.
 */
#include "tests/player/look.h"

#include <algorithm>
#include <iterator>

#include "engine/timers.h"

namespace player {
namespace {

using Kind = QV::Policy::JJ2Ladder::Mechanic;

struct Way {
  Kind kind;
  std::unique_ptr<Outlook> (*look)(QV::DotGameManager& game, const Foresight& known);
};
constexpr Way kLooks[] = {{Kind::JJ, Look_At_Ring},   {Kind::KK, Look_At_Volleys}, {Kind::WW, Look_At_Volleys},
                          {Kind::YV, Look_At_Lanes},  {Kind::PP, Look_At_Sticks},  {Kind::GV, Look_At_Train},
                          {Kind::EK, Look_At_Orbits}, {Kind::VV, Look_At_Gear},    {Kind::ZE, Look_At_Maze}};

}  // namespace

// T77 has no entry in the table, since Hand::Act goes to Draw before it would call Look.
bool Knows(Kind kind) { return kind == Kind::T77 || std::ranges::find(kLooks, kind, &Way::kind) != std::end(kLooks); }

std::unique_ptr<Outlook> Look(QV::DotGameManager& game, const Foresight& known) {
  const auto way = std::ranges::find(kLooks, game.jj2_row.Mechanic, &Way::kind);
  return way == std::end(kLooks) ? nullptr : way->look(game, known);
}

QV::Policy::Course Course_Of(QV::DotRotationManager& ring) {
  auto& game = *ring.dot_game_manager;
  QV::Policy::Course course;
  course.speed = ring.normalDirection ? ring.rot_speed : -ring.rot_speed;
  course.halted = ring.stopRotating;
  if (ring.speedVary > 0 && ring.speedChange > 0) {
    course.pace = {engine::SecondsUntil(ring, "Speed_Vary"), ring.speedChange};
    // What the next change multiplies the speed by: with a speedVary of 2 it is 2 at first and 1/2
    // once speed_varied is set, so the speed swings back.
    course.factor = ring.speed_varied ? 1 / ring.speedVary : ring.speedVary;
  }
  // A negative time counts as no turn to come, and direction keeps its default.
  if (const double next = engine::SecondsUntil(ring, "Direction_Alternate"); next >= 0)
    course.direction = {next, ring.alterVary};
  if (game.canStop) {
    course.halt = {engine::SecondsUntil(game, "Can_Stop_Full"), game.canStopVary};
    // If both flags agree, the ring's own change is put one interval later: 0.4 s left and a
    // canStopVary of 2 give 2.4.
    if (ring.stopRotating == game.canStopActive) course.halt.next += game.canStopVary;
  }
  if (game.directionChangeTap) course.tap_factor = -1;
  // Multiplied, not assigned, so that one tap can do both: turning back and slowing by a
  // slowDownRatio of 2 give -0.5.
  if (game.slowTimeTap && game.slowDownRatio > 0)
    course.tap_factor *= game.slowTimeTapActive ? game.slowDownRatio : 1 / game.slowDownRatio;
  return course;
}

float RadiusOf(const engine::Object& dot) { return QV::DotGameManager::kDotRadius * dot.world_scale().x; }

engine::Vec3 Rest_Of(const QV::DotGameManager& game, const engine::Object& dot) {
  auto at = dot.world_position();
  const auto pending =
      std::ranges::find_if(game.queue_target_positions, [&](const auto& one) { return one.first == &dot; });
  // Adds only the way still to go: a dot at world y 5, with local y 1 and target 3, comes to rest
  // at 7.
  if (pending != game.queue_target_positions.end()) at.y += pending->second - dot.position().y;
  return at;
}

engine::Vec3 Touch_For(const QV::DotGameManager& game, const engine::Object& dot) {
  return game.rings.size() > 1 ? game.Ring_Of(dot)->object().world_position() : dot.world_position();
}

void Hear_Beat(QV::DotGameManager& game, Outlook& outlook) {
  const auto& ring = *game.dot_rotation_manager;
  if (ring.speedVary > 0) outlook.beat.pace = ring.speedChange;
  if (game.alternateDirection) outlook.beat.direction = ring.alterVary;
  if (game.canStop) outlook.beat.halts = game.canStopVary;
}

}  // namespace player
