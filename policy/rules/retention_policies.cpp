/*
 * Lists the fields of the retention, sharing and promotion records for a visitor, and repairs what
 * a range on a single field can't express. Each Fields method hands over its fields with their
 * permitted ranges, so the same listing serves whatever visitor is passed in; a field left out is
 * invisible to all of them. The Repair overrides then check relations between fields and the
 * contents of lists, and either adjust a value with a note or reject the record, which makes the
 * store keep the one before.
 */
#include "policy/rules/retention_policies.h"

#include <algorithm>

#include "base/numbers.h"
#include "policy/rules/field.h"

namespace QV::Policy {

void StreakPolicy::Fields(FieldVisitor& v) {
  // The base class's own fields are visited first; without this call they would be skipped for
  // this record.
  PolicyBase::Fields(v);
  // No range is given for a list; Repair below refuses an empty one.
  FIELD(milestone_days);
  FIELD(comeback_card_enabled);
  FIELD(victory_lap_enabled);
  FIELD(notification_route_enabled);
  FIELD(second_session_reminder_enabled);
  FIELD(second_session_card_enabled);
  FIELD(return_grant_enabled);
  FIELD(return_grant_after_failures, 3, 500);
  FIELD(return_grant_after_target_seconds, 0, 7200);
  FIELD(pause_enabled);
  FIELD(grace_days, 0, 30);
  FIELD(decay_per_day_after_grace, 0, 100);
  FIELD(min_streak, 0, 100);
  FIELD(repair_enabled);
  FIELD(repair_min_streak, 1, 1000);
  FIELD(repair_max_absence_days, 1, 365);
  FIELD(repair_cooldown_days, 0, 365);
  FIELD(d0_recap_enabled);
  FIELD(first_try_beat_enabled);
  FIELD(arc_screen_enabled);
  FIELD(daily_challenge_enabled);
  FIELD(daily_pool_max, 1, 500);
  FIELD(week_goal_enabled);
  FIELD(fail_side_close_enabled);
  FIELD(weekly_recap_enabled);
  FIELD(stuck_level_enabled);
  FIELD(stuck_level_after_days, 1, 30);
}

void StreakPolicy::Repair(PolicyValidation& validation) {
  // Rejecting does not return, so the check below still runs and may add its note to the same
  // result.
  if (milestone_days.empty()) validation.Reject(PolicyKey, "milestone_days", "empty");
  // The longest repairable absence must be greater than the grace period, so equality is adjusted
  // too: grace 14 with absence 14 becomes 15, and grace 20 with absence 14 becomes 21. The
  // defaults, 2 and 14, pass untouched.
  if (grace_days < repair_max_absence_days) return;
  const int old = repair_max_absence_days;
  // With grace_days in its range of 0 to 30 this is at most 31, well inside the field's own limit
  // of 365.
  repair_max_absence_days = grace_days + 1;
  validation.Note("clamp ", PolicyKey, ".repair_max_absence_days ", Text(old), "->", Text(repair_max_absence_days),
                  " (must exceed grace_days=", Text(grace_days), "; inside grace the streak is already held free)");
}

void NotifPolicy::Fields(FieldVisitor& v) {
  PolicyBase::Fields(v);
  // The list goes to the visitor without a range, and this record has no Repair of its own to
  // check it.
  FIELD(winback_days);
  FIELD(abandonment_max_level, 1, 5000);
  FIELD(daily_reminder_enabled);
  FIELD(daily_challenge_reminder_enabled);
  FIELD(ios_push_prompt_level, 1, 5000);
  FIELD(ios_push_max_asks, 1, 20);
  FIELD(ios_push_ask_level_gap, 1, 1000);
  FIELD(android_token_fetch_enabled);
}

void XpPolicy::Fields(FieldVisitor& v) {
  PolicyBase::Fields(v);
  FIELD(per_day_played, 0, 10000);
  // The lower bound is 1 here and 10 for real_session_seconds, whereas the awards may be set to 0.
  FIELD(day_streak_multiplier_cap, 1, 365);
  FIELD(per_attempt, 0, 1000);
  FIELD(attempts_cap_per_day, 0, 100000);
  FIELD(per_dot_landed, 0, 1000);
  FIELD(dots_cap_per_day, 0, 100000);
  FIELD(per_level_cleared, 0, 10000);
  FIELD(per_fail_on_cleared_level, 0, 1000);
  FIELD(per_first_try_pass, 0, 10000);
  FIELD(per_wall_cleared, 0, 100000);
  FIELD(streak_milestone_base, 0, 100000);
  FIELD(per_real_session, 0, 10000);
  FIELD(real_session_seconds, 10, 3600);
  FIELD(real_sessions_cap_per_day, 0, 50);
  FIELD(reveal_after_level, 1, 5000);
  FIELD(reveal_after_days_played, 0, 365);
}

void SharePolicy::Fields(FieldVisitor& v) {
  PolicyBase::Fields(v);
  FIELD(share_badge_levels);
  FIELD(share_badge_pass_only);
  FIELD(medal_share_enabled);
  FIELD(share_medal_tiers_covered, 0, 30);
  FIELD(share_max_asks, 0, 10);
  // Both tier gaps start at 1, so neither can be tuned to zero, while the ask limits can.
  FIELD(share_min_tier_gap, 1, 10);
  FIELD(share_min_tier_gap_after_sharing, 1, 10);
  FIELD(share_allow_install_day);
  FIELD(rate_enabled);
  FIELD(rate_min_level, 1, 5000);
  FIELD(rate_min_days_played, 0, 365);
  FIELD(rate_allow_install_day);
  FIELD(rate_max_asks, 0, 3);
  FIELD(rate_min_days_between_asks, 0, 365);
  FIELD(rate_ask_window_days, 1, 3650);
  FIELD(rate_max_fail_count, 0, 500);
  FIELD(rate_after_wall_cleared);
  FIELD(rate_direct_url_fallback);
  FIELD(rate_android_smart_route);
  FIELD(rate_sheet_min_days, 0, 365);
  FIELD(copy_rotation_enabled);
  FIELD(share_challenge_link_enabled);
  FIELD(share_strip_enabled);
  FIELD(face_mode_enabled);
}

void PromoPolicy::Fields(FieldVisitor& v) {
  PolicyBase::Fields(v);
  FIELD(pass_fail_gate);
  FIELD(budget_min_attempts_between, 0, 100);
  FIELD(budget_max_per_session, 0, 20);
  FIELD(budget_max_per_day, 0, 50);
  // Ranges inside the entries are not applied by this line; Repair takes each entry through
  // PromoEntry::Fields.
  FIELD(promos);
}

void PromoEntry::Fields(FieldVisitor& v) {
  FIELD(name);
  FIELD(pool);
  FIELD(weight, 0, 10);
  FIELD(cooldown, 1, 100000);
  FIELD(dismiss_backoff, 1, 20);
  // The last four fields carry no range, so the visitor gets no limits for them.
  FIELD(min_level);
  FIELD(min_days_played);
  FIELD(max_level);
  FIELD(max_shows_lifetime);
}

// The first entry that makes no sense refuses the payload; entries before it are clamped.
void PromoPolicy::Repair(PolicyValidation& validation) {
  if (promos.empty()) return validation.Reject(PolicyKey, "promos", "empty");
  for (std::size_t i = 0; i < promos.size(); ++i) {
    PromoEntry& promo = promos[i];
    // An entry without a name is reported by its position, counted from 0, as in "promos[2].name";
    // later messages use the name, as in "promos[share].pool".
    if (promo.name.empty()) return validation.Reject(PolicyKey, "promos[" + std::to_string(i) + "].name", "missing");
    const std::string entry = "promos[" + promo.name + "].";
    if (promo.pool != "positive" && promo.pool != "negative")
      return validation.Reject(PolicyKey, entry + "pool", promo.pool);
    // Runs only once name and pool have passed, because the name is part of the prefix in the
    // clamper's notes. A weight of 12 comes down to 10 rather than refusing the payload.
    Clamper clamper(validation, PolicyKey, entry);
    promo.Fields(clamper);
  }
}

std::vector<PromoEntry> PromoPolicy::DefaultPromos() {
  const auto promo = [](const char* name, float weight, int cooldown, float backoff, int level, int days, int shows) {
    // Values are given by position, so reordering the fields of PromoEntry would silently shift
    // them. The 0 before shows is max_level, meaning none.
    return PromoEntry{name, "positive", weight, cooldown, backoff, level, days, 0, shows};
  };
  // The first card reads: weight 0.8, cooldown 90 attempts, backoff 2, from level 12, no minimum
  // of days played, 3 shows in a lifetime.
  return {promo("reminders", 0.8f, 90, 2, 12, 0, 3), promo("share", 0.5f, 200, 2, 30, 0, 4),
          promo("colors", 0.3f, 200, 2, 31, 1, 3),   promo("rate", 0.6f, 120, 3, 31, 2, 3),
          promo("zoom", 0.3f, 400, 2, 36, 3, 1),     promo("plus", 0.7f, 150, 2, 50, 1, 3)};
}

const PromoEntry* PromoPolicy::Find(std::string_view name) const {
  // The first match wins, as Repair does not refuse repeated names. The pointer leads into promos
  // and is invalid once that list changes.
  const auto found = std::ranges::find(promos, name, &PromoEntry::name);
  return found == promos.end() ? nullptr : &*found;
}

}  // namespace QV::Policy
