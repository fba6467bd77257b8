// Scores, sharing and rating.
#include "base/numbers.h"
#include "core/preferences.h"
#include "menu/menu_manager.h"
#include "progress/play_time_manager.h"
#include "remote/firebase_manager.h"
#include "social/google_play_services.h"
#include "social/rate_manager.h"
#include "social/share_manager.h"
#include "telemetry/journey_funnel.h"

namespace QV {

// What all buttons of the menu share: only a tap of its own counts, it is answered, and the idle time begins anew.
bool MenuManager::Take_Tap() {
  Check_QVP();
  if (!Tap_Counts()) return false;
  qvP->Menu_Tap();
  Reset_Idle_Time();
  return true;
}

void MenuManager::Open_Leaders(std::string_view event, void (QVGooglePlayServices::*show)()) {
  if (!Take_Tap()) return;
  Set_Nav_Visible(leaders_notif, false);
  qvP->show_leaders_notif = false;
  if (const auto& services = qvP->qv_google_play_services) ((*services).*show)();
  Log_Event(event);
}

void MenuManager::Leaders_Pressed() { Open_Leaders("leaders_pressed", &QVGooglePlayServices::ShowLeaderboard); }
void MenuManager::Leaders_Pressed_2() { Open_Leaders("leaders_pressed_2", &QVGooglePlayServices::ShowLeaderboardXP); }

void MenuManager::Share_Pressed() {
  if (!Take_Tap()) return;
  Set_Nav_Visible(share_promo_notif, false);
  qvP->prompt_share_jj = true;
  const auto& share = qvP->qv_share_manager;
  if (!share || share->Share_Latest_Card("menu_share")) return;
  share->Share_App();
  Log_Event_Param("share_pressed", "path", "direct");
}

void MenuManager::Rate_Pressed() {
  if (!Take_Tap()) return;
  Set_Nav_Visible(rate_promo_notif, false);
  qvP->prompt_rate = true;
  QVJourneyFunnel::Rated(qvP);
  QVJourneyFunnel::Promo_Acted(qvP, "rate");
  if (qvP->qv_rate_manager) qvP->qv_rate_manager->Rate_App(true);
  Log_Event("rate_pressed");
}

void MenuManager::Set_Scores_Rank(bool new_rank) {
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
    if (!qvP->first_session) qvP->Calculate_XP(true);
  });
}

}  // namespace QV
