#include "menu/social_buttons.h"

#include "base/numbers.h"
#include "core/preferences.h"
#include "journal/journey_funnel.h"
#include "menu/menu_manager.h"
#include "progress/xp.h"
#include "remote/firebase_manager.h"
#include "social/google_play_services.h"
#include "social/rate_manager.h"
#include "social/share_manager.h"

namespace QV {

void SocialButtons::Open_Leaders(std::string_view event, void (QVGooglePlayServices::*show)()) {
  if (!Take_Tap()) return;
  Set_Nav_Visible(leaders_notif, false);
  qvP->show_leaders_notif = false;
  if (const auto& services = qvP->qv_google_play_services) ((*services).*show)();
  Log_Event(event);
}

void SocialButtons::Leaders_Pressed() { Open_Leaders("leaders_pressed", &QVGooglePlayServices::ShowLeaderboard); }
void SocialButtons::Leaders_Pressed_2() { Open_Leaders("leaders_pressed_2", &QVGooglePlayServices::ShowLeaderboardXP); }

void SocialButtons::Share_Pressed() {
  if (!Take_Tap()) return;
  Set_Nav_Visible(share_promo_notif, false);
  qvP->prompt_share_jj = true;
  const auto& share = qvP->qv_share_manager;
  if (!share || share->Share_Latest_Card("menu_share")) return;
  share->Share_App();
  Log_Event_Param("share_pressed", "path", "direct");
}

void SocialButtons::Rate_Pressed() {
  if (!Take_Tap()) return;
  Set_Nav_Visible(rate_promo_notif, false);
  qvP->prompt_rate = true;
  QVJourneyFunnel::Rated(qvP);
  QVJourneyFunnel::Promo_Acted(qvP, "rate");
  if (qvP->qv_rate_manager) qvP->qv_rate_manager->Rate_App(true);
  Log_Event("rate_pressed");
}

void SocialButtons::Set_Scores_Rank(bool new_rank) {
  Logged("Set_Scores_Rank", [&] {
    const auto& services = qvP->qv_google_play_services;
    if (qvP->current_level > 0) {
      if (services) qvP->user_current_rank = services->user_score_rank;
      const int known = qvP->user_current_rank_menu;
      if (new_rank || (known != 0 && known != qvP->user_current_rank)) {
        qvP->show_leaders_notif = true;
        Set_Nav_Visible(leaders_notif, true);
        qvP->waiting_for_new_rank = false;
        qvP->user_current_rank_menu = qvP->user_current_rank;
      }
    }
    const int rank = qvP->user_current_rank;
    scores_label->set_text(rank < 1 ? "" : "#" + Policy::Grouped(rank));
    if (!qvP->first_session) QVXp::Tell_Risen(qvP);
  });
}

}  // namespace QV
