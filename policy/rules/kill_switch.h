#pragma once
#include <span>

#include "policy/rules/policy_base.h"

namespace QV::Policy {

// One switch for each record and each decision algorithm.
struct KillSwitchPolicies : JsonRecord {
  bool ads_interstitial = true;
  bool ads_banner = true;
  bool ads_app_open = true;
  bool ads_rewarded = true;
  bool ads_consent = true;
  bool wall_mode = true;
  bool iap_skip = true;
  bool promo = true;
  bool retention_streak = true;
  bool retention_notif = true;
  bool xp = true;
  bool share = true;
  bool algo_comeback_grant = true;
  bool algo_rewarded_skip = true;
  bool algo_promo_select = true;
  bool algo_interstitial_timing = true;
  bool algo_reminder_hour = true;
  bool algo_wall_entry = true;
  bool core = true;

  void Fields(FieldVisitor& visitor) override;
};

// Turns records back to their shipped defaults, and algorithms to their fallbacks, from afar.
struct KillSwitch : JsonRecord {
  static constexpr std::string_view Key = "killswitch_v1";
  static constexpr std::string_view AlgoComebackGrant = "algo_comeback_grant_v1";
  static constexpr std::string_view AlgoRewardedSkip = "algo_rewarded_skip_v1";
  static constexpr std::string_view AlgoPromoSelect = "algo_promo_select_v1";
  static constexpr std::string_view AlgoInterstitialTiming = "algo_interstitial_timing_v1";
  static constexpr std::string_view AlgoReminderHour = "algo_reminder_hour_v1";
  static constexpr std::string_view AlgoWallEntry = "algo_wall_entry_v1";
  static std::span<const std::string_view> AlgorithmKeys();   // asleep
  static std::span<const std::string_view> RegisteredKeys();  // every key that has a switch; asleep

  int schema_version = 1;
  bool master_enabled = true;
  KillSwitchPolicies policies;

  bool Allows(std::string_view key) const;  // a key without a switch is allowed while the master switch is on
  void Fields(FieldVisitor& visitor) override;
};

}  // namespace QV::Policy
