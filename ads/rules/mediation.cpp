/*
 * Decides whether an install uses bidding ad units and which unit each format gets. Callers take a
 * Decision from Decide first and then hand it to UnitFor with the same core, along with the usual
 * unit to fall back on. Both go through BiddingUnit, so a format that is switched off or has a
 * malformed unit keeps its usual one. Nothing is remembered between calls.
 */
#include "ads/rules/mediation.h"

#include <algorithm>

#include "base/numbers.h"
#include "policy/rules/core/mediation.h"
#include "policy/rules/experiments.h"

namespace QV::Policy {
namespace {

struct FormatUnits {
  std::string_view name;
  bool MediationCore::*on;
  std::string MediationCore::*ios, MediationCore::*android;
};
// Decide and UnitFor both search this table, so a row added here takes part in both.
constexpr FormatUnits kUnits[] = {
    {"interstitial", &MediationCore::mediation_interstitial, &MediationCore::mediation_unit_ios_interstitial,
     &MediationCore::mediation_unit_android_interstitial},
    {"rewarded", &MediationCore::mediation_rewarded, &MediationCore::mediation_unit_ios_rewarded,
     &MediationCore::mediation_unit_android_rewarded},
    {"banner", &MediationCore::mediation_banner, &MediationCore::mediation_unit_ios_banner,
     &MediationCore::mediation_unit_android_banner},
    {"app_open", &MediationCore::mediation_app_open, &MediationCore::mediation_unit_ios_app_open,
     &MediationCore::mediation_unit_android_app_open}};

// Of a format that is switched on; "" otherwise.
std::string_view BiddingUnit(const MediationCore& core, const FormatUnits& format, bool ios) {
  // The returned view points into core, which has to outlive it.
  const std::string& unit = core.*(ios ? format.ios : format.android);
  return core.*format.on && Mediation::ValidUnitId(unit) ? unit : std::string_view();
}

}  // namespace

Mediation::Decision Mediation::Decide(const MediationCore& core, std::string_view install_id, bool ios) {
  const std::string mode = NormaliseMode(core.mediation_mode);
  // Without an install id there is nothing to draw a bucket from, so the default Decision goes
  // out: "off", bucket -1.
  if (mode == "off" || install_id.empty()) return {};
  const int bucket = Experiments::Bucket(install_id, "mediation718");
  const bool in_arm = Experiments::InTreatment(bucket, core.mediation_percent);
  // Shadow mode still reports arm and bucket, but only live mode with a usable unit for this
  // platform turns bidding on.
  const bool bids = in_arm && mode == "live" && std::ranges::any_of(kUnits, [&](const FormatUnits& format) {
                      return !BiddingUnit(core, format, ios).empty();
                    });
  return {mode, in_arm ? "bidding" : "control", bucket, bids, bids};
}

std::string Mediation::UnitFor(const MediationCore& core, const Decision& decision, std::string_view format, bool ios,
                               std::string_view usual) {
  const auto known = std::ranges::find(kUnits, format, &FormatUnits::name);
  if (!decision.UseBiddingUnits || known == std::end(kUnits)) return std::string(usual);
  // UseBiddingUnits promises a unit for some format, not for this one, hence the second check.
  const auto unit = BiddingUnit(core, *known, ios);
  return std::string(unit.empty() ? usual : unit);
}

std::string Mediation::NormaliseMode(std::string_view mode) {
  const std::string read = Lower(Trim(mode));
  return read == "shadow" || read == "live" ? read : "off";
}

bool Mediation::ValidUnitId(std::string_view unit) {
  constexpr std::string_view prefix = "ca-app-pub-";
  if (!unit.starts_with(prefix)) return false;
  unit.remove_prefix(prefix.size());
  // The size test comes first because front() and back() must not be called on an empty view.
  // "ca-app-pub-1/2" is the shortest form accepted.
  return unit.size() > 2 && unit.front() != '/' && unit.back() != '/' && std::ranges::count(unit, '/') == 1 &&
         std::ranges::all_of(unit, [](char c) { return c == '/' || IsDigit(c); });
}

}  // namespace QV::Policy
