#include "game/dot_game_manager.h"

#include "core/preferences.h"

namespace QV {

int DotGameManager::Rounds_Level_For_Round() { return 1; }
void DotGameManager::Rounds_Build_Hud() {}
void DotGameManager::Rounds_Fail_Seen() {}
void DotGameManager::Rounds_Round_Over(bool /*passed*/) { qvP->LoadNextSceneAsync("Dudi"); }

}  // namespace QV
