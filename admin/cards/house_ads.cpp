/*
 * Draws the tester card for the game's own ads: it forces them on or off, picks their creative and
 * the promotion of three formats, and previews them. The choices are built afresh from what
 * QVHouseAds holds whenever the card is drawn, and Draw_Choice shows them. Remote values are
 * displayed beside them and not changed. Forcing house ads also writes test history into the
 * player's save and into the running state. The preview and banner buttons bypass the choices and
 * call QVHouseAds directly, leaving their result in the panel's status.
 */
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
  // Without a player nothing is written, and the empty text adds nothing to the caller's message.
  if (!state) return "";
  try {
    // A history that is long enough is kept: a player with 12 play days keeps them, one with 4
    // gets 9 made-up dates.
    if (state->stored_play_dates_count < HouseTestPlayDays)
      ZSecurePrefs::SetString("played_dates", PlayerState::PlayedDates(HouseTestPlayDays));
    // Unlike the dates, the fail count is replaced whatever it was, so 300 becomes 101 too.
    ZSecurePrefs::SetInt("fail_count", HouseTestFailCount);
    // Clears today's record of app-open ads, so that ads seen earlier in the day don't count
    // against the test.
    for (const char* key : {"app_open_ads_today", "app_open_ad_day", "app_open_last_shown_utc"})
      ZSecurePrefs::DeleteKey(key);
    ZSecurePrefs::Save();
    // The running game holds its own copy of the count, which must match the store. It changes
    // after the save, so a write that throws leaves it as it was.
    state->fail_count = HouseTestFailCount;
    return " Test state: " + Text(QVDays::Get_Total_Play_Dates(state)) + " play days, " + Text(HouseTestFailCount) +
           " fails on L" + Text(state->current_level) + ".";
  } catch (const std::exception& e) {
    // The failure ends here: it is reported, and its text joins the message about the mode, which
    // has its own setter and isn't undone.
    QVReliability::Report("QVAdminTestingView.Prime_House_Ads_Test_State", e);
    return " (Could not save the test state - see the console.)";
  }
}

// The message function does real work: for "house" it also makes the test history, and the text
// shows what was written. It holds a copy of the state reference because it runs on a later press.
TesterChoice Mode_Choice(const Ref<QVPreferences>& state) {
  const auto done = [state](std::string_view value) {
    return "House ads: " + std::string(HouseAdsOverride::Label(value)) +
           ". Interstitial, banner and app-open follow it at the live ads' own frequency." +
           (value == "house" ? Prime_House_Ads_Test_State(state) : "");
  };
  // The members are filled by position: name, choices, whether overrides are allowed, present
  // value, label, setter, message. A new member in TesterChoice must not shift these.
  return {"house ads",
          HouseAdsOverride::Choices,
          QVHouseAds::Override_Allowed(),
          QVHouseAds::Override(),
          HouseAdsOverride::Label,
          QVHouseAds::Set_Override,
          done};
}

TesterChoice Creative_Choice() {
  const auto done = [](std::string_view value) {
    return "House ad creative: " + std::string(HouseAdsCreativeOverride::Label(value)) +
           ". The next house ad (and a banner on screen now) uses it.";
  };
  return {"the creative",
          HouseAdsCreativeOverride::Choices,
          QVHouseAds::Override_Allowed(),
          QVHouseAds::Creative_Override(),
          HouseAdsCreativeOverride::Label,
          QVHouseAds::Set_Creative_Override,
          done};
}

std::string Creative_Reading(const TesterChoice& creative) {
  // Where overrides aren't allowed there is no forced creative to describe, so the remark about
  // art and link is left out.
  if (!creative.allowed) return creative.Shown();
  return creative.Shown() + (HouseAdsCreativeOverride::UsesCampaign(creative.current)
                                 ? "  -  the campaign's own art and link (iOS)"
                                 : "  -  white card, no art, no link");
}

void Add_Remote_Readings(PanelPage& page, const Policy::CorePolicy& core) {
  // ModeFor's answer is made into a string because the readings below join it to other text with
  // +.
  const auto when = [&](const char* format) { return std::string(HouseAds::ModeFor(&core, format)); };
  page.Reading("remote", "house_ads_enabled " + On_Off(core.house_ads_enabled) + "  -  inter " +
                             On_Or_Off(core.house_ads_interstitial) + ", banner " + On_Or_Off(core.house_ads_banner) +
                             ", app-open " + On_Or_Off(core.house_ads_app_open));
  page.Reading("remote when",
               "inter " + when("interstitial") + ", banner " + when("banner") + ", app-open " + when("app_open"));
}

}  // namespace

void QVAdminTestingView::Draw_House_Ads_Card(Page& page, const Menu&) {
  // Both choices are built before anything is drawn, so a reading and the buttons under it show
  // the same value.
  const TesterChoice mode = Mode_Choice(qvP), creative = Creative_Choice();
  page.Card();
  page.Reading("mode", mode.Shown());
  Add_Remote_Readings(page, Core());
  Draw_Choice(page, mode);
  page.Reading("creative", Creative_Reading(creative));
  Draw_Choice(page, creative);
  Draw_House_Promo_Row(page, "interstitial", "INTER");
  Draw_House_Promo_Row(page, "banner", "BANNER");
  Draw_House_Promo_Row(page, "app_open", "APP-OPEN");
  Draw_House_Ad_Buttons(page);
  page.Note(
      "REAL shows each format’s promotion. CAMPAIGN is the app campaign: its art lies in the house-ads creatives of "
      "each format (interstitial, banner, app-open) under artworks_ios / artworks_android and url_ios / url_android, "
      "iOS only. AUTO follows core_v1.house_ads_promo_<format>. BLANK shows the white test card. House ads are iOS "
      "only until house_ads_android is on. Editor and development builds, or AdminPanel.ManualOn.");
  page.End_Card();
}

// Two helpers build the four buttons: "button" adds the permission check and stores the returned
// text in the status, and "preview" adds the full-screen call on top of it.
void QVAdminTestingView::Draw_House_Ad_Buttons(Page& page) {
  const auto button = [this](const char* label, std::function<std::string()> act) {
    return PanelButton{label, [this, act] {
                         // Checked at the press and not when drawn. If overrides aren't allowed,
                         // the action doesn't run and the old status stays.
                         if (QVHouseAds::Override_Allowed()) status = act();
                       }};
  };
  const auto preview = [&](const char* label, const char* format, const char* shown) {
    return button(label, [=, this] {
      // The result decides whether the panel folds: if the ad was shown the panel gets out of its
      // way, and if not it stays open so that the failure can be read.
      peeking = QVHouseAds::Show_Full_Screen(qvP, format);  // the panel would cover it
      return peeking ? shown : "Could not show it - see the console.";
    });
  };
  const auto show_banner = [this] {
    QVHouseAds::Show_Banner(qvP, true);
    return "House banner on (BANNER OFF, or a paid banner loading in NORMAL mode, hides it).";
  };
  const auto hide_banner = [] {
    QVHouseAds::Hide_Banner();
    return "House banner off.";
  };
  page.Buttons({preview("PREVIEW INTER", "interstitial", "House interstitial shown."),
                preview("PREVIEW APP-OPEN", "app_open", "House app-open shown.")});
  page.Buttons({button("BANNER ON", show_banner), button("BANNER OFF", hide_banner)});
}

void QVAdminTestingView::Draw_House_Promo_Row(Page& page, const char* format, const std::string& name) {
  // An empty name means that this format has no creative to show on this device; the reading says
  // so instead of ending in a blank.
  const std::string creative = QVHouseAds::Creative_For(format);
  // Puts the promotion in force next to the remote one, so a local override can be told from the
  // remote setting.
  page.Reading(Policy::Lower(name), "promo " + QVHouseAds::Promo_For(qvP, format) + " (remote " +
                                        std::string(HouseAds::PromoFor(&Core(), format)) + ") - shows " +
                                        (creative.empty() ? "nothing (no art here)" : creative));
  // The override is kept per format, so the setter binds the format to the value. The name is
  // copied into the message function: callers pass a literal, and the string made from it is gone
  // when the row has been drawn. The format is held as a bare pointer, which must outlive the
  // press, as a literal does.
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
