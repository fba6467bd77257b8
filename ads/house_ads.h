#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "core/component.h"
#include "core/launch.h"

namespace QV {

// Our own creatives in the ad slots. Formats are "interstitial", "banner" and "app_open". A slot whose format has no
// template stays with the paid ad.
struct QVHouseAds {
  using State = const Ref<QVPreferences>&;

  static inline PerLaunch<bool> full_screen_up;  // a full-screen card covers the game

  static bool Should_Show(State state, std::string_view format, bool paid_ad_ready);
  static bool Replaces(State state, std::string_view format) { return Should_Show(state, format, true); }
  // True when a card comes up; on_closed then runs exactly once.
  static bool Show_Full_Screen(State state, std::string_view format, std::function<void()> on_closed = {});
  static void Show_Banner(State state, bool admin_preview = false);
  static void Hide_Banner();
  static void Settle_Launch(State state, std::string_view why);

  // --- a tester's overrides; the setters answer whether they were allowed
  static bool Override_Allowed();
  static std::string Override();
  static std::string Creative_Override();
  static std::string Promo_Override(std::string_view format);
  static bool Set_Override(std::string_view value);
  static bool Set_Creative_Override(std::string_view value);
  static bool Set_Promo_Override(std::string_view format, std::string_view value);
  static std::string Creative_For(State state, std::string_view format);  // "campaign", or "" without art
  static std::string Promo_For(State state, std::string_view format);
};

}  // namespace QV
