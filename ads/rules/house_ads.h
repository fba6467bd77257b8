#pragma once
#include <array>
#include <string_view>

namespace QV::Policy {

struct CorePolicy;
struct HouseAdsCore;

// Our own creatives in the slots of paid ads. Formats are "interstitial", "banner" and "app_open"; a mode is "always"
// (also over a ready paid ad) or "nofill" (only without one).
struct HouseAds {
  static constexpr std::array<std::string_view, 3> Formats{"interstitial", "banner", "app_open"};
  static constexpr float LaunchHoldSeconds = 45;

  struct Slot {
    std::string_view Format = {};
    bool PaidAdReady = false, Midnight = false, Online = true;
    std::string_view Override = {};  // a tester's
    bool OverridesAllowed = false;
  };
  static bool ShouldShow(const CorePolicy* core, const Slot& slot);
  static bool HouseOnly(std::string_view override_value, bool overrides_allowed);
  static bool PlatformOn(const HouseAdsCore* core, bool ios);
  static bool FormatOn(const HouseAdsCore* core, std::string_view format);

  static std::string_view NormaliseMode(std::string_view mode) { return mode == "always" ? "always" : "nofill"; }
  static std::string_view ModeFor(const HouseAdsCore* core, std::string_view format);
  // Asleep: this is the only promotion there is.
  static std::string_view NormalisePromo(std::string_view) { return "campaign"; }
  static std::string_view PromoFor(const HouseAdsCore* core, std::string_view format);

  static float CloseAfterSeconds(const HouseAdsCore* core, std::string_view format);
  static int CountdownLabel(float seconds_left);
  static bool BannerHeldForLaunch(bool launch_settled, float seconds_since_start) {
    return !launch_settled && seconds_since_start < LaunchHoldSeconds;
  }

  static int CreativeIndex(int count, int turn);                                                  // -1 without artwork
  static std::string_view Creative(bool campaign_art) { return campaign_art ? "campaign" : ""; }  // empty: a blank card
};

// A tester's choices; an empty one changes nothing.
struct HouseAdsOverride {
  static constexpr std::array<std::string_view, 2> Choices{"", "house"};
  static std::string_view Normalise(std::string_view value) { return value == "house" ? value : ""; }
  static std::string_view Label(std::string_view value) { return value == "house" ? "HOUSE ADS ONLY" : "NORMAL ADS"; }
};

struct HouseAdsCreativeOverride {
  static constexpr std::array<std::string_view, 2> Choices{"", "blank"};
  static std::string_view Normalise(std::string_view value) { return value == "blank" ? value : ""; }
  static bool UsesCampaign(std::string_view value) { return value != "blank"; }
  static std::string_view Label(std::string_view value) {
    return UsesCampaign(value) ? "REAL HOUSE ADS" : "BLANK TEST ADS";
  }
};

struct HouseAdsPromoOverride {
  static constexpr std::array<std::string_view, 2> Choices{"", "campaign"};
  static std::string_view Normalise(std::string_view value) { return value == "campaign" ? value : ""; }
  static std::string_view Label(std::string_view value) { return value == "campaign" ? "CAMPAIGN" : "AUTO"; }
};

}  // namespace QV::Policy
