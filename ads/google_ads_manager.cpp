// The advertising client's start: the player's consent, the networks that take part, the service itself.
#include "ads/google_ads_manager.h"

#include <algorithm>

#include "ads/advertising_manager.h"
#include "ads/rewarded_ads.h"
#include "ads/rules/mediation.h"
#include "base/numbers.h"
#include "core/launch.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "engine/engine.h"
#include "platform/ads.h"
#include "platform/services.h"
#include "policy/rules/core_policy.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"
#include "telemetry/supabase_sync.h"

namespace QV {
namespace {

using engine::Guard, Policy::Text;

// The game's own names of its ad units, for the stand-in; a store build brings the service's.
struct Unit {
  std::string_view format, id;
};
constexpr Unit kUnits[] = {{"banner", "ca-app-pub-0/1"},
                           {"interstitial", "ca-app-pub-0/2"},
                           {"rewarded", "ca-app-pub-0/3"},
                           {"app_open", "ca-app-pub-0/4"}};

struct MediationChoice {
  bool made = false;
  Policy::CorePolicy core;
  Policy::Mediation::Decision decision;
};
PerLaunch<MediationChoice> mediation;

}  // namespace

void QVGoogleAdsManager::OnEnable() {
  Check_QVP();
  current_interstitial_ad_counter = qvP->current_interstitial_ad_counter;
  if (rewarded) return;
  rewarded = object().add<RewardedAds>();
  rewarded->qvP = qvP;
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
    service.SetTestDevices({"SIMULATOR"});
    Decide_Mediation();
    if (!mediation->decision.InitAdapters) service.SkipAdapters();
    service.Start([self = Ref<QVGoogleAdsManager>(*this)] {
      if (!self) return;
      self->qvP->Debug("QVGoogleAdsManager - HandleInitCompleteAction");
      self->qvP->qv_advertising_manager->google_ads_ready = true;
    });
  });
}

// Once for each launch, however often the start is tried.
void QVGoogleAdsManager::Decide_Mediation() {
  if (std::exchange(mediation->made, true)) return;
  auto& decision = mediation->decision;
  Guard("QVGoogleAdsManager.Decide_Mediation", [&] {
    const auto* core = QVPolicyBridge::CoreFor(qvP);
    mediation->core = core ? *core : QVPolicyBridge::CoreForAssignment();
    decision = Policy::Mediation::Decide(mediation->core, QVSupabaseSync::Install_Id(), engine::Device::Get().ios());
  });
  engine::Log("QVGoogleAdsManager - mediation " + decision.Label() + " bucket=" + Text(decision.Bucket) +
              " adapters=" + Text(decision.InitAdapters));
  if (qvP->qv_firebase_manager) qvP->qv_firebase_manager->Set_User_Property("mediation", decision.Label());
}

std::string QVGoogleAdsManager::Mediated_Unit(std::string_view format) const {
  const auto usual = std::ranges::find(kUnits, format, &Unit::format)->id;
  return Policy::Mediation::UnitFor(mediation->core, mediation->decision, format, engine::Device::Get().ios(), usual);
}

// --- rewarded

void QVGoogleAdsManager::Load_GAD_Rewarded() { rewarded->Load_GAD_Rewarded(); }
bool QVGoogleAdsManager::Show_GAD_Rewarded(AdPurpose purpose, AdDone then, bool show_using_counter) {
  return rewarded->Show_GAD_Rewarded(purpose, std::move(then), show_using_counter);
}
bool QVGoogleAdsManager::Rewarded_Ad_In_Hand() const { return rewarded && rewarded->Rewarded_Ad_In_Hand(); }

// --- not in the game yet: banners, interstitials and app-open ads

std::optional<float> QVGoogleAdsManager::Banner_Height() const { return std::nullopt; }
void QVGoogleAdsManager::Request_Banner() {}
void QVGoogleAdsManager::Show_GAD_Banner() {}
void QVGoogleAdsManager::Hide_GAD_Banner() {}
void QVGoogleAdsManager::Show_GAD_Banner_Ad_View_Background() {}
void QVGoogleAdsManager::Hide_GAD_Banner_Ad_View_Background() {}
bool QVGoogleAdsManager::Banner_Background_Visible() const { return false; }
void QVGoogleAdsManager::Consider_Collapsible_Banner_Reload() {}
void QVGoogleAdsManager::Replace_Collapsible_On_Game_Entry() {}

void QVGoogleAdsManager::Load_GAD_Interstitials() {}
bool QVGoogleAdsManager::Show_GAD_Interstitial(bool /*show_using_counter*/, AdDone) { return false; }

void QVGoogleAdsManager::Load_App_Open_Ad() {}
void QVGoogleAdsManager::Ensure_App_Open_Fresh(std::string_view /*why*/, bool /*now*/) {}
void QVGoogleAdsManager::Show_App_Open_Ad() {}
bool QVGoogleAdsManager::App_Open_Ready() const { return false; }
bool QVGoogleAdsManager::App_Open_Stale() const { return false; }
bool QVGoogleAdsManager::App_Open_Loading() const { return false; }
bool QVGoogleAdsManager::App_Open_Failed_Since(double /*real_time*/) const { return false; }
int QVGoogleAdsManager::App_Opens_Today() { return 0; }
double QVGoogleAdsManager::Seconds_Since_Last_App_Open() { return -1; }

}  // namespace QV
