/*
 * Decides whether one of our own ads fills a slot, and reads the settings for it. A table ties
 * each format's name to its members of the record, so ShouldShow and the getters share one lookup
 * and treat an unknown format alike. Modes and promotions pass through a normaliser before they
 * leave.
 */
#include "ads/rules/house_ads.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "base/numbers.h"
#include "policy/rules/core_policy.h"

namespace QV::Policy {
namespace {

// Pointers to members, resolved against whichever record OrShipped gives at the time of the call.
struct FormatFields {
  std::string_view format;
  bool HouseAdsCore::*on;
  std::string HouseAdsCore::*mode;
  std::string HouseAdsCore::*promo;
  float HouseAdsCore::*close_seconds;  // none: it has no close button that waits
};
constexpr FormatFields kFormats[] = {
    {"interstitial", &HouseAdsCore::house_ads_interstitial, &HouseAdsCore::house_ads_interstitial_mode,
     &HouseAdsCore::house_ads_promo_interstitial, &HouseAdsCore::house_ads_close_seconds},
    {"banner", &HouseAdsCore::house_ads_banner, &HouseAdsCore::house_ads_banner_mode,
     &HouseAdsCore::house_ads_promo_banner, nullptr},
    {"app_open", &HouseAdsCore::house_ads_app_open, &HouseAdsCore::house_ads_app_open_mode,
     &HouseAdsCore::house_ads_promo_app_open, &HouseAdsCore::house_ads_app_open_close_seconds},
};

// Null for an unknown format, which each caller has to test.
const FormatFields* FieldsOf(std::string_view format) {
  const auto* found = std::ranges::find(kFormats, format, &FormatFields::format);
  return found == std::end(kFormats) ? nullptr : found;
}

}  // namespace

bool HouseAds::ShouldShow(const CorePolicy* core, const Slot& slot) {
  // Ahead of the tester's override, which therefore can't fill these slots.
  if (!FieldsOf(slot.Format) || slot.Midnight) return false;
  // Skips the switches, the connection and a ready paid ad.
  if (HouseOnly(slot.Override, slot.OverridesAllowed)) return true;
  const CorePolicy& record = OrShipped(core);
  return record.enabled && record.house_ads_enabled && FormatOn(core, slot.Format) &&
         (slot.Online || record.house_ads_offline) && (!slot.PaidAdReady || ModeFor(core, slot.Format) == "always");
}

bool HouseAds::HouseOnly(std::string_view override_value, bool overrides_allowed) {
  return overrides_allowed && HouseAdsOverride::Normalise(override_value) == "house";
}

bool HouseAds::PlatformOn(const HouseAdsCore* core, bool ios) {
  return ios ? OrShipped(core).house_ads_ios : OrShipped(core).house_ads_android;
}

bool HouseAds::FormatOn(const HouseAdsCore* core, std::string_view format) {
  const FormatFields* fields = FieldsOf(format);
  return fields && OrShipped(core).*fields->on;
}

std::string_view HouseAds::ModeFor(const HouseAdsCore* core, std::string_view format) {
  const FormatFields* fields = FieldsOf(format);
  // An unknown format reads as "nofill". The normaliser returns literals, so the view doesn't
  // depend on the record's lifetime.
  return NormaliseMode(fields ? std::string_view(OrShipped(core).*fields->mode) : "");
}

std::string_view HouseAds::PromoFor(const HouseAdsCore* core, std::string_view format) {
  const FormatFields* fields = FieldsOf(format);
  return NormalisePromo(fields ? std::string_view(OrShipped(core).*fields->promo) : "");
}

float HouseAds::CloseAfterSeconds(const HouseAdsCore* core, std::string_view format) {
  const FormatFields* fields = FieldsOf(format);
  // A banner, an unknown format and a negative setting all give 0.
  return fields && fields->close_seconds ? std::max(0.f, OrShipped(core).*fields->close_seconds) : 0;
}

int HouseAds::CountdownLabel(float seconds_left) {
  // Rounded up, so 2.1 seconds show as 3, and 0 appears at the end alone.
  return seconds_left > 0 ? static_cast<int>(std::ceil(seconds_left)) : 0;
}

// The test keeps a divisor of 0 from FloorMod.
int HouseAds::CreativeIndex(int count, int turn) { return count < 1 ? -1 : FloorMod(turn, count); }

}  // namespace QV::Policy
