/*
 * Declares tunable records whose initialisers are the shipped defaults. A newly made record starts
 * from these values, which rule whenever no fresh remote record does or the kill switch bars the
 * key. PolicyKey ties each record to its payload, cache entry and store slot, while Fields exposes
 * its values to visitors and Repair, where overridden, handles rules that span several of them.
 * Changing an initialiser therefore changes what players get without a remote record, and its
 * range in Fields should still contain it.
 */
#pragma once
#include "policy/rules/policy_base.h"

namespace QV::Policy {

// Settings for streaks and the features around them. The grace and repair limits depend on each
// other: repair_max_absence_days must exceed grace_days, which Repair enforces by raising the
// former.
struct StreakPolicy : PolicyBase {
  // Also the name under which the payload is fetched and cached, so renaming it cuts the record
  // off from cached text and from payloads sent under the old name.
  static constexpr std::string_view PolicyKey = "retention_streak_v1";

  std::vector<int> milestone_days{3, 7, 14, 21, 30, 50, 70, 90, 120, 150};
  bool comeback_card_enabled = false;
  bool victory_lap_enabled = false;
  bool notification_route_enabled = false;
  bool second_session_reminder_enabled = false;
  bool second_session_card_enabled = true;
  bool return_grant_enabled = true;
  int return_grant_after_failures = 25;
  int return_grant_after_target_seconds = 250;
  bool pause_enabled = true;
  int grace_days = 2;  // past absences are judged by it too: a larger one may bring a lost streak back
  int decay_per_day_after_grace = 1;
  int min_streak = 0;
  bool repair_enabled = false;
  int repair_min_streak = 7;
  // Repair may raise this even while repair_enabled is false, since it looks only at the two day
  // counts.
  int repair_max_absence_days = 14;
  int repair_cooldown_days = 7;
  bool d0_recap_enabled = true;
  bool first_try_beat_enabled = false;
  bool arc_screen_enabled = true;
  bool daily_challenge_enabled = true;
  // Already the top of its range in Fields, so a payload can only lower it.
  int daily_pool_max = 500;
  bool week_goal_enabled = true;
  bool fail_side_close_enabled = true;
  bool weekly_recap_enabled = false;
  bool stuck_level_enabled = true;
  int stuck_level_after_days = 3;

  // Must return PolicyKey: the store files a record under Key() but looks it up by PolicyKey, then
  // casts it to this type unchecked.
  std::string_view Key() const override { return PolicyKey; }
  void Fields(FieldVisitor& visitor) override;

 protected:
  void Repair(PolicyValidation& validation) override;
};

// Settings for reminders and push prompts. It overrides Fields but not Repair, so it adds no rule
// across fields.
struct NotifPolicy : PolicyBase {
  static constexpr std::string_view PolicyKey = "retention_notif_v1";
  static constexpr std::size_t MaxWinbackSlots = 8;

  std::vector<int> winback_days{2, 4, 7, 14, 21};
  int abandonment_max_level = 60;
  bool daily_reminder_enabled = true;
  bool daily_challenge_reminder_enabled = true;
  int ios_push_prompt_level = 12;
  int ios_push_max_asks = 3;
  int ios_push_ask_level_gap = 25;
  bool android_token_fetch_enabled = false;

  std::string_view Key() const override { return PolicyKey; }
  void Fields(FieldVisitor& visitor) override;
};

// The amounts and daily caps of experience points. Every number is visited with a range in Fields,
// and no rule links one to another.
struct XpPolicy : PolicyBase {
  static constexpr std::string_view PolicyKey = "xp_v1";

  int per_day_played = 100;
  int day_streak_multiplier_cap = 10;
  int per_attempt = 2;
  int attempts_cap_per_day = 100;
  int per_dot_landed = 1;
  int dots_cap_per_day = 400;
  int per_level_cleared = 25;
  int per_fail_on_cleared_level = 5;
  int per_first_try_pass = 40;
  int per_wall_cleared = 500;
  int streak_milestone_base = 250;
  int per_real_session = 25;
  // Fields permits 10 to 3600 seconds, so this threshold can't be tuned down to zero.
  int real_session_seconds = 120;
  int real_sessions_cap_per_day = 3;
  int reveal_after_level = 31;
  int reveal_after_days_played = 3;

  std::string_view Key() const override { return PolicyKey; }
  void Fields(FieldVisitor& visitor) override;
};

// Settings for share offers and rating requests, told apart by the share_ and rate_ prefixes; each
// group has its own limit on asks.
struct SharePolicy : PolicyBase {
  static constexpr std::string_view PolicyKey = "share_v1";

  std::vector<int> share_badge_levels{24, 26, 32, 36, 44, 53, 55, 59};
  bool share_badge_pass_only = false;
  bool medal_share_enabled = true;
  int share_medal_tiers_covered = 6;
  int share_max_asks = 4;
  int share_min_tier_gap = 1;
  int share_min_tier_gap_after_sharing = 2;
  bool share_allow_install_day = true;
  bool rate_enabled = true;
  int rate_min_level = 31;
  int rate_min_days_played = 2;
  bool rate_allow_install_day = false;
  // The upper limit in Fields is also 3, so a payload can make rating requests rarer but not
  // exceed this count.
  int rate_max_asks = 3;
  int rate_min_days_between_asks = 30;
  int rate_ask_window_days = 365;
  int rate_max_fail_count = 20;
  bool rate_after_wall_cleared = true;
  bool rate_direct_url_fallback = false;
  bool rate_android_smart_route = true;
  int rate_sheet_min_days = 31;
  bool copy_rotation_enabled = true;
  bool share_challenge_link_enabled = false;
  bool share_strip_enabled = false;
  bool face_mode_enabled = false;

  std::string_view Key() const override { return PolicyKey; }
  void Fields(FieldVisitor& visitor) override;
};

// One promotion card of the menu.
struct PromoEntry {
  // Required and used by PromoPolicy::Find; an empty name refuses the whole payload, not just this
  // entry.
  std::string name;
  // Any other word refuses the payload as well, and case matters in the comparison.
  std::string pool = "positive";  // or "negative"
  float weight = 0.5f;
  int cooldown = 120;  // attempts
  float dismiss_backoff = 2;
  int min_level = 0;
  int min_days_played = 0;
  int max_level = 0;           // 0: none
  int max_shows_lifetime = 0;  // 0: none

  void Fields(FieldVisitor& visitor);
  bool operator==(const PromoEntry&) const = default;
};

// The promotion cards and the budget they share. An empty list is refused rather than read as "no
// promotions".
struct PromoPolicy : PolicyBase {
  static constexpr std::string_view PolicyKey = "promo_policy_v1";

  bool pass_fail_gate = true;
  int budget_min_attempts_between = 3;
  int budget_max_per_session = 2;  // 0: no cap
  int budget_max_per_day = 4;      // 0: no cap
  std::vector<PromoEntry> promos = DefaultPromos();

  // Static because the initialiser of promos calls it while the record is still being built.
  static std::vector<PromoEntry> DefaultPromos();
  const PromoEntry* Find(std::string_view name) const;
  std::string_view Key() const override { return PolicyKey; }
  void Fields(FieldVisitor& visitor) override;

 protected:
  void Repair(PolicyValidation& validation) override;
};

// Extras for players who have seen everything. Asleep: nothing switches them on, not even remotely.
struct LegendPolicy {
  // This type has no key and no Fields, so payloads can't reach it; a snapshot simply carries
  // these initialisers.
  bool enabled = false;
  bool legend_archive_enabled = false;         // past daily challenges
  bool end_of_content_picker_enabled = false;  // Play opens the level picker after the last level
};

}  // namespace QV::Policy
