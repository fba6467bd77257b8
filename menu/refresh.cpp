// Brings every word, badge and button of the menu in line with the player's state.
#include <algorithm>

#include "ads/advertising_manager.h"
#include "base/numbers.h"
#include "core/preferences.h"
#include "core/theming.h"
#include "engine/guard.h"
#include "menu/menu_manager.h"
#include "policy/rules/kill_switch.h"
#include "policy/rules/player_context.h"
#include "policy/rules/retention_policies.h"
#include "progress/daily_challenge_state.h"
#include "progress/jump_ahead.h"
#include "progress/phoenix.h"
#include "progress/rules/share_texts.h"
#include "progress/rules/streak_rewards.h"
#include "remote/policy_bridge.h"
#include "social/notification_manager.h"
#include "social/share_cards.h"
#include "telemetry/journey_funnel.h"

namespace QV {

using engine::Guard, Policy::Text;

constexpr float kNumberAbove = 44;  // its word, on the ball

// As on the board's hub. Letters stand closer than their width, so the last one would sit off the middle.
void MenuManager::Print_On_Ball(engine::Text& print, std::string_view words) {
  constexpr float kSizes[] = {380, 380, 380, 298, 225}, kLongest = 163;
  print.set_text(words);
  print.style.size = words.size() < std::size(kSizes) ? kSizes[words.size()] : kLongest;
  print.object().set_x(-print.style.spacing / 200 * print.style.size);
}

void MenuManager::Initial_States() {
  Logged("Initial_States", [this] {
    Check_QVP();
    if (qvP->qv_advertising_manager) qvP->qv_advertising_manager->Check_Rewarded_Ready();
    Set_Level_Lines();
    if (!qvP->level_passed) Set_Next_Medal_Label();  // else Check_Medals has named what was won
    qv_light_dark_mode_controller->Set_Mode();
    Guard("MenuManager.Initial_States/share_badge", [this] {
      const auto& share = Policy::OrShipped(QVPolicyBridge::ShareFor(qvP));
      Set_Nav_Visible(share_promo_notif,
                      Policy::ShareBadge::Lit(share.share_badge_levels, share.share_badge_pass_only, qvP->current_level,
                                              qvP->played_today, qvP->level_passed) ||
                          QVShareCards::Fresh(qvP));
    });
  });
}

void MenuManager::Check_Activated_States() {
  Check_QVP();
  if (qvP->daily_mode && QVDailyChallengeState::PassedToday()) Exit_Daily_Mode();
  if (qvP->jump_mode && QVJumpAhead::Finished()) Exit_Jump_Ahead();
  Set_Scores_Rank(false);
  Offer_Skips();
  Set_Toggles();
  Set_Level_Lines();
  Set_Replay_Strip();
  if (qvP->qv_notification_manager) qvP->qv_notification_manager->Check_Push_State(false);
  Set_Reminders_Button_State();
  Set_Daily_Button();
  Set_Face_Button();
  Set_Promo_Button();
  Spread_Small_Buttons();
  Set_Week_Goal_Label();
}

void MenuManager::Set_Level_Lines() {
  const bool replay = qvP->replay_mode, daily = replay && qvP->daily_mode;
  const int level = QVPhoenix::Shown_Level(qvP, replay ? qvP->replaying_level : qvP->current_level);
  Print_On_Ball(*level_label_text, daily ? "DAILY" : Text(level));
  level_label_text->object().set_y(daily ? 0 : kNumberAbove);
  level_label_word->set_text(daily ? "" : "LEVEL");
  level_text->set_text(replay && !daily ? "REPLAY" : "PLAY");
}

void MenuManager::Set_Streak_Label() {
  const bool set = Guard("MenuManager.Set_Streak_Label", [this] {
    QVPolicyBridge::Set_Medal_Label(streak_label.ref(),
                                    Policy::StreakTarget::NavLabelFor(QVPolicyBridge::StreakFor(qvP), qvP->play_streak,
                                                                      QVPolicyBridge::Zoom_Already_Held(qvP)),
                                    "Your Stats");
  });
  if (!set && streak_label) streak_label->set_text("Your Stats");
}

void MenuManager::Set_Next_Medal_Label() { QVPolicyBridge::Show_Next_Medal(qvP, medal_level.ref()); }

}  // namespace QV
