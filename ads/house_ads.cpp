#include "ads/house_ads.h"

#include <algorithm>
#include <map>

#include "ads/google_ads_manager.h"
#include "ads/house_ad_view.h"
#include "ads/rules/house_ads.h"
#include "base/numbers.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "engine/engine.h"
#include "policy/rules/core_policy.h"
#include "progress/midnight.h"
#include "progress/tester_override.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

using engine::Guard;
using Policy::HouseAds;

constexpr int kFirstTurns = 1000;

struct Memory {
  std::map<std::string, HouseCampaign, std::less<>> campaigns;  // none yet: every format stays with the paid ads
  bool launch_settled = false;
  int creative_turn = -1;  // not drawn yet
  Ref<QVHouseAdView> banner;
};
PerLaunch<Memory> memory;

TesterOverride ads_override{"QVHouseAds.Override", "QVHouseAds.Set_Override", "admin_house_ads_override",
                            Policy::HouseAdsOverride::Normalise};
TesterOverride creative_override{"QVHouseAds.Creative_Override", "QVHouseAds.Set_Creative_Override",
                                 "admin_house_ads_creative", Policy::HouseAdsCreativeOverride::Normalise};
constexpr const char *kPromoRead = "QVHouseAds.Promo_Override", *kPromoWrite = "QVHouseAds.Set_Promo_Override";
TesterOverride promo_overrides[] = {  // as HouseAds::Formats
    {kPromoRead, kPromoWrite, "admin_house_ads_promo_interstitial", Policy::HouseAdsPromoOverride::Normalise},
    {kPromoRead, kPromoWrite, "admin_house_ads_promo_banner", Policy::HouseAdsPromoOverride::Normalise},
    {kPromoRead, kPromoWrite, "admin_house_ads_promo_app_open", Policy::HouseAdsPromoOverride::Normalise}};

TesterOverride* Promo_Override_Of(std::string_view format) {
  const auto place = std::ranges::find(HouseAds::Formats, format) - HouseAds::Formats.begin();
  return place < std::ssize(promo_overrides) ? &promo_overrides[place] : nullptr;
}

void Tell(const std::string& message) { QVTestLog::Line("HOUSE_AD", message); }

}  // namespace

// --- may ours take the slot?

bool QVHouseAds::Should_Show(State state, std::string_view format, bool paid_ad_ready) {
  if (!state) return false;
  return Guard("QVHouseAds.Should_Show", false, [&] {
    const auto* core = QVPolicyBridge::CoreFor(state);
    const auto& phone = engine::Device::Get();
    if (!HouseAds::PlatformOn(core, phone.ios()) ||
        !HouseAds::ShouldShow(core, {.Format = format,
                                     .PaidAdReady = paid_ad_ready,
                                     .Midnight = QVMidnight::On(state),
                                     .Online = phone.network,
                                     .Override = Override(),
                                     .OverridesAllowed = Override_Allowed()}))
      return false;
    return !Policy::HouseAdsCreativeOverride::UsesCampaign(Creative_Override()) || !Creative_For(format).empty();
  });
}

HouseCampaign& QVHouseAds::Campaign(std::string_view format) { return memory->campaigns[std::string(format)]; }

std::string QVHouseAds::Creative_For(std::string_view format) {
  return Guard("QVHouseAds.Creative_For", std::string(), [&] {
    const bool art = std::ranges::any_of(Campaign(format).artworks,
                                         [](const auto& name) { return engine::Picture::Load(name) != nullptr; });
    return std::string(HouseAds::Creative(art));
  });
}

std::string QVHouseAds::Mode_For(State state, std::string_view format) {
  if (HouseAds::HouseOnly(Override(), Override_Allowed())) return "house_only";
  return std::string(HouseAds::ModeFor(QVPolicyBridge::CoreFor<Policy::HouseAdsCore>(state), format));
}

std::string QVHouseAds::Promo_For(State state, std::string_view format) {
  const std::string chosen = Promo_Override(format);
  return chosen.empty() ? std::string(HouseAds::PromoFor(QVPolicyBridge::CoreFor<Policy::HouseAdsCore>(state), format))
                        : chosen;
}

int QVHouseAds::Next_Creative_Turn() {
  if (memory->creative_turn < 0) memory->creative_turn = engine::Random::Range(0, kFirstTurns);
  return memory->creative_turn++;
}

void QVHouseAds::Log(State state, std::string_view format, std::string_view action, std::string_view creative) {
  Guard("QVHouseAds.Log", [&] {
    if (creative.empty()) creative = "none";
    Tell(std::string(format) + " " + std::string(action) + " (" + std::string(creative) + ")");
    if (state && state->qv_firebase_manager)
      state->qv_firebase_manager->LogFirebaseAnalyticsEventFourText("house_ad", {"format", format}, {"action", action},
                                                                    {"creative", creative},
                                                                    {"mode", Mode_For(state, format)});
  });
}

// --- over the whole screen

bool QVHouseAds::Show_Full_Screen(State state, std::string_view format, std::function<void()> on_closed) {
  if (full_screen_up) return false;
  return Guard("QVHouseAds.Show_Full_Screen", false, [&] {
    const auto view = QVHouseAdView::Make(format);
    const auto& client = state->qv_google_ads_manager;
    full_screen_up = true;
    if (client) client->Suspend_Paid_Banner_For_House_Full_Screen();
    view->on_closed = [client, then = std::move(on_closed)] {
      full_screen_up = false;
      if (client) client->Resume_Banner_After_House_Full_Screen();
      if (then) then();
    };
    Log(state, format, "shown", view->creative);
    return true;
  });
}

// --- the strip; it stays through scene changes

void QVHouseAds::Show_Banner(State state, bool admin_preview) {
  Guard("QVHouseAds.Show_Banner", [&] {
    const auto& client = state->qv_google_ads_manager;
    if (!admin_preview && client && !Replaces(state, "banner") && !client->House_Banner_May_Show())
      return Tell("banner refused - a live banner is in hand, or none is wanted");
    if (Banner_Held_For_Launch()) return Tell("banner held (splash launch not settled)");
    auto& banner = memory->banner;
    if (banner && banner->object().active_self()) return;
    if (banner) {
      banner->object().set_active(true);
    } else {
      banner = QVHouseAdView::Make("banner");
      banner->object().Keep();
    }
    Log(state, "banner", "shown", banner->creative);
  });
}

void QVHouseAds::Hide_Banner() {
  if (memory->banner) memory->banner->object().set_active(false);
}

bool QVHouseAds::Banner_Held_For_Launch() {
  return HouseAds::BannerHeldForLaunch(memory->launch_settled, static_cast<float>(engine::Time::real_now()));
}

void QVHouseAds::Settle_Launch(State state, std::string_view why) {
  if (std::exchange(memory->launch_settled, true)) return;
  Guard("QVHouseAds.Settle_Launch", [&] {
    Tell("launch settled (" + std::string(why) + ") at " + Policy::Fixed(engine::Time::real_now(), 1) + " s");
    if (state && state->qv_google_ads_manager) state->qv_google_ads_manager->Show_Held_House_Banner();
  });
}

// --- for testers

bool QVHouseAds::Override_Allowed() { return TesterOverride::Allowed(); }
std::string QVHouseAds::Override() { return ads_override.Value(); }
std::string QVHouseAds::Creative_Override() { return creative_override.Value(); }

bool QVHouseAds::Set_Override(std::string_view value) {
  if (!ads_override.Store(value)) return false;
  if (Override().empty()) Hide_Banner();
  if (const auto state = FindPreferences(); state && state->qv_google_ads_manager)
    state->qv_google_ads_manager->Banner_Mode_Changed();
  Tell("override=" + std::string(Policy::HouseAdsOverride::Label(Override())));
  return true;
}

// A strip that shows now dresses anew.
bool QVHouseAds::Set_Creative_Override(std::string_view value) {
  if (!creative_override.Store(value)) return false;
  if (const auto& banner = memory->banner; banner && banner->object().active_self()) {
    banner->object().set_active(false);
    banner->object().set_active(true);
  }
  Tell("creative=" + std::string(Policy::HouseAdsCreativeOverride::Label(Creative_Override())));
  return true;
}

std::string QVHouseAds::Promo_Override(std::string_view format) {
  auto* chosen = Promo_Override_Of(format);
  return chosen ? chosen->Value() : "";
}

bool QVHouseAds::Set_Promo_Override(std::string_view format, std::string_view value) {
  auto* chosen = Promo_Override_Of(format);
  return chosen && chosen->Store(value);
}

}  // namespace QV
