// The daily challenge in the menu, and the level that a challenge link brought in.
#include <utility>

#include "engine/guard.h"
#include "menu/menu_manager.h"
#include "progress/daily_challenge_state.h"

namespace QV {

void MenuManager::Check_Pending_Challenge() {
  engine::Guard("MenuManager.Check_Pending_Challenge", [this] {
    if (qvP->pending_challenge_level < 1) return;
    const int level = std::exchange(qvP->pending_challenge_level, 0);
    Log_Event_Value("challenge_link_played", "level", level);
    Start_Victory_Lap(level);
  });
}

void MenuManager::Set_Daily_Button() {
  engine::Guard("MenuManager.Set_Daily_Button", [this] {
    Set_Nav_Visible(daily_button, QVDailyChallengeState::IsReachable(qvP) && Nav_Allows("daily"));
  });
}

}  // namespace QV
