// What a shot sounds like, and the streak it leaves.
#include "core/audio_manager.h"
#include "core/preferences.h"
#include "engine/guard.h"
#include "game/dot_game_manager.h"
#include "game/rules/core_feel.h"
#include "game/rules/dot_cues.h"
#include "game/shot_streak.h"
#include "policy/rules/game_look.h"

namespace QV {

void DotGameManager::Shot_Audio() {
  if (!qvP || !qvP->qv_audio_manager) return;
  QVAudioManager& audio = *qvP->qv_audio_manager;
  if (Core_Feel().ClassicDotFeel) return audio.Play_Dot_Sound();
  const float progress = Policy::DotVoice::ShotProgress(totalDotsInitial, mechanic->shots_left());
  audio.Play_Dot_Shot(progress);
  audio.Set_Background_Level(Policy::DotVoice::BackgroundLevel(progress));  // silent under the last shot
}

void DotGameManager::Take_Music_Up() {
  if (!qvP || !qvP->qv_audio_manager) return;
  const int queued_before = mechanic->shots_left() + 1;
  const float progress =
      Core_Feel().ClassicDotFeel ? 0 : Policy::DotVoice::ShotProgress(totalDotsInitial, queued_before);
  qvP->qv_audio_manager->Fade_Background_Sound_In(Policy::DotVoice::BackgroundLevel(progress));
}

void DotGameManager::Shot_Streak(Ref<Object> dot) {
  if (!Policy::GameLook::StreakEnabled || !qvP || qvP->jj_3d_mode || outMode || ppMode) return;
  engine::Guard("DotGameManager.Shot_Streak", [&] {
    if (!shot_streak) shot_streak = QVShotStreak::Create(object());
    shot_streak->Follow(dot, moveInTime);
  });
}

void DotGameManager::Cut_Shot_Streak() {
  if (shot_streak) shot_streak->Cut();
}

}  // namespace QV
