// At most one promotion of our own for each arrival, chosen among six.
#include <algorithm>

#include "ads/rules/offer_algorithms.h"
#include "ads/rules/promo_scheduler.h"
#include "base/numbers.h"
#include "core/alert_view_manager.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/secure_prefs.h"
#include "engine/guard.h"
#include "menu/menu_manager.h"
#include "platform/review.h"
#include "platform/services.h"
#include "platform/share_sheet.h"
#include "policy/rules/core_policy.h"
#include "policy/rules/kill_switch.h"
#include "policy/rules/policy_decisions.h"
#include "policy/rules/retention_policies.h"
#include "policy/rules/wall_policies.h"
#include "progress/midnight.h"
#include "progress/rules/launch_cards.h"
#include "remote/experiment_arms.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"
#include "social/notification_manager.h"
#include "telemetry/journey_funnel.h"

namespace QV {
namespace {

using engine::Guard;
using Policy::PromoCandidate, Policy::PromoScheduler, Policy::Text;

constexpr int kPromoCard = 9, kAfterLaunch = 4;  // as if so many arrivals had passed without one
constexpr int kReminderLevels[] = {12,  40,  86,  101, 114, 175, 225, 275, 330, 360, 390, 420,
                                   450, 480, 510, 540, 570, 600, 640, 710, 820, 930, 1043};
const std::string kAnyPromo = "promo_any";

bool Can_Rate() { return platform::Services::Get().review->Exists(); }
bool Can_Share() { return platform::Services::Get().share_sheet->Exists(); }

}  // namespace

void MenuManager::Return_Promo_View(bool streak_view_showing) {
  Logged("Return_Promo_View", [&] {
    for (int* counter : {&qvP->promo_share_counter, &qvP->promo_rate_counter, &qvP->promo_jj_plus_counter,
                         &qvP->promo_custom_colors_counter, &qvP->promo_custom_zoom_counter,
                         &qvP->promo_reminders_counter, &qvP->promo_break_up})
      *counter += 1;
    if (qvP->last_scene == 0) qvP->promo_break_up = kAfterLaunch;
    if (streak_view_showing || QVMidnight::On(qvP) || auto_starting || Promo_Yields()) return;
    if (qvP->level_passed && qvP->played_today) {
      if (Maybe_Ask_For_Rating_Or_Share()) return;
      if (!first_try_beat_this_arrival && Maybe_Ask_Tenure_Share()) return;
    }
    Show_Best_Promo();
  });
}

bool MenuManager::Promo_Yields() {
  const bool jump = jump_offer_pending || qvP->jump_mode;
  if (!jump && !pass_share_opening && Arrival_Free_For(kPromoCard)) return false;
  QVTestLog::Line("PROMO",
                  "promo pass yielded: holder=" + std::string(Policy::LaunchCards::NameFor(launch_card_holder)) +
                      " card_up=" + Text(Modal_Card_Showing()) + " jump=" + Text(jump) +
                      " pass_share=" + Text(pass_share_opening));
  return true;
}

bool MenuManager::Is_Reminders_Card_Level() const {
  const int level = qvP->current_level;
  if (QVExperiments::Simple_Mode(qvP)) {
    const auto& levels = Policy::CoreOrDefault(QVPolicyBridge::CoreFor(qvP)).reminders_card_levels;
    if (!levels.empty()) return std::ranges::count(levels, level) > 0;
  }
  return std::ranges::count(kReminderLevels, level) > 0;
}

void MenuManager::Show_Best_Promo() {
  const auto* policy = QVPolicyBridge::PromoFor(qvP);
  if (!policy || !policy->enabled) return;
  const bool reminders_off = !qvP->device_push_state || !qvP->daily_reminders_state;
  const bool reminders_card = reminders_off && QVNotificationManager::Reminders_Card_Allowed(qvP);
  if (reminders_off && qvP->level_passed && qvP->played_today && Is_Reminders_Card_Level()) {
    if (reminders_card && PromoScheduler::BypassAllows(QVJourneyFunnel::Promo_Dismissals("reminders")))
      Show_Selected_Promo("reminders");
    return;
  }
  const Policy::PromoBudgetState budget{.attempts_since_last_promo = qvP->promo_break_up,
                                        .shown_this_session = QVJourneyFunnel::Promos_This_Session,
                                        .shown_today = qvP->Daily_Offer_Count(kAnyPromo)};
  if (!PromoScheduler::BudgetAllows(policy, &budget)) return;
  const Policy::PlayerContext context = QVPolicyBridge::ContextFor(qvP);
  const std::string name = PromoScheduler::SelectPromo(
      policy, &budget, qvP->level_passed, qvP->level_failed, Promo_Candidates(reminders_card), qvP->current_level,
      qvP->Get_Total_Play_Dates(), QVPolicyBridge::KillSwitchFor(qvP), &context);
  if (!name.empty() && Show_Selected_Promo(name) && name == "share") QVJourneyFunnel::Offer_Shown(qvP, "share", 4);
}

std::vector<PromoCandidate> MenuManager::Promo_Candidates(bool reminders_card) {
  const auto& share = Policy::OrShipped(QVPolicyBridge::ShareFor(qvP));
  const int level = qvP->current_level, since_ask = qvP->Days_Since_Last_Rate_Ask();
  const bool played = qvP->played_today;
  const auto fresh = [](const char* shown) { return !ZSecurePrefs::HasKey(shown); };
  const auto candidate = [](std::string_view name, int counter, bool eligible) {
    return PromoCandidate{.name = std::string(name),
                          .counter = counter,
                          .eligible = eligible,
                          .dismissals = QVJourneyFunnel::Promo_Dismissals(name),
                          .shows_lifetime = QVJourneyFunnel::Promo_Shows(name)};
  };
  std::vector<PromoCandidate> all{
      candidate("rate", qvP->promo_rate_counter,
                Can_Rate() && !qvP->user_rated && !qvP->prompt_rate && played && qvP->last_rate_level != level &&
                    (since_ask < 0 || since_ask >= share.rate_min_days_between_asks)),
      candidate("share", qvP->promo_share_counter,
                Can_Share() && played && qvP->share_prompt_counter < share.share_max_asks &&
                    qvP->last_share_level != level && !Simple_Suppresses("auto_share_prompt")),
      candidate("reminders", qvP->promo_reminders_counter, played && reminders_card),
      candidate("colors", qvP->promo_custom_colors_counter,
                fresh("promo_custom_color_shown") && !qvP->prompt_colors_view && qvP->custom_dot_color.empty() &&
                    qvP->custom_background_color.empty()),
      candidate("zoom", qvP->promo_custom_zoom_counter,
                fresh("promo_custom_zoom_shown") && !qvP->prompt_zoom && !qvP->first_session && played),
      candidate("plus", qvP->promo_jj_plus_counter, !qvP->prompt_jj_plus && played && qvP->plus_top_score == 0)};
  all.front().shows_lifetime = qvP->Rate_Asks_Made(share.rate_ask_window_days);
  return all;
}

// True when the card was taken, also for a name that no card has.
bool MenuManager::Show_Selected_Promo(std::string_view name, int share_surface,
                                      std::optional<Policy::ShareCards::Moment> share_moment,
                                      std::optional<std::string> share_opener) {
  return Guard("MenuManager.Show_Selected_Promo", false, [&] {
    if (name.empty() || (name == "share" && Simple_Suppresses("auto_share_prompt")) || !Claim_Launch_Card(kPromoCard))
      return false;
    qvP->promo_break_up = 0;
    qvP->Record_Daily_Offer(kAnyPromo);
    QVJourneyFunnel::Promo_Shown(qvP, name);
    auto& cards = *qvP->qv_alert_view_manager;
    const auto begin_anew = [&](int QVPreferences::*counter) { qvP->Keep(counter, 0); };
    if (name == "reminders") {
      begin_anew(&QVPreferences::promo_reminders_counter);
      qvP->promo_reminders = true;
      cards.Show_Reminders_View();
    } else if (name == "share") {
      begin_anew(&QVPreferences::promo_share_counter);
      qvP->last_share_level = qvP->current_level;
      qvP->share_prompt_counter += 1;
      qvP->prompt_share_jj = true;
      cards.Show_Share_View(share_surface, std::move(share_moment), std::move(share_opener));
    } else if (name == "rate") {
      begin_anew(&QVPreferences::promo_rate_counter);
      qvP->Note_Rate_Ask_Level(qvP->current_level);
      qvP->Note_Rate_Ask();
      qvP->prompt_rate = true;
      cards.Show_Rate_View();
    } else if (name == "plus") {
      begin_anew(&QVPreferences::promo_jj_plus_counter);
      ZSecurePrefs::SetString("promo_jj_plus_shown", "true");
      qvP->prompt_jj_plus = true;
      cards.Show_Jj_Plus_View();
    } else if (name == "zoom") {
      begin_anew(&QVPreferences::promo_custom_zoom_counter);
      ZSecurePrefs::SetString("promo_custom_zoom_shown", "true");
      qvP->prompt_zoom = true;
      cards.Show_Custom_Zoom_View("Zoom Unlocked!", "Keep Zoom");
      Show_Menu_Badge();
    } else if (name == "colors") {
      begin_anew(&QVPreferences::promo_custom_colors_counter);
      ZSecurePrefs::SetString("promo_custom_color_shown", "true");
      qvP->prompt_colors_view = true;
      cards.Show_Custom_Color_View("Colors Unlocked!", "Continue", true);
      Show_Menu_Badge();
    } else {
      qvP->Debug("MenuManager - Show_Selected_Promo unknown: " + std::string(name));
    }
    ZSecurePrefs::Save();
    qvP->Debug("MenuManager - promo shown: " + std::string(name));
    return true;
  });
}

// What was unlocked is found behind the settings button.
void MenuManager::Show_Menu_Badge() {
  qvP->prompt_menu = false;
  showing_menu_prompt = true;
  Set_Nav_Visible(menu_notif_badge, true);
}

bool MenuManager::Offers_Allowed_Now() {
  if (QVMidnight::On(qvP)) return false;
  return !qvP->first_session ||
         Policy::PolicyDecisions::AllowsOfferOnInstallDay(QVPolicyBridge::SkipFor(qvP), qvP->current_level);
}

void MenuManager::Log_Offer_Decision(std::string_view offer, const Policy::OfferAlgorithms::Verdict& verdict) {
  Guard("MenuManager.Log_Offer_Decision", [&] {
    if (!qvP->qv_firebase_manager) return;
    constexpr std::string_view kBands[] = {"Unknown", "Typical", "Elevated", "High", "Extreme"};
    qvP->qv_firebase_manager->LogFirebaseAnalyticsEventQuad(
        "offer_decision", "offer", offer, "basis", verdict.Basis.empty() ? "cold_start" : verdict.Basis, "band",
        kBands[static_cast<int>(verdict.Band)], "trigger", verdict.TriggerFails);
  });
}

}  // namespace QV
