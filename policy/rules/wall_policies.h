/*
 * Holds the tunable numbers and switches of two policies, each with its key and a default for each
 * field, so that a default-constructed object is already a complete policy. Fields exposes them to
 * a visitor, and the wall policy also overrides Repair for a rule between two of its fields.
 */
#pragma once
#include "policy/rules/policy_base.h"

namespace QV::Policy {

// The wall: a level failed so often that ads thin out and help is offered.
struct WallPolicy : PolicyBase {
  static constexpr std::string_view PolicyKey = "wall_mode_v1";

  // The bounds are given in Fields, so a default changed here should stay within them: 1 to 5000
  // for this one.
  int min_level = 30;
  int enter_after_failures = 8;
  int enter_after_target_seconds = 80;
  int ad_widen_after_failures = 20;
  int ad_widen_after_target_seconds = 200;
  int wall_interval = 7;      // 0: no widening
  int wall_interval_max = 7;  // 0: no cap
  int wall_interval_step = 6;
  int deep_wall_after_failures = 45;
  int deep_wall_after_target_seconds = 450;
  int deep_wall_interval = 7;
  int deep_wall_min_seconds_between = 150;
  bool deep_wall_requires_returner = true;
  bool show_attempt_counter = true;
  bool rewarded_continue_enabled = true;
  int rewarded_continue_ads = 1;
  int continue_fallback_min_seconds = 3;  // 0: never
  // Must stay below forgiveness_min_progress. If it does not, Repair raises the other field, and
  // lowers this one only when it is above 0.99.
  float continue_min_closeness = 0.55f;
  int continue_min_failures_between = 2;
  int continue_max_declines_per_level = 3;
  int continue_fresh_offers_per_day = 1;  // 0: none
  bool continue_record_skips_spacing = true;
  int continue_same_shot_rebuys = 1;  // 0: never
  int max_continues_per_level = 2;
  int max_continues_per_session = 3;
  int continue_caps_arm_percent = 50;
  int continue_caps_arm_per_level = 5;
  int continue_caps_arm_per_session = 6;
  bool returner_assist_enabled = false;
  int forgiveness_per_attempt = 1;  // 0: none
  float forgiveness_min_progress = 0.75f;
  int forgiveness_min_fails_on_level = 4;
  int forgiveness_max_per_session = 4;
  float forgiveness_min_overlap = 0.185f;

  std::string_view Key() const override { return PolicyKey; }
  void Fields(FieldVisitor& visitor) override;

 protected:
  // Changes the policy's own fields in place and notes each change in the validation.
  void Repair(PolicyValidation& validation) override;
};

// A level skipped in exchange for rewarded ads.
struct SkipPolicy : PolicyBase {
  static constexpr std::string_view PolicyKey = "iap_skip_v1";
  // The default of rewarded_ads_required stands exactly on this limit, so lowering the limit alone
  // would leave that default out of bounds.
  static constexpr int RewardedAdsMax = 5;

  bool rewarded_skip_enabled = true;
  int rewarded_ads_required = 5;
  int rewarded_after_failures = 70;
  int rewarded_after_target_seconds = 600;
  int rewarded_max_per_day = 2;
  bool rewarded_refresh_on_load = true;
  bool rewarded_trigger_personalised = false;
  bool allow_day0_offers = false;
  int day0_min_level = 31;

  std::string_view Key() const override { return PolicyKey; }
  void Fields(FieldVisitor& visitor) override;
};

}  // namespace QV::Policy
