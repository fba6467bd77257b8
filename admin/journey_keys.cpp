#include "admin/journey_keys.h"

#include <algorithm>
#include <set>

#include "core/stored_keys.h"

namespace QV {
namespace {

// One key for each level, day, offer or promotion, and all there are of a topic.
constexpr std::string_view kFamilies[] = {
    "levels_passed_", "vv_stars_",    "d0_",          "daily_",        "xp_cap_",
    "ask_pending_",   "promo_shown_", "promo_acted_", "level_credit_", "most_failed_level_ann_",
    "streak_",        "jump_ahead_"};
constexpr std::string_view kPhasing = "_ad_phasing";  // after the day

bool Of_A_Family(std::string_view key) {
  return key.ends_with(kPhasing) ||
         std::ranges::any_of(kFamilies, [&](auto family) { return key.starts_with(family); });
}

// clang-format off
constexpr std::string_view kJourney[] = {
    "currentLevel", "levels_failed", "dots_shot", "dots_landed", "fail_count", "fail_count_final", "most_failed_level",
    "most_failed_level_count", "levels_skipped_total", "first_try_passes", "replayingLevel", "skill_rating",
    "last_level_state", "install_date", "install_hour", "install_version", "app_reset", "played_dates",
    "last_streak_date", "day_to_greet", "play_streak", "longest_streak", "user_session_count",
    "first_session_logged", "first_session_logged_date", "first_session_level", "first_session_start_check",
    "first_session_notif_sent", "user_classified", "level_fails_map", "milestones_map", "lvl_timer_start",
    "lvl_timer_level", "lvl_timer_accum", "push_scheduled_count", "push_opened_count", "push_last_responded_id",
    "max_level_seen", "hour_hist", "session_ring", "session_open", "action_trail", "last_action", "journey_stage",
    "journey_stage_at", "journey_map", "d0_hit_level_milestone", "d1_return_last_state", "d1_session_level",
    "d2_session_level", "d3_session_level", "d4_session_level", "d5_session_level", "d6_session_level",
    "d7_session_level", "last_exit", "last_exit_screen_state", "level_first_attempt_date",
    "level_first_attempt_date_final", "level_passed_shown_date", "TotalPlayTime", "TotalPlayedTime2",
    "skip_level_count", "last_return_grant_level", "free_skip_ads", "free_skip_ads_watched", "user_used_ads_to_skip",
    "prompt_menu", "force_continue_offer", "force_rewarded_ads", "force_app_open_ads", "force_collapsible_banner",
    "admin_experience_override", "admin_midnight_override", "admin_phoenix_override", "phoenix_rest_shown_day",
    "phoenix_left",
    "admin_house_ads_override", "admin_house_ads_creative", "admin_house_ads_promo_interstitial",
    "admin_house_ads_promo_banner", "admin_house_ads_promo_app_open", "admin_sticky_monkey_override", "sm_level",
    "sm_days", "sm_last_day", "sm_sessions", "sm_session_mark", "sm_session_seq", "sm_best", "sm_total",
    "sm_since_best", "sm_today", "sm_fails_today", "sm_secs_base", "sm_shots_today", "sm_continue_offered",
    "sm_skip_offered", "sm_peak", "sm_recent_fails", "sm_recent_secs", "sm_beaten_level", "sm_day_rank",
    "admin_journey_day", "admin_exp_journey_point", "share_card_last", "share_card_fresh",
    "share_card_first_wall_invited", "share_card_first_wall_due", "share_card_board", "pass_share_last_day",
    "pass_share_offers", "force_pass_share", "tenure_share_streak_asked", "tenure_share_years_asked",
    "tenure_share_last_day", "force_tenure_share",
    "force_share_card_design", "push_punchy_last", "push_first_day_copy", "force_push_copy",
    "admin_jump_ahead_test", "admin_jump_ahead_override",
    "admin_jump_ahead_fail_base", "level_credit_jump_ahead", "l15_ceremony_fired", "last_share_tier", "last_rate_level",
    "rate_ask_dates", "rate_asks_made", "medal_pitch_count", "medal_pitch_last_level", "medal_pitch_last_pitched_level",
    "daily_promo_any", "continue_state_level", "continue_used_this_level", "continue_declines_this_level",
    "continue_fails_since_offer", "continue_declines_day", "offer_rskip_shown_today", "d0_recap_shown_date",
    "fail_close_shown_date", "stuck_route_shown_date", "second_session_card_date", "weekly_recap_shown_day",
    "fail_skip_streak", "pass_skip_streak", "fail_record_level", "fail_record_dots", "level_best_dots",
    "level_best_dots_level", "last_fail_closeness", "midnight_free_skip_level",
    "app_open_ad_day", "app_open_ads_today", "app_open_last_shown_utc", "collapsible_count", "collapsible_day",
    "collapsible_last_utc", "rewarded_skip_day", "rewarded_skips_today", "free_skip_ads_basis", "last_inter_shown",
    "50_first_trys", "100_first_trys", "250_first_trys", "500_first_trys", "250_dots_landed", "500_dots_landed",
    "1000_dots_landed", "2500_dots_landed", "5000_dots_landed", "7500_dots_landed", "10000_dots_landed",
    "25000_dots_landed", "50000_dots_landed", "75000_dots_landed", "100000_dots_landed", "500000_dots_landed",
    "1000000_dots_landed", "att_primed_shown", "comeback_card_shown_date", "second_session_nudged_date",
    "rate_sheet_requested_date", "week_goal_met_day", "week_goal_start_day",
    "week_goal_start_level", "new_levels_pending", "last_level_seen", "had_any_interruption",
    "level_ends_since_interruption", "daily_best_streak", "daily_first_offered_day", "daily_last_engaged_day",
    "daily_last_passed_day", "daily_passed_count", "daily_streak", "daily_tries", "daily_tries_day", "lvl_active_level",
    "lvl_active_secs", "last_pass_counted", "medal_dates", "replays_started", "continues_total",
    "forgiveness_granted_total", "ads_abandoned_total", "inter_gate_no_fill_total", "promo_jj_plus_counter",
    "promo_jj_plus_shown", "promo_custom_color_shown", "promo_custom_colors_counter", "promo_custom_zoom_counter",
    "promo_custom_zoom_shown", "promo_discord_counter", "promo_discord_shown", "promo_rate_counter", "promo_rate_shown",
    "promo_reminders_counter", "promo_replay_mode_shown", "promo_share_counter", "promo_share_shown",
    "total_inters_shown", "total_inters_shown_today", "total_app_open_ads_shown", "current_ad_counter", "AdFreeTime",
    "app_open_day", "ios_push_asks", "ios_push_last_ask_level", "ios_soft_push_available", "ios_one_off_dialog_state",
    "push_state", "last_local_push_sent", "daily_reminder_state", "reminder_24_time", "reminder_user_set",
    "reminder_retuned_on", "reminder_user_off_whole", "daily_challenge_reminder_state", "daily_history",
    "daily_history_base", "daily_attempts", "plus_top_score", "plus_about_view", "android_push_asks",
    "android_push_last_ask_level", "reminder_user_off", "share_ask_last_dol", "user_rated", "user_shared",
    "shared_app_today", "exp_new_install_day", "zoom_card_due", "completion_told_at"};
// clang-format on

constexpr std::string_view kModes[] = {"admin_experience_override",    "admin_midnight_override",
                                       "admin_phoenix_override",       "admin_house_ads_override",
                                       "admin_house_ads_creative",     "admin_house_ads_promo_interstitial",
                                       "admin_house_ads_promo_banner", "admin_house_ads_promo_app_open",
                                       "admin_sticky_monkey_override", "admin_jump_ahead_override"};

}  // namespace

std::span<const std::string_view> ModeKeys() { return kModes; }

std::vector<std::string> JourneyKeys() {
  std::vector<std::string> keys(std::begin(kJourney), std::end(kJourney));
  const std::set<std::string_view> known(std::begin(kJourney), std::end(kJourney));
  for (std::string& key : Stored_Keys())
    if (!known.contains(key) && Of_A_Family(key)) keys.push_back(std::move(key));
  return keys;
}

}  // namespace QV
