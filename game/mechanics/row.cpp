/*
 * Copies the settings that all level rows share into the game manager and derives the on/off flags
 * from the numbers, so an interval or ratio of 0 switches its feature off.
 */
#include "game/mechanics/row.h"

#include "game/outcome/game_hud.h"

namespace QV {
namespace {

constexpr float kMilestoneSeconds = 4;
constexpr float kUsualFlight = 0.1f;

}  // namespace

void Take_Level_Row(DotGameManager& game, const Policy::LevelRow& row) {
  game.speedVary = row.SpeedVary;
  game.speedChange = row.SpeedEvery;
  game.speed_varied = !row.Surge;
  game.alterVary = row.AlterEvery;
  game.alternateDirection = row.AlterEvery > 0;
  game.canStopVary = row.StopEvery;
  game.canStop = row.StopEvery > 0;
  game.countdown = static_cast<float>(row.TimeLimit);
  game.timeLimit = row.TimeLimit > 0;
  // Without a ShotTime above 0 the shot takes the usual 0.1 seconds, so moveInTime never ends up
  // at 0.
  game.moveInTime = row.ShotTime > 0 ? row.ShotTime : kUsualFlight;
  game.directionChangeTap = row.TapReverses;
  game.slowDownRatio = row.TapSlowRatio;
  game.slowTimeTap = row.TapSlowRatio > 0;
  // A milestone card leaves by itself and greets a level once; one that teaches stays.
  if (!row.Card.empty())
    game.hud->Set_Instruction_Card(row.Card, row.CardIsMilestone ? kMilestoneSeconds : 0, row.CardIsMilestone);
}

}  // namespace QV
