// What a pass gives besides the next level, and which boards may appear on share cards.
#include "game/outcome/pass_rewards.h"

#include <algorithm>

#include "core/preferences.h"
#include "core/reliability.h"
#include "engine/guard.h"
#include "game/dot_game_manager.h"
#include "game/outcome/game_hud.h"
#include "remote/policy_bridge.h"

namespace QV {

void DotGameManager::Set_Medal_Header() {
  engine::Guard("DotGameManager.Set_Medal_Header", [this] {
    const int next = qvP->Next_Medal_Level(), level = qvP->current_level;
    QVPolicyBridge::Show_Next_Medal(qvP, hud->d1_header_medal_label);
    if (next < 1) return;
    int previous = 0;
    for (const int medal : qvP->Medal_Ladder())
      if (medal < next) previous = std::max(previous, medal);
    hud->d1_header_progress->amount =
        std::clamp(static_cast<float>(level - previous) / static_cast<float>(std::max(next - previous, 1)), 0.0f, 1.0f);
  });
}

static bool Plays_Own_Flat_Level(const QVPreferences& state) {
  return !state.jj_3d_mode && !state.replay_mode && !state.jj_plus_mode && !state.daily_mode;
}

bool DotGameManager::Share_Board_Ladder() {
  return qvP && !intro_welcome_mode && !outMode && !ppMode && Plays_Own_Flat_Level(*qvP);
}
bool DotGameManager::Share_Board_PP() { return qvP && !intro_welcome_mode && ppMode && Plays_Own_Flat_Level(*qvP); }
bool DotGameManager::Share_Pass_Pose() { return qvP && !ppMode && Plays_Own_Flat_Level(*qvP); }

// Not in the game yet: the grade, the install day's sum, and the offer to share a hard pass.
void PassRewards::Set_Level_Grade() {}
void PassRewards::Show_D0_Recap_Pass() {}
void PassRewards::Decide_Pass_Share() { pass_share_offered = false; }
void PassRewards::Show_Pass_Share_View() {}

}  // namespace QV
