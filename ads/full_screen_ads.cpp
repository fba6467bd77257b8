#include "ads/full_screen_ads.h"

#include "ads/google_ads_manager.h"
#include "core/alert_view_manager.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "engine/engine.h"
#include "journal/journey_funnel.h"
#include "remote/firebase_manager.h"

namespace QV {
namespace {

constexpr double kLongestLoad = 60;   // then it may be asked for again
constexpr float kLongestSilence = 5;  // after an ad, in play
constexpr const char* kNoticeName = "pre_inter_progress";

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

bool FullScreenAds::In_Hand() const {
  return engine::Guard("FullScreenAds.In_Hand", false, [&] { return held_.ad && held_.ad->CanShow(); });
}

std::string FullScreenAds::Unit() const { return qvP->qv_google_ads_manager->Mediated_Unit(name_); }

bool FullScreenAds::Requested() const { return asked_at_ >= 0 && engine::Time::real_now() < asked_at_ + kLongestLoad; }

double FullScreenAds::Age_Minutes() const { return engine::Clock::Utc().SecondsSince(held_.loaded_at) / 60; }

bool FullScreenAds::Request(std::function<void(const platform::AdError*)> then) {
  const auto service = qvP->qv_google_ads_manager->Open_Service();
  if (Requested() || !service) return false;
  asked_at_ = engine::Time::real_now();
  service->Load(format_, Unit(),
                [self = Ref<FullScreenAds>(*this), then = std::move(then)](std::unique_ptr<platform::FullScreenAd> ad,
                                                                           const platform::AdError& error) {
                  if (!self) return;
                  self->asked_at_ = -1;
                  if (!ad) return then(&error);
                  self->held_ = {std::move(ad), engine::Clock::Utc()};
                  then(nullptr);
                });
  return true;
}

// --- on the screen

void FullScreenAds::Present(Show show) {
  patience_ = show.patience;
  uncovered_ = 0;
  opened_at_ = closed_at_ = -1;
  ended_ = std::move(show.ended);

  shown_ = std::move(held_.ad);
  auto& ad = *shown_;
  ad.events.opened = [this, opened = std::move(show.opened)] {
    opened_at_ = engine::Time::real_now();
    uncovered_ = 0;
    patience_ = kLongestSilence;
    QVTestLog::Line("AD_OPENED", name_);
    QVJourneyFunnel::Ad_Shown(qvP, name_);
    if (opened) opened();
  };
  ad.events.closed = [this] { Over(End::Closed); };
  ad.events.paid = qvP->qv_google_ads_manager->Books_Revenue(name_);
  ad.on_failed = [this](const platform::AdError& error) {
    QVTestLog::Line("AD_FAILED", std::string(name_) + " failed to SHOW: " + error.message);
    Over(End::Failed);
  };
  if (!engine::Guard("FullScreenAds.Present", [&] { ad.Show(std::move(show.rewarded)); }))
    Once("Over", 0, [this] { Over(End::Failed); });
}

// Frames come only while nothing covers the game: an ad that leaves it uncovered for long is gone, or never comes.
void FullScreenAds::OnFrame() {
  if (!On_Screen() || (uncovered_ += engine::Time::unscaled_delta()) < patience_) return;
  Over(opened_at_ >= 0 ? End::Closed : End::Silent);
}

void FullScreenAds::Over(End end) {
  const auto ended = std::exchange(ended_, {});
  if (!ended) return;
  if (end == End::Silent) shown_ = nullptr;
  if (end == End::Closed) {
    closed_at_ = engine::Time::real_now() - uncovered_;
    qvP->qv_google_ads_manager->Note_Fullscreen_Closed();
    QVTestLog::Line("AD_CLOSED", name_);
  }
  QVJourneyFunnel::Ad_Closed();
  ended(end);
}

double FullScreenAds::Seen_Seconds() const { return opened_at_ < 0 || closed_at_ < 0 ? -1 : closed_at_ - opened_at_; }

void FullScreenAds::Log(const char* event) const {
  if (qvP->qv_firebase_manager) qvP->qv_firebase_manager->LogFirebaseAnalyticsEvent(event, event);
}

}  // namespace QV
