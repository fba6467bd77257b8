/*
 * Holds the mediation defaults: mode "off" and a share of 0, though the four format switches start
 * on.
 */
#pragma once
#include <string>

#include "policy/rules/shipped.h"

namespace QV::Policy {

// Ad mediation, and a unit for each format.
struct MediationCore {
  std::string mediation_mode = "off";
  int mediation_percent = 0;
  bool mediation_interstitial = true;
  bool mediation_rewarded = true;
  bool mediation_banner = true;
  bool mediation_app_open = true;
  // One unit for each platform and format, 2 times 4, so a new format needs a switch and two
  // units.
  std::string mediation_unit_ios_interstitial;
  std::string mediation_unit_ios_rewarded;
  std::string mediation_unit_ios_banner;
  std::string mediation_unit_ios_app_open;
  std::string mediation_unit_android_interstitial;
  std::string mediation_unit_android_rewarded;
  std::string mediation_unit_android_banner;
  std::string mediation_unit_android_app_open;
};

}  // namespace QV::Policy
