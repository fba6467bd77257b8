/*
 * Keeps a rewarded ad in hand, shows it behind a short notice and works out what the player gets
 * for it. Show_GAD_Rewarded starts a routine that puts the ad on screen and then watches the flags
 * in watched, which the ad's callbacks set. The reward and the close can come in either order, so
 * the routine waits a while for a late reward before it answers. Pay stores what was earned as
 * soon as the reward comes, apart from that answer. The showing flag spans the whole routine; it
 * blocks a second ad and tells Pay whether the routine will still announce the reward.
 */
#include "ads/rewarded_ads.h"

#include <algorithm>

#include "ads/advertising_manager.h"
#include "ads/google_ads_manager.h"
#include "ads/rules/ad_rates.h"
#include "base/numbers.h"
#include "core/alert_view_manager.h"
#include "core/ddol.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/secure_prefs.h"
#include "engine/engine.h"
#include "journal/journey_funnel.h"
#include "platform/services.h"
#include "policy/rules/wall_policies.h"
#include "progress/play_time_manager.h"
#include "progress/skips.h"
#include "progress/streak.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

using Policy::Text;

// Together 1.5 seconds pass between the request and the ad.
constexpr float kNotice = 1.45f, kBeforeTheAd = 0.05f;
constexpr double kRewardGrace = 4;    // after the close
constexpr double kWaitNotice = 0.45;  // from when the player sees the game and no answer

}  // namespace

// --- the ad in hand

void RewardedAds::Load_GAD_Rewarded() {
  // No load starts during a showing; the routine asks for the next ad itself once showing is
  // false.
  if (showing) return;
  const bool asked = Request([this](const platform::AdError* error) {
    if (error) {
      engine::Log("QVGoogleAdsManager - rewarded load FAILED: " + error->message);
      return Load_Failed();
    }
    engine::Log("QVGoogleAdsManager - rewarded ad LOADED and ready.");
    retryAttemptRewarded = 0;
    if (const auto& loaded = qvP->qv_advertising_manager->on_rewarded_loaded) loaded();
  });
  if (!asked) return;
  CancelTimer("Load_GAD_Rewarded");
  engine::Log("QVGoogleAdsManager - rewarded load REQUESTED, unit " + Unit());
}

void RewardedAds::Load_Failed() {
  // Uses the limits of the interstitial's cooldown, but counts its own failures.
  const int delay = Policy::AdRates::RetrySeconds(QVFirebaseManager::Kept_Ad_Rates(), "inter", ++retryAttemptRewarded);
  CancelTimer("Load_GAD_Rewarded");
  Once("Load_GAD_Rewarded", static_cast<float>(delay), [this] { Load_GAD_Rewarded(); });
}

// --- watching it

bool RewardedAds::Stands_In_For_An_Interstitial() const {
  // The break is counted even when the answer is no, and the limit is recalculated before it is
  // compared. An ad then needs a third fail at level 31 or higher, more than 45 seconds of session
  // and more than 20 without ads. In a first session the fifth interstitial is the last; later it
  // is the twentieth.
  auto& client = *qvP->qv_google_ads_manager;
  client.Count_Break();
  qvP->qv_advertising_manager->Calculate_Ad_Limit();
  const auto& time = *qvP->qv_play_time_manager;
  return client.current_interstitial_ad_counter >= qvP->qv_advertising_manager->current_interstitial_ad_limit &&
         !qvP->level_passed && qvP->fail_count >= 3 && qvP->current_level >= 31 && time.sessionStartTime > 45 &&
         time.ad_free_game_time > 20 && qvP->inter_ads_this_session < (qvP->first_session ? 5 : 20);
}

bool RewardedAds::Show_GAD_Rewarded(AdPurpose purpose, AdDone then, bool show_using_counter) {
  qvP->Debug("QVGoogleAdsManager - Show_GAD_Rewarded");
  if (show_using_counter && !Stands_In_For_An_Interstitial()) return false;
  if (showing || !In_Hand()) return false;
  // Set before the routine runs, so a second tap during the notice is refused.
  showing = true;
  Run(Show_GAD_Rewarded_Action(*this, purpose, std::move(then)));
  return true;
}

// The game stands still while the ad covers it, so that these steps go on when it is gone.
engine::Routine RewardedAds::Show_GAD_Rewarded_Action(RewardedAds& self, AdPurpose purpose, AdDone then) {
  // The routine holds self by reference across its waits, so the RewardedAds must outlive it;
  // purpose and then are its own copies.
  const auto state = self.qvP;
  Create_Ad_Progress_View(state, "Ad in 2...");
  co_await engine::RealSeconds{kNotice};
  Hide_Ad_Progress_View(state);
  co_await engine::RealSeconds{kBeforeTheAd};

  self.Put_On_Screen(purpose);
  // Either flag ends the wait. The notice appears once, when the game has been in view for 0.45
  // seconds without an answer.
  for (bool told = false; !self.watched.over && !self.watched.rewarded;) {
    if (self.Uncovered_Seconds() >= kWaitNotice && !std::exchange(told, true))
      Create_Ad_Progress_View(state, "One sec...");
    co_await engine::NextFrame{};
  }

  const double grace_from = engine::Time::real_now();
  const bool earns = purpose != AdPurpose::In_Passing;
  // Measured in real time from the end of the first loop: the notice comes at 0.45 seconds, and
  // the wait ends at 4 or as soon as the reward arrives. An ad that failed, or one shown in
  // passing, has nothing to wait for.
  for (bool told = false; earns && !self.watched.rewarded && !self.watched.failed;) {
    const double waited = engine::Time::real_now() - grace_from;
    if (waited >= kRewardGrace) break;
    if (waited >= kWaitNotice && !std::exchange(told, true)) Create_Ad_Progress_View(state, "One sec...");
    co_await engine::NextFrame{};
  }
  Hide_Ad_Progress_View(state);
  const AdAnswer answer = self.Answer(purpose);
  // No wait lies between the answer and this line, so a reward is either part of the answer or
  // handled by Pay as late. It must also come before the load below, which does nothing while
  // showing is true.
  self.showing = false;
  self.Tell_What_Was_Earned();
  if (!self.In_Hand()) self.Load_GAD_Rewarded();
  then(answer);
}

void RewardedAds::Put_On_Screen(AdPurpose purpose) {
  watched = {};
  // The ad was in hand 1.5 seconds ago but may be gone by now. Both flags end the routine's loops
  // at once, and the answer becomes Not_Shown.
  if (!In_Hand()) {
    watched.over = watched.failed = true;
    return;
  }
  Log("show_rewarded_ad");
  Present({.ended =
               [this](End end) {
                 watched.over = true;
                 watched.failed = end != End::Closed;
                 Log(watched.failed ? "ad_fail_show_rewarded_ad" : "ad_closed_rewarded_ad");
               },
           .rewarded =
               [this, purpose](int amount) {
                 engine::Log("QVGoogleAdsManager - REWARD CALLBACK FIRED, amount " + Text(amount));
                 // A repeated callback pays nothing more.
                 if (!std::exchange(watched.rewarded, true)) Pay(purpose);
               }});
}

// Leaving an ad early can lose its reward although it has been watched and paid for.
bool RewardedAds::Watched_Long_Enough() const {
  const auto* wall = QVPolicyBridge::WallFor(qvP);
  // A minimum of 0 turns this off. With 20, exactly 20 seconds seen are enough.
  return wall && wall->continue_fallback_min_seconds > 0 && Seen_Seconds() >= wall->continue_fallback_min_seconds;
}

AdAnswer RewardedAds::Answer(AdPurpose purpose) const {
  const bool continues = purpose == AdPurpose::Continue;
  // A reward counts even if the ad also reported a failure. Viewing time is only asked for a
  // continue without a reward, and never after a failure.
  if (watched.rewarded) {
    if (continues) Log("rewarded_continue_earned");
    return AdAnswer::Rewarded;
  }
  if (watched.failed) return AdAnswer::Not_Shown;
  if (!continues || !Watched_Long_Enough()) return AdAnswer::Closed;
  engine::Log("QVGoogleAdsManager - continue GRANTED on view duration: no reward callback came.");
  Log("rewarded_continue_fallback");
  return AdAnswer::Rewarded;
}

// At once and onto the disk: the ad still covers the game, and the system may end it there.
void RewardedAds::Pay(AdPurpose purpose) {
  // Only streak repairs and skips are credited here; for other purposes the answer tells the one
  // who asked. Saving happens for each of them.
  engine::Guard("QVGoogleAdsManager.Grant_Rewarded_Skip_Credit", [&] {
    if (purpose == AdPurpose::Streak_Repair) {
      Log("rewarded_streak_repair_earned");
      QVStreak::Grant_Streak_Repair(qvP);
    } else if (purpose == AdPurpose::Skip_Level) {
      earned_words = QVSkips::Grant_Rewarded_Skip_Credit(qvP);
    }
    ZSecurePrefs::Save_Now();
  });
  // While the routine runs, it shows the words itself after the ad. A reward that comes after it
  // has ended, say 5 seconds after the close, is announced here.
  if (showing) return;
  Tell_What_Was_Earned();
  QVAdvertisingManager::Paid_Late(*qvP);
}

void RewardedAds::Tell_What_Was_Earned() {
  // Emptied as it is read, so the same words can't appear twice.
  const std::string words = std::exchange(earned_words, {});
  if (!words.empty() && qvP->qv_alert_view_manager) qvP->qv_alert_view_manager->Show_Toast(words);
}

}  // namespace QV
