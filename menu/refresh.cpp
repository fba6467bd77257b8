// Brings every word, badge and button of the menu in line with the player's state.

#include "ads/advertising_manager.h"
#include "core/preferences.h"
#include "core/theming.h"
#include "engine/guard.h"
#include "menu/announcements.h"
#include "menu/ball.h"
#include "menu/buttons.h"
#include "menu/daily_entry.h"
#include "menu/fail_screen.h"
#include "menu/jump_ahead.h"
#include "menu/medals.h"
#include "menu/menu_manager.h"
#include "menu/pass_screen.h"
#include "menu/settings.h"
#include "menu/social_buttons.h"
#include "menu/stage.h"
#include "menu/streak.h"
#include "policy/rules/retention_policies.h"
#include "progress/daily_challenge_state.h"
#include "progress/jump_ahead.h"
#include "progress/rules/share_texts.h"
#include "remote/policy_bridge.h"
#include "social/notification_manager.h"
#include "social/share_cards.h"

namespace QV {

using engine::Guard;

void MenuManager::Initial_States() {
  Logged("Initial_States", [this] {
    Check_QVP();
    if (qvP->qv_advertising_manager) qvP->qv_advertising_manager->Check_Rewarded_Ready();
    ball->Set_Level_Lines();
    medals->Set_Medal();
    qv_light_dark_mode_controller->Set_Mode();
    Guard("MenuManager.Initial_States/share_badge", [this] {
      const auto& share = Policy::OrShipped(QVPolicyBridge::ShareFor(qvP));
      Set_Nav_Visible(social->share_promo_notif,
                      Policy::ShareBadge::Lit(share.share_badge_levels, share.share_badge_pass_only, qvP->current_level,
                                              qvP->played_today, qvP->level_passed) ||
                          QVShareCards::Fresh(qvP));
    });
  });
}

void MenuManager::Follow_Config() {
  if (!load_once) return;  // the arrival is still to come
  streak->Follow_Days();
  Initial_States();
  Check_Activated_States();
  if (qvP->level_failed) fail_screen->Set_Words();
  if (qvP->level_passed) pass_screen->Set_Passed_Timestamp_Str();
}

void MenuManager::Check_Activated_States() {
  Check_QVP();
  if (qvP->Whose_Attempt() == Whose::Daily && QVDailyChallengeState::PassedToday()) daily->Exit_Daily_Mode();
  if (qvP->Whose_Attempt() == Whose::JumpAhead && QVJumpAhead::Finished()) jump_ahead->Exit_Jump_Ahead();
  social->Set_Scores_Rank(false);
  settings->Set_Toggles();
  ball->Set_Level_Lines();
  medals->Set_Medal();
  stage->Show();
  if (qvP->qv_notification_manager) qvP->qv_notification_manager->Check_Push_State(false);
  settings->Set_Reminders_Button_State();
  daily->Set_Daily_Button();
  buttons->Set_Face_Button();
  buttons->Set_Promo_Button();
  buttons->Spread_Small_Buttons();
  announcements->Set_Week_Goal_Label();
}

}  // namespace QV
