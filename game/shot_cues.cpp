// What a shot sounds like, and the streak it leaves.
#include "game/audio_manager.h"
#include "game/dot_game_manager.h"

namespace QV {

void DotGameManager::Shot_Audio(float progress) {
  if (qvP && qvP->qv_audio_manager) qvP->qv_audio_manager->Play_Dot_Shot(progress);
}
void DotGameManager::Shot_Streak(Ref<Object>) {}
void DotGameManager::Cut_Shot_Streak() {}

}  // namespace QV
