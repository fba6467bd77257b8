/*
 * Keeps the defaults for house ads: the general switch is off, while the three formats have their
 * own switches, already on.
 */
#pragma once
#include <string>

#include "policy/rules/shipped.h"

namespace QV::Policy {

// Our own creatives in the slots of paid ads.
struct HouseAdsCore {
  bool house_ads_enabled = false;
  bool house_ads_interstitial = true;
  bool house_ads_banner = true;
  bool house_ads_app_open = true;
  float house_ads_close_seconds = 5;
  float house_ads_app_open_close_seconds = 3;
  bool house_ads_ios = true;
  bool house_ads_android = false;
  bool house_ads_offline = true;
  // These six are free text with no check in this record, so whoever reads them must cope with an
  // unknown word.
  std::string house_ads_promo_interstitial = "campaign";
  std::string house_ads_promo_banner = "campaign";
  std::string house_ads_promo_app_open = "campaign";
  std::string house_ads_interstitial_mode = "nofill";
  std::string house_ads_banner_mode = "nofill";
  std::string house_ads_app_open_mode = "nofill";
};

}  // namespace QV::Policy
