#include "game/dot_game_manager.h"

namespace QV {

void DotGameManager::Retry_Last_Dot() {}
void DotGameManager::Retry_PP_Missed_Dot() {}
void DotGameManager::Resume_Play() {}
bool DotGameManager::Rewarded_Continue_Possible() { return false; }
bool DotGameManager::Continue_Test_Mode() { return false; }
void DotGameManager::Watch_Ad_To_Continue() {}
void DotGameManager::Decline_Rewarded_Continue() {}

}  // namespace QV
