/*
 * Loads interstitials, tries again after failures, and at a break of the game brings up a card of
 * ours, the paid ad or nothing. Show_GAD_Interstitial first lets Why_None drop an ad that is too
 * old, then asks Due for counted breaks, and only then chooses what to show. Without an ad it
 * plans a new load and may still fall back on our own card. Every planned load uses one named
 * timer, so a new plan replaces the old one. Paid and own cards both end up in Note_Shown, which
 * raises the totals and starts the count of breaks again.
 */
#include "ads/interstitial_ads.h"

#include "ads/google_ads_manager.h"
#include "ads/house_ads.h"
#include "ads/rules/ad_rates.h"
#include "base/numbers.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/stored.h"
#include "engine/guard.h"
#include "journal/journey_funnel.h"
#include "policy/rules/ad_policies.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

constexpr std::string_view kInterstitial = "interstitial";
constexpr float kAfterNoFill = 1;  // seconds until the next load
constexpr float kPatience = 3;     // of a player who has pressed Play

constexpr Stored<int> kInterstitialsToday{"total_inters_shown_today"}, kInterstitials{"total_inters_shown"};

// Null stands for no usable policy. Callers then set no age limit and do reload after a missed
// break.
const Policy::InterstitialPolicy* Interstitial_Record(const Ref<QVPreferences>& state) {
  return Policy::IfEnabled(QVPolicyBridge::InterstitialFor(state));
}

}  // namespace

// --- loading

void InterstitialAds::Load_GAD_Interstitials() {
  qvP->Debug("QVGoogleAdsManager - Load_GAD_Interstitials");
  const bool asked = Request([this](const platform::AdError* error) {
    QVJourneyFunnel::Note_Ad_Request(kInterstitial, error ? "x" : "f");
    if (error) {
      engine::Log("QVGoogleAdsManager - interstitial load FAILED: code=" + Policy::Text(error->code) + " " +
                  error->message);
      QVTestLog::Line("AD_FAILED", "interstitial failed to LOAD");
      const auto config = QVFirebaseManager::Kept_Ad_Rates();
      // The count goes up before the call, so the first failure asks for the delay of 1, the
      // second for that of 2. A successful load starts it again.
      return Load_Again_In(static_cast<float>(Policy::AdRates::RetrySeconds(config, "inter", ++retryAttemptInters)));
    }
    engine::Log("QVGoogleAdsManager - interstitial ad LOADED and ready.");
    retryAttemptInters = 0;
  });
  // When no request goes out, a retry that is already waiting must stay, so the timer is cancelled
  // only below this line.
  if (!asked) return;
  CancelTimer("Load_GAD_Interstitials");
  QVJourneyFunnel::Note_Ad_Request(kInterstitial, "r");
  engine::Log("QVGoogleAdsManager - interstitial load REQUESTED, unit " + Unit());
}

void InterstitialAds::Load_Again_In(float seconds) {
  CancelTimer("Load_GAD_Interstitials");
  Once("Load_GAD_Interstitials", seconds, [this] { Load_GAD_Interstitials(); });
}

// --- showing

bool InterstitialAds::Show_GAD_Interstitial(bool show_using_counter, AdDone then) {
  qvP->Debug("QVGoogleAdsManager - Show_GAD_Interstitial");
  // Asked before Due because it can drop the ad in hand: the gate's log and the In_Hand below then
  // see what is really left.
  const std::string_view reason = Why_None();
  if (show_using_counter && !Due()) return false;
  Hide_Ad_Progress_View(qvP);
  // Replaces asks as if a paid ad were ready, so our card can take the place of one that is in
  // hand.
  if (QVHouseAds::Replaces(qvP, kInterstitial)) return Show_House_Interstitial(std::move(then));
  if (In_Hand()) {
    Show_Interstitial_Action(std::move(then));
    return true;
  }
  if (show_using_counter)
    engine::Log("QVGoogleAdsManager - INTER_GATE passed but NO AD IN HAND (" + std::string(reason) + ")");
  Handle_Inter_Gate_No_Fill(reason);
  // After a stale ad no card of ours steps in. When this is false nothing came up, and the caller
  // goes on by itself.
  return reason != "stale" && QVHouseAds::Should_Show(qvP, kInterstitial, false) &&
         Show_House_Interstitial(std::move(then));
}

std::string_view InterstitialAds::Why_None() {
  if (!Holds_One()) return "none_loaded";
  const auto* policy = Interstitial_Record(qvP);
  // The age limit is off without a policy or with 0 minutes. With a limit of 60, an ad of 59
  // minutes stays and one of 60 is dropped.
  if (!policy || policy->stale_refresh_minutes <= 0 || Age_Minutes() < policy->stale_refresh_minutes) return "consumed";
  Drop();
  return "stale";
}

void InterstitialAds::Handle_Inter_Gate_No_Fill(std::string_view reason) {
  QVJourneyFunnel::Inter_Gate_No_Fill(qvP, reason);
  const auto* policy = Interstitial_Record(qvP);
  // A load that is already waiting keeps its own delay; otherwise each missed break would cut a
  // long retry down to one second.
  if ((policy && !policy->reload_on_gate_miss) || TimerPending("Load_GAD_Interstitials")) return;
  Load_Again_In(kAfterNoFill);
}

void InterstitialAds::Show_Interstitial_Action(AdDone then) {
  Log(qvP->level_passed   ? "inter_ad_shown_after_pass"
      : qvP->level_failed ? "inter_ad_shown_after_fail"
                          : "show_inter_ad");
  Present({.patience = kPatience,
           .opened =
               [this] {
                 Log("shown_inter_ad");
                 Note_Shown();
               },
           .ended =
               [this, then = std::move(then)](End end) {
                 const bool closed = end == End::Closed;
                 Log(closed ? "ad_closed_inter_ad" : "ad_fail_show_inter_ad");
                 // The next load starts before the caller hears the answer, so it doesn't depend
                 // on what the caller does next.
                 if (!In_Hand()) Load_GAD_Interstitials();
                 then(closed ? AdAnswer::Closed : AdAnswer::Not_Shown);
               }});
}

bool InterstitialAds::Show_House_Interstitial(AdDone then) {
  const bool shown =
      QVHouseAds::Show_Full_Screen(qvP, kInterstitial, [self = Ref<InterstitialAds>(*this), then = std::move(then)] {
        // The card can close after this object is gone, so self is checked before qvP is reached
        // through it.
        if (!self) return;
        self->qvP->qv_google_ads_manager->Note_Fullscreen_Closed();
        then(AdAnswer::Closed);
      });
  // Counted only when a card came up, so a refused one leaves the break counter where it was.
  if (shown) Note_Shown();
  return shown;
}

void QVGoogleAdsManager::Forget_Todays_Interstitials() { kInterstitialsToday.Set(0); }

void InterstitialAds::Note_Shown() {
  engine::Guard("QVGoogleAdsManager.Note_Interstitial_Shown", [this] {
    QVJourneyFunnel::Note_Interstitial_Shown();
    qvP->inter_ads_this_session += 1;
    kInterstitialsToday.Raise();
    kInterstitials.Raise();
    qvP->qv_google_ads_manager->Set_Breaks(0);
  });
}

}  // namespace QV
