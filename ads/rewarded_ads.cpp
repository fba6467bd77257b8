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
#include "platform/services.h"
#include "policy/rules/wall_policies.h"
#include "progress/play_time_manager.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"
#include "telemetry/journey_funnel.h"

namespace QV {
namespace {

using Policy::Text;

constexpr float kNotice = 1.45f, kBeforeTheAd = 0.05f;
constexpr double kRewardGrace = 4, kGraceNotice = 0.45;  // after the close
constexpr double kLongestSilence = 120;                  // without a word from the service
constexpr double kLongestLoad = 60;
constexpr const char* kNoticeName = "pre_inter_progress";

int Cooldown(const char* field, int usual) {
  const auto config = ZSecurePrefs::GetString("ad_rates_config_2");
  const auto text = Policy::AdRates::Field(config, "cooldown", field);
  return text ? Policy::ParseInt(*text).value_or(usual) : usual;
}

}  // namespace

void Create_Ad_Progress_View(const Ref<QVPreferences>& state, std::string_view label) {
  if (!state->qv_alert_view_manager) return;
  state->qv_alert_view_manager->progress_label = label;
  state->qv_alert_view_manager->Create_Alert_View(AlertKind::ProgressHud, "", "", "", kNoticeName);
}

void Hide_Ad_Progress_View(const Ref<QVPreferences>& state) {
  if (state->qv_alert_view_manager) state->qv_alert_view_manager->Destroy_Alert_View(kNoticeName);
}

// --- the ad in hand

bool RewardedAds::Rewarded_Ad_In_Hand() const {
  return engine::Guard("RewardedAds.In_Hand", false, [&] { return rewarded_GAD_View && rewarded_GAD_View->CanShow(); });
}

void RewardedAds::Load_GAD_Rewarded() {
  const double now = engine::Time::real_now();
  if (showing || (asked_at >= 0 && now < asked_at + kLongestLoad)) return;
  qvP->Debug("QVGoogleAdsManager - Load_GAD_Rewarded");
  CancelTimer("Load_GAD_Rewarded");
  const std::string unit = qvP->qv_google_ads_manager->Mediated_Unit("rewarded");
  engine::Log("QVGoogleAdsManager - rewarded load REQUESTED, unit " + unit);
  asked_at = now;
  platform::Services::Get().ads->Load(
      platform::AdFormat::Rewarded, unit,
      [self = Ref<RewardedAds>(*this)](std::unique_ptr<platform::FullScreenAd> ad, const platform::AdError& error) {
        if (!self) return;
        self->asked_at = -1;
        if (!ad) {
          engine::Log("QVGoogleAdsManager - rewarded load FAILED: " + error.message);
          return self->Load_Failed();
        }
        engine::Log("QVGoogleAdsManager - rewarded ad LOADED and ready.");
        self->retryAttemptRewarded = 0;
        if (self->showing) return;
        self->rewarded_GAD_View = std::move(ad);
        if (const auto& loaded = self->qvP->qv_advertising_manager->on_rewarded_loaded) loaded();
      });
}

void RewardedAds::Load_Failed() {
  retryAttemptRewarded = std::min(retryAttemptRewarded + 1, 16);
  const int least = Cooldown("inter_min", 2), most = Cooldown("inter_max", 30), delay = 1 << retryAttemptRewarded;
  Once("Load_GAD_Rewarded", static_cast<float>(delay < least ? least : std::min(delay, most)),
       [this] { Load_GAD_Rewarded(); });
}

// --- watching it

bool RewardedAds::Stands_In_For_An_Interstitial() const {
  auto& client = *qvP->qv_google_ads_manager;
  client.current_interstitial_ad_counter += 1;
  ZSecurePrefs::SetInt("current_ad_counter", client.current_interstitial_ad_counter);
  ZSecurePrefs::Save();
  qvP->qv_advertising_manager->Calculate_Ad_Limit();
  const auto& time = *qvP->qv_play_time_manager;
  return client.current_interstitial_ad_counter >= qvP->qv_advertising_manager->current_interstitial_ad_limit &&
         !qvP->level_passed && qvP->fail_count >= 3 && qvP->current_level >= 31 && time.sessionStartTime > 45 &&
         time.ad_free_game_time > 20 && qvP->inter_ads_this_session < (qvP->first_session ? 5 : 20);
}

bool RewardedAds::Show_GAD_Rewarded(AdPurpose purpose, AdDone then, bool show_using_counter) {
  qvP->Debug("QVGoogleAdsManager - Show_GAD_Rewarded");
  if (show_using_counter && !Stands_In_For_An_Interstitial()) return false;
  if (showing || !Rewarded_Ad_In_Hand()) return false;
  showing = true;
  Run(Show_GAD_Rewarded_Action(*this, purpose, std::move(then)));
  return true;
}

bool RewardedAds::Watched::over() const {
  return rewarded || failed || closed_at >= 0 || engine::Time::real_now() > since + kLongestSilence;
}

// The game stands still while the ad covers it, so that these steps go on when it is gone.
engine::Routine RewardedAds::Show_GAD_Rewarded_Action(RewardedAds& self, AdPurpose purpose, AdDone then) {
  const auto state = self.qvP;
  Create_Ad_Progress_View(state, "Ad in 2...");
  co_await engine::RealSeconds{kNotice};
  Hide_Ad_Progress_View(state);
  co_await engine::RealSeconds{kBeforeTheAd};

  self.Present();
  while (!self.watched.over()) co_await engine::NextFrame{};

  const double grace_from = engine::Time::real_now();
  const bool earns = purpose != AdPurpose::Rounds_Entry;
  for (bool told = false; earns && !self.watched.rewarded && !self.watched.failed;) {
    const double waited = engine::Time::real_now() - grace_from;
    if (waited >= kRewardGrace) break;
    if (waited >= kGraceNotice && !std::exchange(told, true)) Create_Ad_Progress_View(state, "One sec...");
    co_await engine::NextFrame{};
  }
  Hide_Ad_Progress_View(state);
  const AdAnswer answer = self.Answer(purpose);
  if (answer == AdAnswer::Rewarded) self.Pay(purpose);
  state->qv_ddol->ignoreFocus = self.showing = false;
  self.Load_GAD_Rewarded();
  then(answer);
}

void RewardedAds::Present() {
  watched = {.since = engine::Time::real_now()};
  if (!Rewarded_Ad_In_Hand()) {
    watched.failed = true;
    return;
  }
  Log("show_rewarded_ad");
  auto& ad = *rewarded_GAD_View;
  ad.events.opened = [this] {
    QVTestLog::Line("AD_OPENED", "rewarded");
    watched.opened_at = engine::Time::real_now();
    QVJourneyFunnel::Ad_Shown(qvP, "rewarded");
  };
  ad.events.closed = [this] {
    QVTestLog::Line("AD_CLOSED", "rewarded");
    watched.closed_at = engine::Time::real_now();
    QVJourneyFunnel::Ad_Closed(qvP);
    Log("ad_closed_rewarded_ad");
  };
  ad.on_failed = [this](const platform::AdError&) {
    watched.failed = true;
    Log("ad_fail_show_rewarded_ad");
  };
  if (!engine::Guard("QVGoogleAdsManager.Show_GAD_Rewarded_Action", [&] {
        ad.Show([this](int amount) {
          engine::Log("QVGoogleAdsManager - REWARD CALLBACK FIRED, amount " + Text(amount));
          watched.rewarded = true;
        });
      }))
    watched.failed = true;
}

// Leaving an ad early can lose its reward although it has been watched and paid for.
bool RewardedAds::Watched_Long_Enough() const {
  const auto* wall = QVPolicyBridge::WallFor(qvP);
  return wall && wall->continue_fallback_min_seconds > 0 && watched.opened_at >= 0 && watched.closed_at >= 0 &&
         watched.closed_at - watched.opened_at >= wall->continue_fallback_min_seconds;
}

AdAnswer RewardedAds::Answer(AdPurpose purpose) const {
  const bool continues = purpose == AdPurpose::Continue;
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

void RewardedAds::Pay(AdPurpose purpose) const {
  engine::Guard("QVGoogleAdsManager.Grant_Rewarded_Skip_Credit", [&] {
    if (purpose == AdPurpose::Streak_Repair) {
      Log("rewarded_streak_repair_earned");
      QVPolicyBridge::Grant_Streak_Repair(qvP);
    } else if (purpose == AdPurpose::Skip_Level) {
      qvP->qv_google_ads_manager->Grant_Rewarded_Skip_Credit();
    }
  });
}

void RewardedAds::Log(const char* event) const {
  if (qvP->qv_firebase_manager) qvP->qv_firebase_manager->LogFirebaseAnalyticsEvent(event, event);
}

}  // namespace QV
