/*
 * Lists the fields of the wall and skip policies for a visitor, with bounds for the numbers, and
 * mends the one rule that ties two wall fields together. Bounds look at one field at a time, which
 * is why that rule needs Repair.
 */
#include "policy/rules/wall_policies.h"

#include <algorithm>

#include "base/numbers.h"
#include "policy/rules/field.h"

namespace QV::Policy {

void WallPolicy::Fields(FieldVisitor& v) {
  PolicyBase::Fields(v);
  FIELD(min_level, 1, 5000);
  FIELD(enter_after_failures, 1, 500);
  FIELD(enter_after_target_seconds, 0, 7200);
  FIELD(ad_widen_after_failures, 0, 500);
  FIELD(ad_widen_after_target_seconds, 0, 7200);
  FIELD(wall_interval, 0, 100);
  FIELD(wall_interval_max, 0, 200);
  FIELD(wall_interval_step, 1, 100);
  FIELD(deep_wall_after_failures, 1, 1000);
  FIELD(deep_wall_after_target_seconds, 0, 7200);
  FIELD(deep_wall_interval, 1, 200);
  FIELD(deep_wall_min_seconds_between, 0, 3600);
  FIELD(deep_wall_requires_returner);
  FIELD(show_attempt_counter);
  FIELD(rewarded_continue_enabled);
  FIELD(rewarded_continue_ads, 1, 10);
  FIELD(continue_fallback_min_seconds, 0, 120);
  // The bound admits 1, but Repair brings anything above 0.99 down to 0.99.
  FIELD(continue_min_closeness, 0.05f, 1);
  FIELD(continue_min_failures_between, 0, 100);
  FIELD(continue_max_declines_per_level, 1, 20);
  FIELD(continue_fresh_offers_per_day, 0, 20);
  FIELD(continue_record_skips_spacing);
  FIELD(continue_same_shot_rebuys, 0, 5);
  FIELD(max_continues_per_level, 0, 50);
  FIELD(max_continues_per_session, 0, 100);
  FIELD(continue_caps_arm_percent, 0, 100);
  FIELD(continue_caps_arm_per_level, 0, 50);
  FIELD(continue_caps_arm_per_session, 0, 100);
  FIELD(returner_assist_enabled);
  FIELD(forgiveness_per_attempt, 0, 10);
  FIELD(forgiveness_min_progress, 0.5f, 1);
  FIELD(forgiveness_min_fails_on_level, 1, 50);
  FIELD(forgiveness_max_per_session, 0, 50);
  FIELD(forgiveness_min_overlap, 0.02f, 1);
}

// A forgiven near miss must lie closer to the pass than one that is offered a continue.
void WallPolicy::Repair(PolicyValidation& validation) {
  // This cap must come first. With a closeness of 1, the minimum below could only be raised to 1
  // as well, and would equal it instead of exceeding it.
  if (continue_min_closeness > 0.99f) {
    validation.Note("clamp ", PolicyKey, ".continue_min_closeness ", Text(continue_min_closeness),
                    "->0.99 (must leave room below forgiveness_min_progress ceiling=1)");
    continue_min_closeness = 0.99f;
  }
  // The defaults, 0.55 and 0.75, pass untouched. A closeness of 0.8 against 0.75 raises the
  // forgiveness minimum to 0.81; equal values are mended too.
  if (continue_min_closeness < forgiveness_min_progress) return;
  // Kept for the note, which reports both the value before and the value after.
  const float old = forgiveness_min_progress;
  forgiveness_min_progress = std::min(continue_min_closeness + 0.01f, 1.0f);
  validation.Note("clamp ", PolicyKey, ".forgiveness_min_progress ", Text(old), "->", Text(forgiveness_min_progress),
                  " (must exceed continue_min_closeness=", Text(continue_min_closeness), ")");
}

void SkipPolicy::Fields(FieldVisitor& v) {
  PolicyBase::Fields(v);
  FIELD(rewarded_skip_enabled);
  // The upper bound is the header's constant, so the limit is changed in one place.
  FIELD(rewarded_ads_required, 1, RewardedAdsMax);
  FIELD(rewarded_after_failures, 3, 500);
  FIELD(rewarded_after_target_seconds, 0, 7200);
  FIELD(rewarded_max_per_day, 0, 10);
  FIELD(rewarded_refresh_on_load);
  FIELD(rewarded_trigger_personalised);
  FIELD(allow_day0_offers);
  FIELD(day0_min_level, 1, 5000);
}

}  // namespace QV::Policy
