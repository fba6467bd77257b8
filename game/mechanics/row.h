#pragma once
#include "game/dot_game_manager.h"

namespace QV {

// What the rows of several mechanics' own tables say about a level on the main ring, as the controller's parameters.
template <class Row>
void Take_Ring_Row(DotGameManager& game, const Row& row) {
  game.currentSpeed = row.Speed;
  game.radius = row.Radius;
  game.normalDirection = row.NormalDirection;
  game.speedVary = row.SpeedVary;
  game.speedChange = row.SpeedEvery;
  game.speed_varied = !row.Surge;
  game.alterVary = row.AlterEvery;
  game.alternateDirection = row.AlterEvery > 0;
  game.canStopVary = row.StopEvery;
  game.canStop = row.StopEvery > 0;
  game.countdown = static_cast<float>(row.TimeLimit);
  game.timeLimit = row.TimeLimit > 0;
  game.moveInTime = row.ShotTime;
  game.directionChangeTap = row.TapReverses;
  game.slowDownRatio = row.TapSlowRatio;
  game.slowTimeTap = row.TapSlowRatio > 0;
  // A milestone card leaves by itself and greets a level once; one that teaches stays.
  if (!row.Card.empty()) game.Set_Instruction_Card(row.Card, row.CardIsMilestone ? 4 : 0, row.CardIsMilestone);
}

}  // namespace QV
