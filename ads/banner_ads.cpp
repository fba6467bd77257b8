#include "ads/banner_ads.h"

#include "ads/ad_view_manager.h"
#include "ads/advertising_manager.h"
#include "ads/google_ads_manager.h"
#include "ads/house_ads.h"
#include "ads/rules/ad_rates.h"
#include "base/numbers.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/stored.h"
#include "core/testers.h"
#include "engine/engine.h"
#include "journal/journey_funnel.h"
#include "progress/midnight.h"
#include "remote/firebase_manager.h"

namespace QV {
namespace {

using Policy::Text;

constexpr std::string_view kBanner = "banner";

constexpr Stored<bool> kFixedSize{"force_collapsible_fixed_size"};  // for testers

void Tell_Of_Banner(std::string_view message) { QVTestLog::Line("BANNER", message); }

}  // namespace

bool BannerAds::Kept_Hidden_By_Intro() const { return qvP->qv_advertising_manager->showing_intro_hide_banner; }

bool BannerAds::House_Banner_Takes_Over() const {
  return QVHouseAds::Should_Show(qvP, kBanner, banner_GAD_View && banner_filled);
}

std::optional<float> BannerAds::Banner_Height() const {
  return banner_GAD_View && banner_filled ? std::optional(banner_GAD_View->Height()) : std::nullopt;
}

// --- loading

void BannerAds::Request_Banner() {
  banner_wanted = true;
  Load_GAD_Banner();
}

void BannerAds::Load_GAD_Banner() {
  qvP->Debug("QVGoogleAdsManager - Load_GAD_Banner");
  CancelTimer("Load_GAD_Banner");
  if (QVMidnight::On(qvP)) {
    Tell_Of_Banner("load refused - no ads in this mode");
    banner_wanted = load_deferred_while_hidden = false;
    Drop_View();
    return QVHouseAds::Hide_Banner();
  }
  load_deferred_while_hidden = !banner_wanted;
  if (!banner_wanted) return Tell_Of_Banner("load deferred - the banner is hidden on purpose");
  Drop_View();
  if (QVHouseAds::Replaces(qvP, kBanner)) {
    Tell_Of_Banner("house replaces paid - no paid request");
    if (!Kept_Hidden_By_Intro()) QVHouseAds::Show_Banner(qvP);
    return;
  }
  const auto service = qvP->qv_google_ads_manager->Open_Service();
  if (!service) return Failed();  // which asks again
  engine::Guard("QVGoogleAdsManager.Load_GAD_Banner", [&] {
    Make_View(*service);
    const bool collapsible = Ask_For_Collapsible();
    first_banner_of_session_done = true;
    banner_GAD_View->Load(collapsible);
  });
}

void BannerAds::Force_Usual_Size() {
  if (!QVTesters::Forced(kFixedSize.key())) return;
  kFixedSize.Set(false);
  kFixedSize.Save();
}

void BannerAds::Drop_View() {
  Take_Away();
  banner_GAD_View.reset();
  banner_filled = false;
}

void BannerAds::Make_View(platform::Ads& service) {
  const bool fixed = QVTesters::Forced(kFixedSize.key());
  Tell_Of_Banner((fixed ? "size_mode=FIXED_320x50 (tester) screen_px=" : "size_mode=ADAPTIVE_FULLWIDTH screen_px=") +
                 Text(engine::Screen::width()));
  auto& client = *qvP->qv_google_ads_manager;
  banner_GAD_View = service.MakeBanner(client.Mediated_Unit(kBanner),
                                       fixed ? platform::BannerSize::Standard : platform::BannerSize::FullWidth);
  banner_GAD_View->events.paid = client.Books_Revenue(kBanner);
  banner_GAD_View->events.impression = [this] { QVJourneyFunnel::Banner_Impression(qvP); };
  banner_GAD_View->on_loaded = [this] { Loaded(); };
  banner_GAD_View->on_failed = [this](const platform::AdError&) { Failed(); };
}

void BannerAds::Loaded() {
  Tell_Of_Banner("loaded   asked_for_collapsible=" + Text(collapsible_requested_this_load));
  banner_filled = true;
  retryAttemptBanners = 0;
  const bool replaced = QVHouseAds::Replaces(qvP, kBanner);
  if (!replaced) QVHouseAds::Hide_Banner();
  Note_What_Was_Served();
  if (banner_is_collapsible && Swap_Collapsible_For_Plain("late_fill")) return;

  if (QVHouseAds::full_screen_up) {
    Take_Away();
    paid_banner_suspended = true;
    Tell_Of_Banner("fill held hidden under a house full-screen ad");
  } else if (!banner_wanted || Kept_Hidden_By_Intro()) {
    Take_Away();
    Tell_Of_Banner("filled while hidden on purpose - kept hidden");
  } else if (banner_is_collapsible && !replaced) {
    Set_Showing(true);  // it has opened by itself
    Note_Banner_Geometry();
  } else {
    Show_GAD_Banner();
  }
}

// After a failed refresh the ad that was there stays.
void BannerAds::Failed() {
  Tell_Of_Banner("FAILED   attempt=" + Text(retryAttemptBanners + 1) +
                 " asked_for_collapsible=" + Text(collapsible_requested_this_load));
  if (collapsible_requested_this_load) Collapsible_Status = "the collapsible request failed to load — retrying plain";
  collapsible_requested_this_load = collapsible_request_was_forced = false;
  next_banner_load_is_plain = true;
  const auto config = QVFirebaseManager::Kept_Ad_Rates();
  CancelTimer("Load_GAD_Banner");
  Once("Load_GAD_Banner", static_cast<float>(Policy::AdRates::RetrySeconds(config, kBanner, ++retryAttemptBanners)),
       [this] { Load_GAD_Banner(); });
  if (banner_filled) return Tell_Of_Banner("refresh failed - the paid view keeps its ad; no house banner");
  Take_Away();
  if (banner_wanted && !Kept_Hidden_By_Intro() && House_Banner_Takes_Over()) QVHouseAds::Show_Banner(qvP);
}

// --- showing

void BannerAds::Show_GAD_Banner() {
  qvP->Debug("QVGoogleAdsManager - Show_GAD_Banner");
  if (qvP->qv_firebase_manager) qvP->qv_firebase_manager->LogFirebaseAnalyticsEvent("show_banner_ad", "show_banner_ad");
  if (QVMidnight::On(qvP)) return Hide_GAD_Banner();
  banner_wanted = true;
  if (QVHouseAds::full_screen_up) {
    Take_Away();
    paid_banner_suspended = true;
    return;
  }
  if (banner_is_collapsible && engine::Scenes::Current() == "Game" && !Forces_Collapsible())
    return Load_Plain("game_scene");
  if (Kept_Hidden_By_Intro()) return QVHouseAds::Hide_Banner();
  if (House_Banner_Takes_Over()) {
    Take_Away();
    return QVHouseAds::Show_Banner(qvP);
  }
  QVHouseAds::Hide_Banner();
  if (load_deferred_while_hidden || !banner_GAD_View) return Load_GAD_Banner();
  if (!banner_filled) return;
  banner_GAD_View->Show();
  Set_Showing(true);
}

void BannerAds::Hide_GAD_Banner() {
  qvP->Debug("QVGoogleAdsManager - Hide_GAD_Banner");
  banner_wanted = false;
  QVHouseAds::Hide_Banner();
  Take_Away();
}

void BannerAds::Take_Away() {
  if (banner_GAD_View) banner_GAD_View->Hide();
  Set_Showing(false);
}

// --- the strip goes with the banner

void BannerAds::Set_Showing(bool showing) {
  qvP->qv_google_ads_manager->isBannerShowing = showing;
  showing ? Show_GAD_Banner_Ad_View_Background() : Hide_GAD_Banner_Ad_View_Background();
}

void BannerAds::Show_GAD_Banner_Ad_View_Background() {
  if (!qvP->qv_ad_view_manager) QV_Ad_View_Manager::Make();
  qvP->qv_ad_view_manager->ad_view_background->set_active(true);
}

void BannerAds::Hide_GAD_Banner_Ad_View_Background() {
  if (qvP->qv_ad_view_manager) qvP->qv_ad_view_manager->ad_view_background->set_active(false);
}

bool BannerAds::Banner_Background_Visible() const {
  return qvP->qv_ad_view_manager && qvP->qv_ad_view_manager->ad_view_background->active();
}

// --- with our own ads

void BannerAds::Suspend_Paid_Banner_For_House_Full_Screen() {
  if (!qvP->qv_google_ads_manager->isBannerShowing) return;
  Take_Away();
  paid_banner_suspended = true;
  Tell_Of_Banner("paid banner hidden under a house full-screen ad");
}

void BannerAds::Resume_Banner_After_House_Full_Screen() {
  if (std::exchange(paid_banner_suspended, false) && banner_wanted) Show_GAD_Banner();
}

void BannerAds::Banner_Mode_Changed() {
  if (!banner_wanted) return;
  QVHouseAds::Hide_Banner();
  Load_GAD_Banner();
}

bool BannerAds::House_Banner_May_Show() const { return banner_wanted && !banner_filled; }

void BannerAds::Show_Held_House_Banner() {
  if (!banner_wanted || Kept_Hidden_By_Intro() || !House_Banner_Takes_Over()) return;
  Take_Away();
  QVHouseAds::Show_Banner(qvP);
}

}  // namespace QV
