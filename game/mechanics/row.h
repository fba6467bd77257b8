#pragma once
#include "game/dot_game_manager.h"
#include "game/rules/level_table.h"

namespace QV {

// What the rows of every mechanic's own table say, as the controller's parameters; the card too.
void Take_Level_Row(DotGameManager& game, const Policy::LevelRow& row);

// The same for a level on the main ring alone.
template <class Row>
void Take_Ring_Row(DotGameManager& game, const Row& row) {
  Take_Level_Row(game, row);
  game.currentSpeed = row.Speed;
  game.radius = row.Radius;
  game.normalDirection = row.NormalDirection;
}

}  // namespace QV
