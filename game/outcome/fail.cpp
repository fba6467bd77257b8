#include "engine/deferred.h"
#include "game/dot_game_manager.h"

namespace QV {

void DotGameManager::Level_Failed(bool) {
  if (qvP->level_passed || qvP->level_failed) return;
  game_over = qvP->level_failed = true;
  Clean_Up();
  Schedule_Fail_Cut(1);
}

void DotGameManager::Never_Hang() { Schedule_Fail_Cut(1); }
void DotGameManager::Schedule_Fail_Cut(float delay) {
  engine::Cancel(fail_cut_id);
  fail_cut_id = engine::After(delay, [this] { Fail_Cut_Now(); });
}
bool DotGameManager::Fail_Tap_To_Skip() { return false; }
void DotGameManager::Fail_Cut_Now() {
  qvP->Bank_Level_Fail();
  qvP->LoadNextSceneAsync("Game");
}
bool DotGameManager::Auto_Restart_L30_On() { return false; }
void DotGameManager::Bank_Fail_Before_Game_Reload() {}
void DotGameManager::Restart_Through_Interstitial_Gate() {}
void DotGameManager::Log_Fail_Usage() {}
void DotGameManager::Decline_Cuts_Now(bool) {}
void DotGameManager::Show_Wall_Mode_Feedback(bool) {}
void DotGameManager::Focus_Time_Out_Card(float, float) {}

}  // namespace QV
