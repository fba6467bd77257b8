#include "tests/player/look.h"

#include "engine/timers.h"

namespace player {
namespace {

using Kind = QV::Policy::JJ2Ladder::Mechanic;

constexpr struct {
  Kind kind;
  std::unique_ptr<Outlook> (*look)(QV::DotGameManager& game, const Foresight& known);
} kLooks[] = {{Kind::JJ, Look_At_Ring}};

}  // namespace

std::unique_ptr<Outlook> Look(QV::DotGameManager& game, const Foresight& known) {
  for (const auto& one : kLooks)
    if (one.kind == game.jj2_row.Mechanic) return one.look(game, known);
  return nullptr;
}

QV::Policy::Course Course_Of(QV::DotRotationManager& ring) {
  auto& game = *ring.dot_game_manager;
  QV::Policy::Course course;
  course.speed = ring.normalDirection ? ring.rot_speed : -ring.rot_speed;
  course.halted = ring.stopRotating;
  if (ring.speedVary > 0 && ring.speedChange > 0) {
    course.pace = {engine::SecondsUntil(ring, "Speed_Vary"), ring.speedChange};
    course.factor = ring.speed_varied ? 1 / ring.speedVary : ring.speedVary;
  }
  if (const double next = engine::SecondsUntil(ring, "Direction_Alternate"); next >= 0)
    course.direction = {next, ring.alterVary};
  if (game.canStop) {
    course.halt = {engine::SecondsUntil(game, "Can_Stop_Full"), game.canStopVary};
    if (ring.stopRotating == game.canStopActive) course.halt.next += game.canStopVary;
  }
  return course;
}

void Hear_Beat(QV::DotGameManager& game, Outlook& outlook) {
  const auto& ring = *game.dot_rotation_manager;
  if (ring.speedVary > 0) outlook.beat.pace = ring.speedChange;
  if (game.alternateDirection) outlook.beat.direction = ring.alterVary;
  if (game.canStop) outlook.beat.halts = game.canStopVary;
}

}  // namespace player
