/*
 * Decides whether an ad may load or come up, and hands the request to qv_google_ads_manager.
 * OnEnable starts a routine that polls until the service is ready and then loads the formats;
 * later calls to Load_Banners and Refresh_Rewarded_State can fill what was left out. A full-screen
 * request passes the Midnight, Covered and readiness checks; success raises full_screen_up, and
 * the wrapper from Answering lowers it before the caller hears the answer. A refusal is answered
 * with Not_Shown within the call. The limit between interstitials is worked out from the player's
 * progress and kept here for the next calculation.
 */
#include "ads/advertising_manager.h"

#include "ads/google_ads_manager.h"
#include "ads/house_ads.h"
#include "ads/rules/ad_rates.h"
#include "ads/rules/interruption_spacing.h"
#include "base/numbers.h"
#include "core/alert_view_manager.h"
#include "core/ddol.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/secure_prefs.h"
#include "core/testers.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "policy/rules/ad_policies.h"
#include "policy/rules/core/launch.h"
#include "progress/days.h"
#include "progress/interruptions.h"
#include "progress/midnight.h"
#include "progress/play_time_manager.h"
#include "progress/skips.h"
#include "remote/experiment_arms.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"

namespace QV {

using Policy::AdGatePeak, Policy::Text;

// Silent for an ad in passing, where no reward was promised, and after a reward. Otherwise Closed
// tells the player that leaving early cost the reward, while Not_Shown gets a text of its own for
// Skip_Level.
static void Tell_Why_Nothing_Came(const Ref<QVPreferences>& state, AdPurpose purpose, AdAnswer answer) {
  if (purpose == AdPurpose::In_Passing || answer == AdAnswer::Rewarded || !state->qv_alert_view_manager) return;
  state->qv_alert_view_manager->Show_Toast(answer == AdAnswer::Closed         ? "Ad left early:\nno reward this time."
                                           : purpose == AdPurpose::Skip_Level ? "NOT READY YET,\nTRY AGAIN SOON!"
                                                                              : "No ad available right now.");
}

// --- start-up

void QVAdvertisingManager::OnEnable() {
  Check_QVP();
  qvP->Debug("QVAdvertisingManager - OnEnable");
  Init_Setup();
}

// The shipped level is both the guard's fallback and the default handed to the policy, so a
// failure in the policy lookup still yields a usable level.
int QVAdvertisingManager::Att_Trigger_Level() {
  return engine::Guard("QVAdvertisingManager.Att_Trigger_Level", qvP->ios_tracking_trigger_level, [&] {
    return Policy::AttAtLaunch::TriggerLevel(
        Policy::OrShipped(QVPolicyBridge::CoreFor<Policy::LaunchCore>(qvP)).att_at_launch,
        qvP->ios_tracking_trigger_level);
  });
}

// The client's Setup goes first because the routine started after it does nothing but wait for the
// ready flag. A client that is missing here gets its Setup from the routine's later retries.
void QVAdvertisingManager::Init_Setup() {
  qvP->Debug("QVAdvertisingManager - Init_Setup");
  init_setup_called = true;
  if (qvP->qv_google_ads_manager) qvP->qv_google_ads_manager->Setup();
  Run(Start_Loading_Ads(*this));
}

// Start-up defaults, used until Follow_Config brings the remote choice. Rewarded ads stay off
// while their policy is unresolved (null); Refresh_Rewarded_State can turn them on later.
void QVAdvertisingManager::Choose_Networks() {
  google_banner = google_interstitial = true;
  alt_banner = alt_interstitial = false;
  const Policy::RewardedPolicy* rewarded = QVPolicyBridge::RewardedFor(qvP);
  google_rewarded = rewarded && rewarded->enabled;
}

// The second network's flag counts only when it alone serves banners; with both or neither chosen,
// Google's flag decides.
bool QVAdvertisingManager::Check_Ads_Ready_State() const {
  return alt_banner && !google_banner ? alt_ads_ready : google_ads_ready;
}

// Static, with the manager passed by reference: the routine uses self after every wait, so the
// manager has to outlive it.
engine::Routine QVAdvertisingManager::Start_Loading_Ads(QVAdvertisingManager& self) {
  constexpr float kPollSeconds = 0.2f;
  constexpr int kPollsBeforeAnotherSetup = 150;

  self.qvP->Debug("QVAdvertisingManager - Setup_Ads");
  // Midnight loads nothing, yet the flag is set so that code waiting for the start of loading is
  // not held up.
  if (QVMidnight::On(self.qvP)) {
    self.started_loading_ads = true;
    co_return;
  }
  co_await engine::Seconds{0.4f};
  self.Choose_Networks();
  self.qvP->Debug(self.google_ads_ready ? "QVAdvertisingManager - Ads ready to load"
                                        : "QVAdvertisingManager - Ads not ready");
  // No upper bound: the wait lasts until the service is ready. 150 polls of 0.2 seconds make one
  // new Setup about every 30 seconds, at polls 150, 300 and so on.
  for (int polls = 1; !self.Check_Ads_Ready_State(); ++polls) {
    co_await engine::Seconds{kPollSeconds};
    if (polls % kPollsBeforeAnotherSetup != 0) continue;
    self.qvP->Debug("QVAdvertisingManager - Try setup ads again");
    self.Choose_Networks();
    if (self.qvP->qv_google_ads_manager) self.qvP->qv_google_ads_manager->Setup();
  }
  self.Load_Everything();
}

// Needs qv_firebase_manager to exist. A preference that is neither "google" nor "alt" switches
// both networks off for that format. The rewarded state is refreshed last, since its policy may
// have come with the same configuration.
void QVAdvertisingManager::Follow_Config() {
  const auto& remote = *qvP->qv_firebase_manager;
  google_banner = remote.ads_banners_network_pref == "google";
  alt_banner = remote.ads_banners_network_pref == "alt";
  google_interstitial = remote.ads_inters_network_pref == "google";
  alt_interstitial = remote.ads_inters_network_pref == "alt";
  Refresh_Rewarded_State();
}

// Expects the service to be ready, as after the polling in Start_Loading_Ads; Load_Banners and the
// rewarded refresh ask for nothing without google_ads_ready.
void QVAdvertisingManager::Load_Everything() {
  started_loading_ads = true;
  Load_Banners();
  Load_Interstitials();
  Refresh_Rewarded_State();
}

// Never two ads at once.
bool QVAdvertisingManager::Covered() const {
  return full_screen_up || showing_app_open_ad || QVHouseAds::full_screen_up;
}

// The callback is taken out before it runs, so a second call does nothing and the callback itself
// may store a new one.
void QVAdvertisingManager::App_Open_Over() {
  if (const auto then = std::exchange(on_app_open_over, {})) then();
}

// Leaving the game for an ad is no visit elsewhere, and the time free of ads begins anew.
void QVAdvertisingManager::Note_Ad_On_Screen() {
  // Called after the client has agreed to show. Answering lowers full_screen_up and ignoreFocus
  // again; the ad-free time stays at zero and counts on from there.
  full_screen_up = true;
  qvP->promo_break_up = 0;
  qvP->qv_ddol->ignoreFocus = true;
  qvP->qv_play_time_manager->ad_free_game_time = 0;
}

// --- banner

void QVAdvertisingManager::Load_Banners() {
  engine::Log("QVAdvertisingManager - Load_Banners CALLED (app-open load rides here)");
  qvP->Debug("QVAdvertisingManager - Load_Banners");
  // Marked as started although nothing was requested, so later calls see the banner as dealt with.
  if (QVMidnight::On(qvP)) {
    banner_ad_load_started = true;
    return;
  }

  if (!google_ads_ready) return;  // nothing is asked before the player has been asked; the start-up comes back here
  const auto* policy = Policy::IfEnabled(QVPolicyBridge::BannerFor(qvP));
  const bool install_day = qvP->first_session;
  // The level from which a banner may load. Without an enabled policy it is 15 on the install day
  // and 1 afterwards: a new player at level 14 gets no banner, a returning one at level 1 does.
  const int control_level = policy        ? (install_day ? policy->install_day_level : policy->returning_level)
                            : install_day ? 15
                                          : 1;
  const bool off = policy && !policy->show_banner;
  // False once the load has started, which is what makes repeated calls at level ends harmless.
  const bool due =
      !off && qvP->current_level >= control_level && !banner_ad_load_started && !qvP->qv_ddol->Capturing_Media();
  // The experiment is asked last, when the banner is otherwise due and the arm can change the
  // outcome. A held banner leaves banner_ad_load_started false, so a later level end tries again.
  const bool held = due && AdGatePeak::BannerArmMatters(install_day, qvP->current_level, control_level) &&
                    QVExperiments::Treatment_On(qvP, "adgate717");
  if (held)
    QVTestLog::Line("ADGATE", "peak held the install-day banner level=" + Text(qvP->current_level) + " (control from " +
                                  Text(control_level) + ", peak from " +
                                  Text(AdGatePeak::BannerLevel(true, true, control_level)) + ")");

  // With the second network chosen for banners no request goes out, but the load still counts as
  // started. On Google's path the app-open ad is loaded along with the banner.
  if (due && !held) {
    if (!alt_banner && qvP->qv_google_ads_manager) {
      qvP->qv_google_ads_manager->Request_Banner();
      Load_App_Open_Once();
    }
    banner_ad_load_started = true;
    return;
  }
  const Policy::AppOpenPolicy* app_open = QVPolicyBridge::AppOpenFor(qvP);
  // The app-open ad normally waits for the banner's level. It goes ahead alone when the policy
  // switches banners off, when the experiment holds the banner, or when its own policy separates
  // the two; otherwise a player below the level would get neither.
  const bool decoupled = off || held || (app_open && app_open->enabled && app_open->decoupled_from_banner_load);
  if (!decoupled || app_open_ad_load_started || qvP->qv_ddol->Capturing_Media()) return;
  qvP->Debug("QVAdvertisingManager - loading app open ad independently of banner gate");
  Load_App_Open_Once();
}

// The flag is set only once a client was there to ask, so a call without one leaves the next call
// free to try.
void QVAdvertisingManager::Load_App_Open_Once() {
  if (app_open_ad_load_started || !qvP->qv_google_ads_manager) return;
  qvP->qv_google_ads_manager->Load_App_Open_Ad();
  app_open_ad_load_started = true;
}

// A banner counts as an interruption: it must pass the spacing rule first, and is recorded after
// it was asked to show, so that the next interruption keeps its distance.
void QVAdvertisingManager::Show_Banners() {
  qvP->Debug("QVAdvertisingManager - Show_Banners");
  if (!Policy::InterruptionSpacing::BannerMayInterrupt() || !google_banner || !banner_ad_load_started ||
      !qvP->qv_google_ads_manager)
    return;
  qvP->qv_google_ads_manager->Show_GAD_Banner();
  QVInterruptions::Record_Interruption(qvP);
}

// The strip behind the banner is hidden by a separate call; without it, the empty room would stay.
void QVAdvertisingManager::Hide_Banners() {
  qvP->Debug("QVAdvertisingManager - Hide_Banners");
  if (!qvP->qv_google_ads_manager) return;
  qvP->qv_google_ads_manager->Hide_GAD_Banner();
  qvP->qv_google_ads_manager->Hide_GAD_Banner_Ad_View_Background();
}

// --- interstitial

void QVAdvertisingManager::Load_Interstitials() {
  qvP->Debug("QVAdvertisingManager - Load_Interstitials");
  if (!alt_interstitial && qvP->qv_google_ads_manager) qvP->qv_google_ads_manager->Load_GAD_Interstitials();
}

// The client's show call stands last in the chain, so it is not reached unless all other checks
// pass. It gets a wrapped copy of the callback, which leaves the original at hand to answer
// Not_Shown if the client declines.
void QVAdvertisingManager::Show_Intersitial(bool show_using_counter, AdDone then) {
  qvP->Debug("QVAdvertisingManager - Show_Intersitial");
  const bool shown = !QVMidnight::On(qvP) && !Covered() && google_interstitial && google_ads_ready &&
                     qvP->qv_google_ads_manager &&
                     qvP->qv_google_ads_manager->Show_GAD_Interstitial(show_using_counter, Answering(then));
  if (shown) return Note_Ad_On_Screen();
  if (then) then(AdAnswer::Not_Shown);
}

// The flags fall before the caller is told. A callback that asks for another ad at once would
// otherwise be refused by Covered. The wrapper uses this, so the manager must still exist when the
// answer comes.
AdDone QVAdvertisingManager::Answering(AdDone then) {
  return [this, then = std::move(then)](AdAnswer answer) {
    full_screen_up = qvP->qv_ddol->ignoreFocus = false;
    if (then) then(answer);
  };
}

// The scene is preloaded before the ad is requested, so the ad's time on screen also serves the
// loading. Whatever the answer, the player goes on to the game; without an ad or a manager that
// happens at once.
void QVAdvertisingManager::Enter_Game(const Ref<QVPreferences>& state, bool with_ad) {
  constexpr float kLoadTimeout = 5;
  state->Begin_Scene_Preload("Game");
  // The count of scene changes is taken at the request. If it differs when the answer comes, the
  // player has already moved on, and entering now would pull them out of the new scene.
  const auto enter = [state, asked_in = engine::Scenes::changes()](AdAnswer) {
    if (engine::Scenes::changes() != asked_in) return;  // an ad that never came up kept nobody from going on
    // When the preloaded scene cannot be activated, an ordinary load takes its place.
    if (!state->Activate_Preloaded_Scene("Game")) state->LoadNextSceneAsync("Game", kLoadTimeout);
  };
  if (!with_ad || !state->qv_advertising_manager) return enter(AdAnswer::Not_Shown);
  state->qv_advertising_manager->Show_Intersitial(true, enter);
}

bool QVAdvertisingManager::Return_Interstitial_Ready() const {
  return (alt_interstitial && alt_ads_ready) || (google_interstitial && google_ads_ready);
}

// --- rewarded

void QVAdvertisingManager::Load_Rewarded_Ads() {
  qvP->Debug("QVAdvertisingManager - Load_Rewarded_Ads");
  if (qvP->qv_google_ads_manager) qvP->qv_google_ads_manager->Load_GAD_Rewarded();
}

// The callback keeps qvP and the purpose instead of this, and shows the toast before the asker
// acts on the answer. Both the client's answer and an immediate refusal go through it, so either
// way the player learns why no reward came.
void QVAdvertisingManager::Show_Rewarded(AdPurpose purpose, AdDone asker, bool show_using_counter) {
  qvP->Debug("QVAdvertisingManager - Show_Rewarded");
  const AdDone then = [state = qvP, purpose, asker = std::move(asker)](AdAnswer answer) {
    Tell_Why_Nothing_Came(state, purpose, answer);
    if (asker) asker(answer);
  };
  const bool shown = !QVMidnight::On(qvP) && !Covered() && Return_Rewarded_Ready() && qvP->qv_google_ads_manager &&
                     qvP->qv_google_ads_manager->Show_GAD_Rewarded(purpose, Answering(then), show_using_counter);
  if (shown) return Note_Ad_On_Screen();
  then(AdAnswer::Not_Shown);
}

bool QVAdvertisingManager::Return_Rewarded_Ready() const { return google_rewarded && google_ads_ready; }

// Not a pure query: the refresh may request an ad. That ad usually arrives later, so this call can
// return false and a later one true.
bool QVAdvertisingManager::Return_Rewarded_Loaded() {
  if (QVMidnight::On(qvP) || !qvP->qv_google_ads_manager) return false;
  Refresh_Rewarded_State();
  return Return_Rewarded_Ready() && qvP->qv_google_ads_manager->Rewarded_Ad_In_Hand();
}

void QVAdvertisingManager::Refresh_Rewarded_State() {
  try {
    const Policy::RewardedPolicy* policy = QVPolicyBridge::RewardedFor(qvP);
    const bool forced = QVTesters::Forced("force_rewarded_ads");
    // Without a policy and without the tester override the earlier value stands. The policy is
    // read only when forced is false, and then the outer test has shown it is not null.
    if (policy || forced) google_rewarded = forced || policy->enabled;

    const Ref<QVGoogleAdsManager> client = qvP->qv_google_ads_manager;
    // An ad in hand needs no request, and leaving here also keeps the log to the cases where one
    // is lacking.
    if (client && client->Rewarded_Ad_In_Hand()) return;
    const bool may_load = Return_Rewarded_Ready() && client;
    const std::string enabled = policy ? Text(policy->enabled) : "";
    engine::Log("QVAdvertisingManager - rewarded state: policy=" + (policy ? enabled : "NULL(unresolved)") +
                " policy_id=" + (policy ? policy->policy_id : "-") + " raw_enabled=" + (policy ? enabled : "-") +
                " tester_override=" + Text(forced) + " google_rewarded=" + Text(google_rewarded) + " ads_ready=" +
                Text(google_ads_ready) + " in_hand=false -> " + (may_load ? "REQUESTING A FILL" : "CANNOT LOAD"));
    if (may_load) Load_Rewarded_Ads();
  } catch (const std::exception& e) {
    engine::Log(std::string("QVAdvertisingManager - Refresh_Rewarded_State failed: ") + e.what());
  }
}

// True when the next natural break would reach the limit: with a limit of 5, from a counter of 4
// on. The player must also have failed at least twice on an unpassed level, be at level 31 or
// higher, and be below the session's cap of 10 ads in the first session or 200 later.
bool QVAdvertisingManager::Check_Rewarded_Ready() {
  Calculate_Ad_Limit();
  const int most_ads = qvP->first_session ? 10 : 200;
  return qvP->qv_google_ads_manager &&
         qvP->qv_google_ads_manager->current_interstitial_ad_counter + 1 >= current_interstitial_ad_limit &&
         !qvP->level_passed && qvP->fail_count >= 2 && qvP->current_level >= 31 &&
         qvP->inter_ads_this_session < most_ads;
}

// With a limit of 5 and a counter of 3 the result is 3. A missing client counts as a counter of 0,
// giving 6.
int QVAdvertisingManager::Next_Rewarded_Ready() {
  Calculate_Ad_Limit();
  const int counter = qvP->qv_google_ads_manager ? qvP->qv_google_ads_manager->current_interstitial_ad_counter : 0;
  return current_interstitial_ad_limit - counter + 1;
}

// --- the limit between interstitials

void QVAdvertisingManager::Calculate_Ad_Limit() {
  // Gathers the player's state into a plain input, so the rule itself needs no access to the game.
  // An exception on the way sets the limit back to 5, the value it starts with.
  try {
    QVDays::Set_What_Day_Flag_User_Is(qvP);
    Policy::AdRates::Input in;
    in.TotalPlayDates = QVDays::Get_Total_Play_Dates(qvP);
    in.DayUser = qvP->day_user;
    in.AdPhasingStart = qvP->ad_phasing_start;
    in.CurrentLevel = qvP->current_level;
    in.FailCount = qvP->fail_count;
    in.RoundsPlayed = qvP->rounds_played_this_session;
    in.AdsThisSession = qvP->inter_ads_this_session;
    in.LevelsSkipped = QVSkips::Used();
    in.FirstSession = qvP->first_session;
    in.SecondDay = qvP->day_session[1];
    in.FirstAttemptToday = qvP->first_attempt_today;
    in.DotCompletionRatio = qvP->dot_completion_ratio;
    in.AdFreeSeconds = qvP->qv_play_time_manager->ad_free_game_time;
    in.SessionSeconds = qvP->qv_play_time_manager->sessionStartTime;
    // The limit from the last calculation goes in as well, so it must not be reset before this
    // point.
    in.LastLimit = current_interstitial_ad_limit;
    const std::string config = qvP->qv_firebase_manager ? qvP->qv_firebase_manager->ad_rates_config_2 : "";
    // The random source is passed in, which keeps the rule free of the engine.
    current_interstitial_ad_limit =
        Policy::AdRates::Limit(config, in, [](int low, int high) { return engine::Random::Range(low, high); });
  } catch (const std::exception& e) {
    qvP->Debug(std::string("QVAdvertisingManager - Calculate_Ad_Limit Exception: ") + e.what());
    current_interstitial_ad_limit = 5;
  }
}

std::optional<std::string> QVAdvertisingManager::GetFieldFromJson(std::string_view json, std::string_view node,
                                                                  std::string_view field) {
  return Policy::AdRates::Field(json, node, field);
}

}  // namespace QV
