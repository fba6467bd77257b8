#include "ads/house_ads.h"

#include "admin/admin_testing_view.h"
#include "admin/page.h"
#include "admin/player_state.h"
#include "admin/tester_choice.h"
#include "ads/rules/house_ads.h"
#include "base/numbers.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/secure_prefs.h"
#include "policy/rules/core_policy.h"
#include "progress/days.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

using Policy::HouseAds, Policy::HouseAdsCreativeOverride, Policy::HouseAdsOverride, Policy::HouseAdsPromoOverride;
using Policy::Text;

constexpr int HouseTestPlayDays = 9, HouseTestFailCount = 101;

std::string On_Or_Off(bool on) { return on ? "on" : "off"; }

// Ads need a player with some history: makes one, so that ours come too.
std::string Prime_House_Ads_Test_State(const Ref<QVPreferences>& state) {
  if (!state) return "";
  try {
    if (state->stored_play_dates_count < HouseTestPlayDays)
      ZSecurePrefs::SetString("played_dates", PlayerState::PlayedDates(HouseTestPlayDays));
    ZSecurePrefs::SetInt("fail_count", HouseTestFailCount);
    for (const char* key : {"app_open_ads_today", "app_open_ad_day", "app_open_last_shown_utc"})
      ZSecurePrefs::DeleteKey(key);
    ZSecurePrefs::Save();
    state->fail_count = HouseTestFailCount;
    return " Test state: " + Text(QVDays::Get_Total_Play_Dates(state)) + " play days, " + Text(HouseTestFailCount) +
           " fails on L" + Text(state->current_level) + ".";
  } catch (const std::exception& e) {
    QVReliability::Report("QVAdminTestingView.Prime_House_Ads_Test_State", e);
    return " (Could not save the test state - see the console.)";
  }
}

}  // namespace

void QVAdminTestingView::Draw_House_Ads_Card(Page& page, const Menu&) {
  const Policy::CorePolicy& core = Core();
  const bool allowed = QVHouseAds::Override_Allowed();
  const TesterChoice mode{"house ads",
                          HouseAdsOverride::Choices,
                          allowed,
                          QVHouseAds::Override(),
                          HouseAdsOverride::Label,
                          QVHouseAds::Set_Override,
                          [this](std::string_view value) {
                            return "House ads: " + std::string(HouseAdsOverride::Label(value)) +
                                   ". Interstitial, banner and app-open follow it at the live ads' own frequency." +
                                   (value == "house" ? Prime_House_Ads_Test_State(qvP) : "");
                          }};
  const TesterChoice creative{"the creative",
                              HouseAdsCreativeOverride::Choices,
                              allowed,
                              QVHouseAds::Creative_Override(),
                              HouseAdsCreativeOverride::Label,
                              QVHouseAds::Set_Creative_Override,
                              [](std::string_view value) {
                                return "House ad creative: " + std::string(HouseAdsCreativeOverride::Label(value)) +
                                       ". The next house ad (and a banner on screen now) uses it.";
                              }};
  const auto test = [&](const char* label, std::function<std::string()> act) {
    return PanelButton{label, [=, this] {
                         if (allowed) status = act();
                       }};
  };
  // The panel would cover it.
  const auto preview = [this](const char* format, const char* shown) {
    return [=, this] {
      peeking = QVHouseAds::Show_Full_Screen(qvP, format);
      return peeking ? shown : "Could not show it - see the console.";
    };
  };
  page.Card();
  page.Reading("mode", mode.Shown());
  page.Reading("remote", "house_ads_enabled " + On_Off(core.house_ads_enabled) + "  -  inter " +
                             On_Or_Off(core.house_ads_interstitial) + ", banner " + On_Or_Off(core.house_ads_banner) +
                             ", app-open " + On_Or_Off(core.house_ads_app_open));
  const auto when = [&](const char* format) { return std::string(HouseAds::ModeFor(&core, format)); };
  page.Reading("remote when",
               "inter " + when("interstitial") + ", banner " + when("banner") + ", app-open " + when("app_open"));
  Draw_Choice(page, mode);
  page.Reading("creative", creative.Shown() + (!allowed ? ""
                                               : HouseAdsCreativeOverride::UsesCampaign(creative.current)
                                                   ? "  -  the campaign's own art and link (iOS)"
                                                   : "  -  white card, no art, no link"));
  Draw_Choice(page, creative);
  Draw_House_Promo_Row(page, "interstitial", "INTER");
  Draw_House_Promo_Row(page, "banner", "BANNER");
  Draw_House_Promo_Row(page, "app_open", "APP-OPEN");
  page.Buttons({test("PREVIEW INTER", preview("interstitial", "House interstitial shown.")),
                test("PREVIEW APP-OPEN", preview("app_open", "House app-open shown."))});
  page.Buttons({test("BANNER ON",
                     [this] {
                       QVHouseAds::Show_Banner(qvP, true);
                       return "House banner on (BANNER OFF, or a paid banner loading in NORMAL mode, hides it).";
                     }),
                test("BANNER OFF", [] {
                  QVHouseAds::Hide_Banner();
                  return "House banner off.";
                })});
  page.Note(
      "REAL shows each format’s promotion. CAMPAIGN is the app campaign: its art lies in the house-ads creatives of "
      "each format (interstitial, banner, app-open) under artworks_ios / artworks_android and url_ios / url_android, "
      "iOS only. AUTO follows core_v1.house_ads_promo_<format>. BLANK shows the white test card. House ads are iOS "
      "only until house_ads_android is on. Editor and development builds, or AdminPanel.ManualOn.");
  page.End_Card();
}

void QVAdminTestingView::Draw_House_Promo_Row(Page& page, const char* format, const std::string& name) {
  const std::string creative = QVHouseAds::Creative_For(format);
  page.Reading(Policy::Lower(name), "promo " + QVHouseAds::Promo_For(qvP, format) + " (remote " +
                                        std::string(HouseAds::PromoFor(&Core(), format)) + ") - shows " +
                                        (creative.empty() ? "nothing (no art here)" : creative));
  Draw_Choice(page, {"the promo", HouseAdsPromoOverride::Choices, QVHouseAds::Override_Allowed(),
                     QVHouseAds::Promo_Override(format), HouseAdsPromoOverride::Label,
                     [format](std::string_view value) { return QVHouseAds::Set_Promo_Override(format, value); },
                     [name](std::string_view value) {
                       return name + " house ad promo: " + std::string(HouseAdsPromoOverride::Label(value)) +
                              ". The next one (and a banner on screen now) uses it.";
                     },
                     name + " ", 42, 13});
}

}  // namespace QV
