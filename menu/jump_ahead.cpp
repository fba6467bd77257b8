// The offer to jump ahead, the way into its challenge and the way back.
#include "progress/jump_ahead.h"

#include "base/numbers.h"
#include "core/alert_view_manager.h"
#include "core/preferences.h"
#include "engine/guard.h"
#include "menu/menu_manager.h"
#include "policy/rules/core_policy.h"
#include "progress/phoenix.h"
#include "progress/rules/jump_ahead.h"
#include "remote/policy_bridge.h"

namespace QV {

constexpr int kJumpCard = 8;

void MenuManager::Offer_Jump_Ahead_Timed() { Offer_Jump_Ahead_If_Due(); }

// Once an arrival: after a moment, or when the player is about to go on.
bool MenuManager::Offer_Jump_Ahead_If_Due() {
  CancelTimer("Offer_Jump_Ahead_Timed");
  if (!std::exchange(jump_offer_pending, false)) return false;
  return QVJumpAhead::Maybe_Offer(qvP, [this] { return Claim_Launch_Card(kJumpCard); });
}

void MenuManager::Start_Jump_Ahead() {
  engine::Guard("MenuManager.Start_Jump_Ahead", [this] {
    QVJumpAhead::Taken(qvP);
    Leave_Special_Modes();
    qvP->replay_mode = qvP->jump_mode = true;
    qvP->replaying_level = Policy::JumpAhead::ChallengeLevel(QVPolicyBridge::CoreFor(qvP));
    Fast_Close_Settings();
    Play_Pressed(false);
  });
}

void MenuManager::Exit_Jump_Ahead() {
  engine::Guard("MenuManager.Exit_Jump_Ahead", [this] {
    const std::string line = QVJumpAhead::Take_Hand_Back_Line(qvP);
    Exit_Daily_Mode();
    Print_On_Ball(*level_hero, Policy::Text(QVPhoenix::Shown_Level(qvP, qvP->current_level)));
    if (!line.empty() && qvP->qv_alert_view_manager) qvP->qv_alert_view_manager->Show_Toast(line);
    Award_Skipped_Medal(QVJumpAhead::Take_Medal_Skipped(), true);
  });
}

}  // namespace QV
