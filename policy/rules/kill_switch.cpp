#include "policy/rules/kill_switch.h"

#include <algorithm>
#include <array>

#include "policy/rules/field.h"

namespace QV::Policy {
namespace {

struct Switch {
  std::string_view name;
  std::string_view governs;
  bool KillSwitchPolicies::*on;
};

constexpr std::array kSwitches = {
    Switch{"ads_interstitial", "ads_interstitial_v1", &KillSwitchPolicies::ads_interstitial},
    Switch{"ads_banner", "ads_banner_v1", &KillSwitchPolicies::ads_banner},
    Switch{"ads_app_open", "ads_app_open_v1", &KillSwitchPolicies::ads_app_open},
    Switch{"ads_rewarded", "ads_rewarded_v1", &KillSwitchPolicies::ads_rewarded},
    Switch{"ads_consent", "ads_consent_v1", &KillSwitchPolicies::ads_consent},
    Switch{"wall_mode", "wall_mode_v1", &KillSwitchPolicies::wall_mode},
    Switch{"iap_skip", "iap_skip_v1", &KillSwitchPolicies::iap_skip},
    Switch{"promo", "promo_policy_v1", &KillSwitchPolicies::promo},
    Switch{"retention_streak", "retention_streak_v1", &KillSwitchPolicies::retention_streak},
    Switch{"retention_notif", "retention_notif_v1", &KillSwitchPolicies::retention_notif},
    Switch{"xp", "xp_v1", &KillSwitchPolicies::xp},
    Switch{"share", "share_v1", &KillSwitchPolicies::share},
    Switch{"algo_comeback_grant", KillSwitch::AlgoComebackGrant, &KillSwitchPolicies::algo_comeback_grant},
    Switch{"algo_rewarded_skip", KillSwitch::AlgoRewardedSkip, &KillSwitchPolicies::algo_rewarded_skip},
    Switch{"algo_promo_select", KillSwitch::AlgoPromoSelect, &KillSwitchPolicies::algo_promo_select},
    Switch{"algo_interstitial_timing", KillSwitch::AlgoInterstitialTiming,
           &KillSwitchPolicies::algo_interstitial_timing},
    Switch{"algo_reminder_hour", KillSwitch::AlgoReminderHour, &KillSwitchPolicies::algo_reminder_hour},
    Switch{"algo_wall_entry", KillSwitch::AlgoWallEntry, &KillSwitchPolicies::algo_wall_entry},
    Switch{"core", "core_v1", &KillSwitchPolicies::core},
};

constexpr auto kKeys = [] {
  std::array<std::string_view, kSwitches.size()> keys;
  std::ranges::transform(kSwitches, keys.begin(), &Switch::governs);
  return keys;
}();

}  // namespace

std::span<const std::string_view> KillSwitch::RegisteredKeys() { return kKeys; }
std::span<const std::string_view> KillSwitch::AlgorithmKeys() { return std::span(kKeys).subspan(12, 6); }

bool KillSwitch::Allows(std::string_view key) const {
  const auto found = std::ranges::find(kSwitches, key, &Switch::governs);
  return master_enabled && (found == kSwitches.end() || policies.*found->on);
}

void KillSwitchPolicies::Fields(FieldVisitor& v) {
  for (const Switch& each : kSwitches) v.Field(each.name, this->*each.on);
}

void KillSwitch::Fields(FieldVisitor& v) {
  FIELD(schema_version);
  FIELD(master_enabled);
  FIELD(policies);
}

}  // namespace QV::Policy
