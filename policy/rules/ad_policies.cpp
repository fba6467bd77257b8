/*
 * Walks each ad policy's members past a visitor, with a range for the single numbers, and mends
 * what such ranges can't express. Each Fields hands over the base's members first and then its own
 * in a set order. Repair, defined for the interstitial and banner policies, tests a member against
 * another one or a set of words, replaces it if it fails and leaves a note with the old and new
 * value.
 */
#include "policy/rules/ad_policies.h"

#include <algorithm>

#include "base/numbers.h"
#include "policy/rules/field.h"

namespace QV::Policy {

void InterstitialPolicy::Fields(FieldVisitor& v) {
  PolicyBase::Fields(v);
  // The bounds are the header's constants, 3 and 60, so other code can name the same limits.
  FIELD(interval, MinInterval, MaxInterval);
  FIELD(min_level, 1, 5000);
  FIELD(failure_only);
  FIELD(session_cap, 0, MaxSessionCap);
  FIELD(min_session_seconds, 0, 3600);
  FIELD(min_gameplay_seconds_since_ad, 0, 3600);
  // 0 is inside the range because it switches this rule off; the session caps allow it too, as no
  // cap.
  FIELD(install_day_min_level, 0, 60);
  FIELD(install_day_session_cap, 0, 100);
  FIELD(min_level_fails, 0, 20);
  FIELD(returning_session_cap, 0, 100);
  FIELD(min_level_fails_overdue, 0, 50);
  FIELD(install_day_cap_taper_seconds, 0, 3600);
  FIELD(day_runway_max_streak, 0, 365);
  FIELD(day_runway_grace_failures, 0, 20);
  FIELD(short_streak_runway_grace_failures, 0, 20);
  FIELD(short_streak_max, 0, 30);
  FIELD(session_grace_failures, 0, 20);
  FIELD(session_warmup_seconds, 0, 600);
  FIELD(min_seconds_between, 0, 3600);
  FIELD(early_life_days, 0, 60);
  FIELD(early_life_grace_failures, 0, 40);
  FIELD(stale_refresh_minutes, 0, 240);
  FIELD(reload_on_gate_miss);
  FIELD(hold_after_collapsible);
  FIELD(journey_offset_from_day, 0, 365);
  FIELD(journey_interval_offset, 0, 3);
  FIELD(journey_min_interval, 3, 60);
}

void InterstitialPolicy::Repair(PolicyValidation& validation) {
  // Equal values are repaired too: with a session value of 4, an early-life value of 4 becomes 5.
  // The shipped 2 and 4 pass. A session value at the top of its range, 20, gives 21, still inside
  // the other's limit of 40.
  if (session_grace_failures < early_life_grace_failures) return;
  const int old = early_life_grace_failures;
  early_life_grace_failures = session_grace_failures + 1;
  validation.Note("clamp ", PolicyKey, ".early_life_grace_failures ", Text(old), "->", Text(early_life_grace_failures),
                  " (must exceed session_grace_failures=", Text(session_grace_failures), ")");
}

void BannerPolicy::Fields(FieldVisitor& v) {
  PolicyBase::Fields(v);
  FIELD(show_banner);
  FIELD(install_day_level, 1, 5000);
  FIELD(returning_level, 1, 5000);
  FIELD(refresh_seconds, 0, 300);
  FIELD(collapsible);
  FIELD(collapsible_max_per_day, 0, 20);
  FIELD(collapsible_min_hours_between, 0, 168);
  FIELD(collapsible_tier_play_dates);
  FIELD(collapsible_tier_max_per_day, 0, 6);
  FIELD(collapsible_tier_min_hours_between, 1, 24);
  FIELD(collapsible_min_level, 1, 5000);
  FIELD(collapsible_min_day_of_life, 0, 365);
  FIELD(collapsible_exclude_wall_mode);
  FIELD(collapsible_scenes);
  FIELD(collapsible_replace_in_game);
}

void BannerPolicy::Repair(PolicyValidation& validation) {
  // The match is exact, so "Menu" or an empty text also ends up as "menu".
  if (collapsible_scenes == "menu" || collapsible_scenes == "game" || collapsible_scenes == "both") return;
  // Noted before the assignment, as the message quotes the rejected text.
  validation.Note("clamp ", PolicyKey, ".collapsible_scenes \"", collapsible_scenes,
                  "\"->\"menu\" (must be menu|game|both)");
  collapsible_scenes = "menu";
}

void AppOpenPolicy::Fields(FieldVisitor& v) {
  PolicyBase::Fields(v);
  FIELD(min_level, 1, 5000);
  FIELD(min_play_dates, 0, 500);
  FIELD(min_gap_seconds, 5, 3600);
  FIELD(min_away_seconds, 5, 3600);
  FIELD(launch_gap_enabled);
  FIELD(menu_wait_early_release);
  FIELD(menu_wait_quick_retry);
  FIELD(menu_wait_max_ms, 0, 15000);
  // The upper bound is the other member's value when this line runs, so menu_wait_max_ms has to be
  // visited first: if that was set to 3000, this range ends at 3000.
  FIELD(menu_wait_min_ms, 0, menu_wait_max_ms);
  FIELD(max_per_day, 0, 50);
  FIELD(ramp_first_day_max, 0, 50);
  FIELD(ramp_second_day_max, 0, 50);
  FIELD(skip_first_open_of_day);
  FIELD(skip_first_open_max_day_of_life, 0, 9999);
  FIELD(decoupled_from_banner_load);
  FIELD(returning_auto_start);
  FIELD(returning_auto_start_max_level, 0, 5000);
  FIELD(stale_refresh_minutes, 0, 480);
  FIELD(show_watchdog_seconds, 0, 60);
  FIELD(load_requires_eligibility);
  FIELD(fresh_refresh_minutes, 0, 480);
  FIELD(load_retry_first_seconds, 0, 300);
  FIELD(load_retry_max_seconds, 10, 1800);
  FIELD(load_on_background);
  FIELD(load_on_menu);
}

void RewardedPolicy::Fields(FieldVisitor& v) {
  PolicyBase::Fields(v);
  FIELD(ads_per_skip, 1, 10);
  FIELD(offer_after_failures, 1, 500);
  FIELD(session_cap, 0, 100);
  FIELD(preload);
}

void ConsentPolicy::Fields(FieldVisitor& v) {
  PolicyBase::Fields(v);
  FIELD(gather_consent_without_att);
  FIELD(att_priming_enabled);
}

}  // namespace QV::Policy
