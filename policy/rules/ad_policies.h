/*
 * Holds the ad rules as five records whose member initialisers are the values in force until
 * something sets others. Each record names itself through PolicyKey, which Key returns to callers
 * that know only the base, and offers its members one by one through Fields. A member added here
 * needs its own FIELD line in the .cpp as well, or the visitor never meets it. The interstitial
 * and banner records also override Repair, for rules a single range can't hold.
 */
#pragma once
#include "policy/rules/policy_base.h"

namespace QV::Policy {

// Zero has no single meaning in these members: it lifts session_cap, switches min_level_fails off
// and makes day_runway_max_streak apply always, so check the member before using 0 as a neutral
// value.
struct InterstitialPolicy : PolicyBase {
  static constexpr std::string_view PolicyKey = "ads_interstitial_v1";
  // Limits for interval and session_cap in Fields; the default interval of 7 has to lie within 3
  // to 60.
  static constexpr int MinInterval = 3, MaxInterval = 60, MaxSessionCap = 100;

  int interval = 7;
  int min_level = 2;
  bool failure_only = true;
  int session_cap = 0;  // 0: no cap
  int min_session_seconds = 0;
  int min_gameplay_seconds_since_ad = 0;
  int install_day_min_level = 15;           // 0: off
  int install_day_session_cap = 6;          // 0: no cap
  int min_level_fails = 2;                  // 0: off
  int returning_session_cap = 40;           // 0: no cap
  int min_level_fails_overdue = 5;          // 0: never
  int install_day_cap_taper_seconds = 180;  // 0: never
  int day_runway_max_streak = 6;            // 0: always
  int day_runway_grace_failures = 4;
  int short_streak_runway_grace_failures = 6;
  int short_streak_max = 2;  // 0: none
  int session_grace_failures = 2;
  int session_warmup_seconds = 40;
  int min_seconds_between = 90;
  int early_life_days = 3;
  // Has to stay above session_grace_failures, or Repair lifts it to that value plus one.
  int early_life_grace_failures = 4;
  int stale_refresh_minutes = 55;
  bool reload_on_gate_miss = true;
  bool hold_after_collapsible = true;
  int journey_offset_from_day = 7;  // 0: never
  int journey_interval_offset = 1;
  int journey_min_interval = 3;

  std::string_view Key() const override { return PolicyKey; }
  void Fields(FieldVisitor& visitor) override;

 protected:
  void Repair(PolicyValidation& validation) override;
};

struct BannerPolicy : PolicyBase {
  static constexpr std::string_view PolicyKey = "ads_banner_v1";

  bool show_banner = true;
  int install_day_level = 15;
  int returning_level = 1;
  int refresh_seconds = 0;
  bool collapsible = true;
  int collapsible_max_per_day = 1;
  int collapsible_min_hours_between = 24;
  std::vector<int> collapsible_tier_play_dates{7, 14, 30};
  int collapsible_tier_max_per_day = 4;
  int collapsible_tier_min_hours_between = 3;
  int collapsible_min_level = 31;
  int collapsible_min_day_of_life = 3;
  bool collapsible_exclude_wall_mode = true;
  // One of menu, game or both; Repair turns other text into menu.
  std::string collapsible_scenes = "menu";
  bool collapsible_replace_in_game = true;

  std::string_view Key() const override { return PolicyKey; }
  void Fields(FieldVisitor& visitor) override;

 protected:
  void Repair(PolicyValidation& validation) override;
};

struct AppOpenPolicy : PolicyBase {
  static constexpr std::string_view PolicyKey = "ads_app_open_v1";

  int min_level = 31;
  int min_play_dates = 2;
  int min_gap_seconds = 240;
  int min_away_seconds = 17;
  bool launch_gap_enabled = true;
  bool menu_wait_early_release = true;
  bool menu_wait_quick_retry = true;
  int menu_wait_max_ms = 5000;
  // Its allowed maximum is the current menu_wait_max_ms, so lowering that one below 500 puts this
  // default out of range.
  int menu_wait_min_ms = 500;
  int max_per_day = 5;         // 0: no cap
  int ramp_first_day_max = 1;  // 0: none
  int ramp_second_day_max = 2;
  bool skip_first_open_of_day = true;
  int skip_first_open_max_day_of_life = 7;
  bool decoupled_from_banner_load = false;
  bool returning_auto_start = true;
  int returning_auto_start_max_level = 12;
  int stale_refresh_minutes = 210;
  int show_watchdog_seconds = 5;
  bool load_requires_eligibility = true;
  int fresh_refresh_minutes = 120;  // 0: never
  int load_retry_first_seconds = 10;
  int load_retry_max_seconds = 120;
  bool load_on_background = true;
  bool load_on_menu = true;

  std::string_view Key() const override { return PolicyKey; }
  void Fields(FieldVisitor& visitor) override;
};

struct RewardedPolicy : PolicyBase {
  static constexpr std::string_view PolicyKey = "ads_rewarded_v1";

  // Its range starts at 1, so unlike many numbers here it has no zero setting.
  int ads_per_skip = 3;
  int offer_after_failures = 12;
  int session_cap = 10;
  bool preload = true;

  std::string_view Key() const override { return PolicyKey; }
  void Fields(FieldVisitor& visitor) override;
};

// Two independent switches, so neither a range nor a Repair is needed.
struct ConsentPolicy : PolicyBase {
  static constexpr std::string_view PolicyKey = "ads_consent_v1";

  bool gather_consent_without_att = true;
  bool att_priming_enabled = false;

  std::string_view Key() const override { return PolicyKey; }
  void Fields(FieldVisitor& visitor) override;
};

}  // namespace QV::Policy
