#include "game/dot_game_manager.h"

namespace QV {

float DotGameManager::Feedback_Closeness(bool) { return 0; }
float DotGameManager::Feedback_Impact_Beat(bool) { return 0; }
float DotGameManager::Feedback_Fail_Delay_Scale() { return 1; }
bool DotGameManager::Fail_Record_Moment() { return false; }
int DotGameManager::Feedback_Fail_Pulses(bool) { return 1; }
void DotGameManager::Pulse_Fail_Red(int) {}
engine::Routine DotGameManager::Shake(bool) { co_return; }
void DotGameManager::Start_Overlap_Flash() {}
void DotGameManager::Fit_Overlap_Flash(float, bool) {}
void DotGameManager::Run_Overlap_Flash(float, bool) {}
void DotGameManager::Stop_Overlap_Flash() {}

}  // namespace QV
