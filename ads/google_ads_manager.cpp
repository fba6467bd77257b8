// The advertising client's start: the player's consent, the networks that take part, the service itself.
#include "ads/google_ads_manager.h"

#include <algorithm>

#include "ads/advertising_manager.h"
#include "ads/app_open_ads.h"
#include "ads/banner_ads.h"
#include "ads/interstitial_ads.h"
#include "ads/rewarded_ads.h"
#include "ads/rules/mediation.h"
#include "base/numbers.h"
#include "core/build_settings.h"
#include "core/install.h"
#include "core/launch.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/testers.h"
#include "engine/engine.h"
#include "journal/journey_funnel.h"
#include "platform/ads.h"
#include "platform/services.h"
#include "policy/rules/core/mediation.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

using engine::Guard, Policy::Text;

struct Unit {
  std::string_view format, id;
};
constexpr Unit kUnits[] = {{"banner", Build::kBannerUnit},
                           {"interstitial", Build::kInterstitialUnit},
                           {"rewarded", Build::kRewardedUnit},
                           {"app_open", Build::kAppOpenUnit}};

struct MediationChoice {
  bool made = false;
  Policy::MediationCore core;
  Policy::Mediation::Decision decision;
};
PerLaunch<MediationChoice> mediation;

}  // namespace

void QVGoogleAdsManager::OnEnable() {
  Check_QVP();
  current_interstitial_ad_counter = qvP->current_interstitial_ad_counter;
  if (banner) return;
  Forget_Todays_Interstitials();
  const auto add = [this]<class Format>(Ref<Format>& place) {
    place = object().add_off<Format>();
    place->qvP = qvP;
    place->set_enabled(true);
  };
  add(banner);
  add(interstitial);
  add(rewarded);
  add(app_open);
}

void QVGoogleAdsManager::OnPause(bool paused) {
  if (paused) Flush_Ad_Revenue();
}

// Whatever the player or the consent service answers, the service starts; it knows what it may show.
void QVGoogleAdsManager::Setup() {
  qvP->Debug("QVGoogleAdsManager - Setup");
  auto& service = *platform::Services::Get().ads;
  if (!service.Exists()) return;
  const Ref<QVGoogleAdsManager> self = *this;
  service.UpdateConsent([self](const std::string& error) {
    if (!self) return;
    self->qvP->Debug("QVGoogleAdsManager - OnConsentInfoUpdated");
    if (!error.empty()) return self->Consent_Known("update_error", false);
    platform::Services::Get().ads->AskForConsent([self](const std::string& form_error) {
      if (!self) return;
      const bool may = form_error.empty() && platform::Services::Get().ads->MayRequestAds();
      self->Consent_Known(!form_error.empty() ? "form_error" : may ? "can_request_ads" : "cannot_request_ads", may);
    });
  });
}

void QVGoogleAdsManager::Consent_Known(const char* state, bool granted) {
  qvP->consent_granted = granted;
  qvP->Debug(std::string("QVGoogleAdsManager - consent state: ") + state +
             " (att_granted=" + Text(qvP->ios_idfa_enabled) + ")");
  Guard("QVGoogleAdsManager.Record_Consent_State", [&] {
    if (!qvP->qv_firebase_manager) return;
    qvP->qv_firebase_manager->Set_User_Property("consent_state", state);
    qvP->qv_firebase_manager->LogFirebaseAnalyticsEventValue("consent_flow", state, 1);
  });
  Init_Google_Ads();
}

void QVGoogleAdsManager::Init_Google_Ads() {
  qvP->Debug("QVGoogleAdsManager - Init_Google_Ads");
  Guard("QVGoogleAdsManager.Init_Google_Ads", [this] {
    auto& service = *platform::Services::Get().ads;
    Register_Test_Devices();
    Decide_Mediation();
    if (!mediation->decision.InitAdapters) service.SkipAdapters();
    service.Start([self = Ref<QVGoogleAdsManager>(*this)] {
      if (!self) return;
      self->qvP->Debug("QVGoogleAdsManager - HandleInitCompleteAction");
      self->qvP->qv_advertising_manager->google_ads_ready = true;
    });
  });
}

platform::Ads* QVGoogleAdsManager::Open_Service() const {
  return qvP->qv_advertising_manager->google_ads_ready ? platform::Services::Get().ads.get() : nullptr;
}

void QVGoogleAdsManager::Register_Test_Devices() {
  BannerAds::Force_Usual_Size();
  platform::Services::Get().ads->SetTestDevices({std::begin(Build::kTestDevices), std::end(Build::kTestDevices)});
  Test_Devices_Registered = true;
}

// Once for each launch, however often the start is tried.
void QVGoogleAdsManager::Decide_Mediation() {
  if (std::exchange(mediation->made, true)) return;
  auto& decision = mediation->decision;
  Guard("QVGoogleAdsManager.Decide_Mediation", [&] {
    const auto* core = QVPolicyBridge::CoreFor<Policy::MediationCore>(qvP);
    mediation->core = core ? *core : QVPolicyBridge::CoreForAssignment<Policy::MediationCore>();
    decision = Policy::Mediation::Decide(mediation->core, QVInstall::Id(), engine::Device::Get().ios());
  });
  engine::Log("QVGoogleAdsManager - mediation " + decision.Label() + " bucket=" + Text(decision.Bucket) +
              " adapters=" + Text(decision.InitAdapters));
  if (qvP->qv_firebase_manager) qvP->qv_firebase_manager->Set_User_Property("mediation", decision.Label());
}

std::string QVGoogleAdsManager::Mediated_Unit(std::string_view format) const {
  const auto usual = std::ranges::find(kUnits, format, &Unit::format)->id;
  return Policy::Mediation::UnitFor(mediation->core, mediation->decision, format, engine::Device::Get().ios(), usual);
}

// --- what the formats share

void QVGoogleAdsManager::Note_Fullscreen_Closed() { last_fullscreen_closed_at = engine::Time::real_now(); }
double QVGoogleAdsManager::Seconds_Since_Fullscreen() const {
  return engine::Time::real_now() - last_fullscreen_closed_at;
}

void QVGoogleAdsManager::Count_Break() { Set_Breaks(current_interstitial_ad_counter + 1); }
void QVGoogleAdsManager::Set_Breaks(int breaks) {
  qvP->Keep(&QVPreferences::current_interstitial_ad_counter, current_interstitial_ad_counter = breaks);
}

std::function<void(const platform::AdValue&)> QVGoogleAdsManager::Books_Revenue(std::string_view format) {
  return [self = Ref<QVGoogleAdsManager>(*this), buffer = ad_revenue_buffer, format](const platform::AdValue& value) {
    if (!buffer->Capture(format, value.micros, value.currency, value.precision)) return;
    engine::App::Post([self] {
      if (self) self->Flush_Ad_Revenue();
    });
  };
}

void QVGoogleAdsManager::Flush_Ad_Revenue() {
  for (const auto& paid : ad_revenue_buffer->Drain())
    QVJourneyFunnel::Ad_Revenue(qvP, paid.Format, paid.ValueMicros, paid.Currency, paid.Precision);
}

// --- for testers

void QVGoogleAdsManager::Serve_Real_Ads_This_Session() {
  if (!QVTesters::Compiled_On) return;
  Guard("QVGoogleAdsManager.Serve_Real_Ads_This_Session", [this] {
    platform::Services::Get().ads->SetTestDevices({});
    banner->Collapsible_Status = "live inventory armed — request one now";
    Test_Devices_Registered = false;
  });
}

void QVGoogleAdsManager::Open_Ad_Inspector() {
  if (!QVTesters::Compiled_On) return;
  Guard("QVGoogleAdsManager.Open_Ad_Inspector", [] {
    platform::Services::Get().ads->OpenInspector([](const std::string& error) {
      if (!error.empty()) QVReliability::Report("QVGoogleAdsManager.Open_Ad_Inspector", error);
    });
  });
}

// --- the formats

std::optional<float> QVGoogleAdsManager::Banner_Height() const {
  return banner ? banner->Banner_Height() : std::nullopt;
}
void QVGoogleAdsManager::Request_Banner() { banner->Request_Banner(); }
void QVGoogleAdsManager::Show_GAD_Banner() { banner->Show_GAD_Banner(); }
void QVGoogleAdsManager::Hide_GAD_Banner() { banner->Hide_GAD_Banner(); }
void QVGoogleAdsManager::Show_GAD_Banner_Ad_View_Background() { banner->Show_GAD_Banner_Ad_View_Background(); }
void QVGoogleAdsManager::Hide_GAD_Banner_Ad_View_Background() { banner->Hide_GAD_Banner_Ad_View_Background(); }
bool QVGoogleAdsManager::Banner_Background_Visible() const { return banner && banner->Banner_Background_Visible(); }
void QVGoogleAdsManager::Consider_Collapsible_Banner_Reload() { banner->Consider_Collapsible_Banner_Reload(); }
void QVGoogleAdsManager::Replace_Collapsible_On_Game_Entry() { banner->Replace_Collapsible_On_Game_Entry(); }
bool QVGoogleAdsManager::Consume_Collapsible_Since_Play() { return banner->Consume_Collapsible_Since_Play(); }
void QVGoogleAdsManager::Suspend_Paid_Banner_For_House_Full_Screen() {
  banner->Suspend_Paid_Banner_For_House_Full_Screen();
}
void QVGoogleAdsManager::Resume_Banner_After_House_Full_Screen() { banner->Resume_Banner_After_House_Full_Screen(); }
void QVGoogleAdsManager::Banner_Mode_Changed() { banner->Banner_Mode_Changed(); }
bool QVGoogleAdsManager::House_Banner_May_Show() const { return banner && banner->House_Banner_May_Show(); }
void QVGoogleAdsManager::Show_Held_House_Banner() { banner->Show_Held_House_Banner(); }

void QVGoogleAdsManager::Load_GAD_Interstitials() { interstitial->Load_GAD_Interstitials(); }
bool QVGoogleAdsManager::Show_GAD_Interstitial(bool show_using_counter, AdDone then) {
  return interstitial->Show_GAD_Interstitial(show_using_counter, std::move(then));
}

void QVGoogleAdsManager::Load_GAD_Rewarded() { rewarded->Load_GAD_Rewarded(); }
bool QVGoogleAdsManager::Show_GAD_Rewarded(AdPurpose purpose, AdDone then, bool show_using_counter) {
  return rewarded->Show_GAD_Rewarded(purpose, std::move(then), show_using_counter);
}
bool QVGoogleAdsManager::Rewarded_Ad_In_Hand() const { return rewarded && rewarded->In_Hand(); }

void QVGoogleAdsManager::Load_App_Open_Ad() { app_open->Load_App_Open_Ad(); }
void QVGoogleAdsManager::Ensure_App_Open_Fresh(std::string_view why, bool now) {
  app_open->Ensure_App_Open_Fresh(why, now);
}
void QVGoogleAdsManager::Show_App_Open_Ad() { app_open->Show_App_Open_Ad(); }
bool QVGoogleAdsManager::App_Open_Ready() const { return app_open && app_open->App_Open_Ready(); }
bool QVGoogleAdsManager::App_Open_Stale() const { return app_open && app_open->App_Open_Stale(); }
bool QVGoogleAdsManager::App_Open_Loading() const { return app_open && app_open->App_Open_Loading(); }
bool QVGoogleAdsManager::App_Open_Failed_Since(double real_time) const {
  return app_open && app_open->App_Open_Failed_Since(real_time);
}
int QVGoogleAdsManager::App_Opens_Today() { return AppOpenAds::App_Opens_Today(); }
double QVGoogleAdsManager::Seconds_Since_Last_App_Open() { return AppOpenAds::Seconds_Since_Last_App_Open(); }

}  // namespace QV
