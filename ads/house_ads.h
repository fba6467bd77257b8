#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "core/component.h"
#include "core/launch.h"

namespace QV {

// What our own ads promote on this platform: pictures under assets/, shown in turn, and the page that a tap opens.
struct HouseCampaign {
  std::vector<std::string> artworks;
  std::string url;
};

// Our own creatives in the ad slots. Formats are "interstitial", "banner" and "app_open". A slot whose format has no
// picture stays with the paid ad.
struct QVHouseAds {
  using State = const Ref<QVPreferences>&;

  static inline PerLaunch<bool> full_screen_up;  // a full-screen card covers the game

  static bool Should_Show(State state, std::string_view format, bool paid_ad_ready);
  static bool Replaces(State state, std::string_view format) { return Should_Show(state, format, true); }
  // True when a card comes up; on_closed then runs exactly once.
  static bool Show_Full_Screen(State state, std::string_view format, std::function<void()> on_closed = {});
  static void Show_Banner(State state, bool admin_preview = false);
  static void Hide_Banner();
  static void Settle_Launch(State state, std::string_view why);  // until then there is no strip of ours
  static bool Banner_Held_For_Launch();

  static HouseCampaign& Campaign(std::string_view format);
  static std::string Creative_For(std::string_view format);  // "campaign", or "" without art
  static std::string Promo_For(State state, std::string_view format);
  static std::string Mode_For(State state, std::string_view format);  // "always", "nofill" or "house_only"
  static int Next_Creative_Turn();                                    // one count for all formats, from a random start
  static void Log(State state, std::string_view format, std::string_view action, std::string_view creative);

  // --- a tester's overrides; the setters answer whether they were allowed
  static bool Override_Allowed();
  static std::string Override();           // "house": no paid ad
  static std::string Creative_Override();  // "blank": a card without art
  static std::string Promo_Override(std::string_view format);
  static bool Set_Override(std::string_view value);
  static bool Set_Creative_Override(std::string_view value);
  static bool Set_Promo_Override(std::string_view format, std::string_view value);
};

}  // namespace QV
