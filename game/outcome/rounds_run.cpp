#include "game/dot_game_manager.h"

namespace QV {

int DotGameManager::Rounds_Level_For_Round() { return 1; }
void DotGameManager::Rounds_Build_Hud() {}

}  // namespace QV
