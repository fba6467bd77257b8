// What the game reads now, and the switches that force its ads and offers.
#include "admin/admin_testing_view.h"
#include "admin/forced.h"
#include "admin/page.h"
#include "ads/advertising_manager.h"
#include "ads/banner_ads.h"
#include "ads/google_ads_manager.h"
#include "base/numbers.h"
#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "engine/guard.h"
#include "engine/scenes.h"
#include "progress/days.h"

namespace QV {
namespace {

using Policy::Text;

// Stands in for a number when there is no player, so that a missing state isn't mistaken for 0.
constexpr const char* kNoState = "—";
// The fixed size has no row in kForcings: it is flipped by a button on the collapsible banner's
// card.
constexpr const char *kCollapsible = "force_collapsible_banner", *kFixedSize = "force_collapsible_fixed_size";

// Asking for it requests one.
std::string Rewarded_State_Text(const Ref<QVPreferences>& state) {
  // A failure inside gives "unknown", so one broken ad object doesn't take the rest of the card
  // with it.
  return engine::Guard("QVAdminTestingView.Rewarded_State_Text", std::string("unknown"), [&]() -> std::string {
    if (!state) return "unknown (no QVPreferences)";
    const auto ads = state->qv_advertising_manager;
    if (!ads) return "unknown (no ad manager)";
    // The order matters: this call comes first because it also asks for a load, which the next
    // answer relies on when it says that one has just been requested.
    if (ads->Return_Rewarded_Loaded()) return "YES — the offer will appear";
    // Tells an enabled feature that is still waiting for an ad from one that is switched off; both
    // would otherwise read as a plain NO.
    if (ads->google_rewarded) return "NO — enabled but nothing filled yet; a load has just been requested";
    return "NO — rewarded is DISABLED (RewardedPolicy.enabled / Remote Config)";
  });
}

// Runs after the switch has been flipped. Turning it on also wipes the day's skip count, so skips
// already used don't get in the way; turning it off leaves the count alone. The manager is
// refreshed both ways, to take up the new setting at once.
void Rewarded_Forced(const Ref<QVPreferences>& state, bool on) {
  if (on)
    for (const char* key : {"rewarded_skips_today", "rewarded_skip_day"}) ZSecurePrefs::DeleteKey(key);
  ZSecurePrefs::Save();
  if (state && state->qv_advertising_manager) state->qv_advertising_manager->Refresh_Rewarded_State();
}

// One switch as data: its key, the texts for both positions and the help. Draw_Tester_Overrides
// makes a card from it, so a plain new switch needs a row in kForcings and no drawing code.
struct Forcing {
  const char *name, *key;
  const char *on, *off;                // on the switch
  const char *turned_on, *turned_off;  // what the panel then says
  const char* help;
  // For a switch whose effect needs more than the stored flag; null when the flag is enough. It
  // gets the new position, not the old one.
  void (*after)(const Ref<QVPreferences>& state, bool on) = nullptr;
};

// The rows are drawn in this order. They must live as long as the program, because the toggles
// keep references to them.
const Forcing kForcings[] = {
    {"Retry-last-dot offer", "force_continue_offer", "FORCED on every fail", "following its gates",
     "Retry-last-dot forcing ON. Fail any level to see the offer. No relaunch needed.",
     "Retry-last-dot forcing OFF. Normal gates apply again.",
     "Forces the SO CLOSE offer on every failure, past the wall, the closeness gate, the spacing and the per-level "
     "caps. Takes effect at once and fakes no ad: without a loaded rewarded ad the offer is withheld."},
    {"Collapsible banner", kCollapsible, "FORCED on the next load", "following its gate",
     "Collapsible banner forced. Use the button below to load one now.", "Collapsible banner following its gate again.",
     "A served collapsible banner arrives expanded and is unmistakable. In the product it shows in the menu only and "
     "is swapped back to a plain strip when it reaches the game scene, except while this switch is on.\n\nThe BANNER "
     "lines of the tester log read, in order: \"FAILED\" (nothing filled), \"collapsible_probe=False why=...\" "
     "(stopped before the gate, naming the precondition), \"collapsible=\" (asked for) and \"collapsible_served=\" "
     "(what arrived).\n\nThe editor never shows one. While the ad inventory reads TEST ads no collapsible creative can "
     "arrive: arm LIVE ads, and look without tapping."},
    {"App-open daily cap", "force_app_open_ads", "IGNORED", "honoured", "App-open cap ignored. Cold-launch to see one.",
     "App-open cap honoured again.",
     "The cap is three a day and it is counted in device prefs, so once it is spent the only ways back are local "
     "midnight or a reinstall — and a reinstall destroys the play history the placement's own gates need."},
    {"Rewarded ads", "force_rewarded_ads", "FORCED ON locally", "following Remote Config",
     "Rewarded ads FORCED ON locally. A fill has been requested — watch 'rewarded ad loaded' above flip to YES.",
     "Rewarded ads following Remote Config again.",
     "Remote configuration is fetched at most every 12 hours unless DEBUG_MODE is on, so publishing ads_rewarded_v1 "
     "with enabled:true can take half a day to arrive. This forces the feature on locally, so that real rewarded ads "
     "load and play. It fakes no ad.",
     Rewarded_Forced}};

}  // namespace

void QVAdminTestingView::Draw_Live_State_Card(Page& page, const Menu&) {
  const auto state = qvP;
  // Calls the reader only when there is a player, so the readers may use their argument without a
  // check. The day of life goes the same way and shows the dash too, although its reader doesn't
  // use the player.
  const auto number = [&](auto read) { return state ? Text(read(*state)) : std::string(kNoState); };
  // Three answers: "-" without a player, "ON", or the caller's text, which says what the tester
  // will miss.
  const auto heard = [&](bool on, const char* off) { return !state ? "-" : on ? "ON" : off; };
  page.Card();
  page.Heading("LIVE STATE");
  page.Reading("level", number([](QVPreferences& p) { return p.current_level; }));
  page.Reading("fails on this level", number([](QVPreferences& p) { return p.fail_count; }));
  page.Reading("day of life", number([](QVPreferences&) { return QVDays::Since_Install(); }));
  page.Reading("rewarded ad loaded", Rewarded_State_Text(state));
  page.Reading("app-opens today", Text(QVGoogleAdsManager::App_Opens_Today()));
  // The banner's readings need both the ads manager and its banner. Where either is missing, as in
  // a scene without ads, the lines are left out and the rest of the card is drawn.
  if (const auto ads = state ? state->qv_google_ads_manager : nullptr; ads && ads->banner) {
    page.Reading("collapsible", ads->banner->Collapsible_Status);
    page.Reading("last served", ads->banner->Collapsible_Age());
    page.Reading("banner size", ads->banner->Banner_Geometry);
    page.Reading("ad inventory", ads->Test_Devices_Registered ? "TEST ads (device registered)" : "LIVE ads");
  }
  page.Reading("scene", engine::Scenes::Current());
  // The argument is worked out before "heard" runs, so it needs a null check of its own.
  page.Reading("sound_on", heard(state && state->sound_on, "OFF - no tap sound"));
  page.Reading("vibrate_on", heard(state && state->vibrate_on, "OFF - no tap haptic"));
  page.End_Card(4);
}

void QVAdminTestingView::Draw_Banner_Buttons(Page& page) {
  const auto ads = qvP ? qvP->qv_google_ads_manager : nullptr;
  // Both are read while drawing and choose the captions below, so a caption tells the present
  // position and not what a press will do.
  const bool fixed = QVTesters::Forced(kFixedSize), test_ads = ads && ads->Test_Devices_Registered;
  page.Item(
      "Request one NOW  (no scene change needed)",
      [this, ads] {
        if (ads) ads->banner->Force_Collapsible_Banner_Now();
        status = ads ? "Requested. Watch the 'collapsible' line in LIVE STATE above — it names exactly how far it got."
                     : "No ads manager in this scene.";
      },
      46);
  page.Item(
      test_ads ? "Serve LIVE ads this session  (needed to see one)" : "LIVE ads armed for this session",
      [this, ads] {
        if (ads) ads->Serve_Real_Ads_This_Session();
        status =
            "LIVE inventory armed. !! LOOK, DO NOT TAP — clicking your own live ad is invalid traffic. A relaunch "
            "restores test ads.";
      },
      46);
  page.Item(
      fixed ? "Banner size: FIXED 320x50  (Google's sample)" : "Banner size: ADAPTIVE  (what we ship)",
      [this] {
        // Flip returns the position after the change: true means that the fixed size has just been
        // armed. The size applies to a later request, which is why both texts ask for one.
        status = Flip(kFixedSize) ? "Fixed 320x50 armed — Google's sample uses this. Request one now."
                                  : "Back to the shipped adaptive size. Request one to compare.";
      },
      46);
  page.Item(
      "Test Menu_Tap  (tap sound + haptic)",
      [this] {
        if (qvP) qvP->Menu_Tap();
        // With either toggle on, silence points to the clip or the haptic plugin. With both off
        // the tap can't produce anything, so the tester is sent to the menu first.
        status =
            qvP && (qvP->sound_on || qvP->vibrate_on)
                ? "Menu_Tap fired. Nothing? Then the clip or the haptic plugin is at fault, not the button."
                : "Menu_Tap fired, but BOTH toggles are off - it cannot produce anything. Turn them on in the menu "
                  "first.";
      },
      46);
  page.Item(
      "Open Google's Ad Inspector",
      [this, ads] {
        if (ads) ads->Open_Ad_Inspector();
        status = "Ad Inspector open — it names the test-device state and which network filled the last request.";
      },
      46);
}

void QVAdminTestingView::Draw_Tester_Overrides(Page& page, const Menu&) {
  for (const Forcing& forcing : kForcings) {
    // Read again whenever the cards are drawn, so a switch changed elsewhere shows its true
    // position.
    const bool on = QVTesters::Forced(forcing.key);
    page.Card();
    // Holds the row by reference, which works because kForcings is static; a row built inside this
    // function would be gone by the time of the press.
    page.Toggle(forcing.name, on ? forcing.on : forcing.off, on, [this, &forcing] {
      // The new position comes from Flip and not from "on", which was read when the card was
      // drawn. The follow-up runs after it, so it finds the changed flag.
      const bool now = Flip(forcing.key);
      if (forcing.after) forcing.after(qvP, now);
      status = now ? forcing.turned_on : forcing.turned_off;
    });
    // Compares pointers, not text. It holds because the row was filled from the same constant; a
    // row that spelled the key out as its own literal might not match and would lose its buttons.
    if (forcing.key == kCollapsible) Draw_Banner_Buttons(page);
    page.Note(forcing.help);
    page.End_Card(4);
  }
}

}  // namespace QV
