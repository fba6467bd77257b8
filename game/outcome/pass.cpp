#include "core/secure_prefs.h"
#include "engine/deferred.h"
#include "game/dot_game_manager.h"
#include "game/pulse.h"
#include "progress/midnight.h"

namespace QV {

void DotGameManager::Level_Passed() {
  if (qvP->level_passed || qvP->level_failed) return;
  game_over = qvP->level_passed = true;
  Clean_Up();
  centreRythmicPulse1->game_over = true;
  qvP->current_level = QVMidnight::Next_Level(qvP, qvP->current_level);
  ZSecurePrefs::SetInt("currentLevel", qvP->current_level);
  ZSecurePrefs::Save();
  pass_exit_id = engine::After(1.2f, [this] { Pass_Exit_Timed(); });
}

bool DotGameManager::Pass_Tap_To_Skip() { return false; }
bool DotGameManager::Pass_Tap() { return false; }
void DotGameManager::Pass_Exit_Timed() { Pass_Exit_Now(); }
void DotGameManager::Pass_Exit_Now() { qvP->LoadNextSceneAsync("Menu"); }
void DotGameManager::Log_Passed_Usage() {}
void DotGameManager::Stop_Pass_Particle_Emitter() {}
void DotGameManager::End_Level_Skip() { qvP->LoadNextSceneAsync("Menu"); }

}  // namespace QV
