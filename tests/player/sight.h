#pragma once
#include <string>
#include <vector>

#include "game/dot_game_manager.h"

namespace player {

// What a person could not tap, avoid, aim at or read on the board that stands, each by name and with how much is
// missing in canvas units. Empty: all is in sight.
std::vector<std::string> Out_Of_Sight(QV::DotGameManager& game);
// Is what stands there seen well enough for a finger?
bool Can_Be_Tapped(QV::DotGameManager& game, engine::Vec2 on_board);
// Whoever plays looks around in each frame. Tells what it has never seen well enough.
std::vector<std::string> Look_Around(QV::DotGameManager& game);
// Has the player seen this piece at some moment of the attempt? It avoids and reaches nothing else.
bool Noticed(const engine::Object& piece);

}  // namespace player
