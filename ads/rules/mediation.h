#pragma once
#include <string>
#include <string_view>

namespace QV::Policy {

struct MediationCore;

// Whether other networks bid for the ads of this install, and with which units. Formats are "interstitial", "rewarded",
// "banner" and "app_open".
struct Mediation {
  struct Decision {
    std::string Mode = "off", Arm;  // "bidding" or "control"
    int Bucket = -1;
    bool InitAdapters = false, UseBiddingUnits = false;

    std::string Label() const { return Mode == "off" ? Mode : Mode + "_" + Arm; }
  };
  static Decision Decide(const MediationCore& core, std::string_view install_id, bool ios);
  static std::string UnitFor(const MediationCore& core, const Decision& decision, std::string_view format, bool ios,
                             std::string_view usual);

  static std::string NormaliseMode(std::string_view mode);  // "off", "shadow" or "live"
  static bool ValidUnitId(std::string_view unit);
};

}  // namespace QV::Policy
