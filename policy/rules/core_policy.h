#pragma once
#include "policy/rules/policy_base.h"

namespace QV::Policy {

namespace Shipped {  // the long texts of the shipped record
extern const char* const house_apps;
extern const char* const ios_developer_page;
extern const char* const android_developer_page;
extern const char* const punchy_lines;
extern const char* const normal_phrases;
extern const char* const edgy_phrases;
}  // namespace Shipped

// Feel, staged presentation, experiments and whatever has no record of its own.
struct CorePolicy : PolicyBase {
  static constexpr std::string_view PolicyKey = "core_v1";
  static constexpr int RevealDayMax = 3650;

  // Experiments and simple mode. A percent is the share of installs that get the treatment.
  bool simple_mode = true;
  int holdout_percent = 0;
  int adgate_percent = 0;
  int autorestart_percent = 0;
  int attlaunch_percent = 0;
  float midnight_percent = 0;
  bool midnight_active = true;
  std::string midnight_ladder = "1,2,3,4,5,6,8,10,12,14,15,19,23,24,25,26,27,28,29,30";
  float midnight_fail_seconds = 0.85f;
  float midnight_pass_seconds = 1.5f;
  int midnight_free_skip_fails = 80;  // 0: never
  bool smooth_rotation = true;

  // House ads: our own creatives in the slots of paid ads
  bool house_ads_enabled = false;
  bool house_ads_interstitial = true;
  bool house_ads_banner = true;
  bool house_ads_app_open = true;
  float house_ads_close_seconds = 5;
  float house_ads_app_open_close_seconds = 3;
  bool house_ads_ios = true;
  bool house_ads_android = false;
  bool house_ads_offline = true;
  std::string house_ads_promo_interstitial = "campaign";
  std::string house_ads_promo_banner = "campaign";
  std::string house_ads_promo_app_open = "campaign";
  std::string house_ads_interstitial_mode = "nofill";
  std::string house_ads_banner_mode = "nofill";
  std::string house_ads_app_open_mode = "nofill";

  // The row of our other apps
  bool house_apps_enabled = true;
  int house_apps_min_play_dates = 0;
  int house_apps_min_level = 0;
  int house_apps_each_side = 3;
  std::string house_apps_list = Shipped::house_apps;
  std::string house_apps_ios_fallback_url = Shipped::ios_developer_page;
  std::string house_apps_android_fallback_url = Shipped::android_developer_page;
  std::string house_apps_ios_campaign = "jj_house";

  // Stuck-player tracker
  bool sticky_enabled = false;
  float sticky_percent = 50;
  int sticky_max_day_of_life = 30;
  float sticky_w_fails = 1;
  float sticky_w_time = 0.5f;
  float sticky_w_days = 1;
  float sticky_w_sessions = 0.5f;
  float sticky_w_plateau = 1;
  float sticky_fails_floor = 20;
  float sticky_fails_typical_multiple = 3;
  float sticky_time_floor_seconds = 300;
  float sticky_time_typical_multiple = 3;
  int sticky_plateau_fails = 10;
  int sticky_improving_fails = 3;
  float sticky_working_score = 1;
  float sticky_stuck_score = 2.5f;
  float sticky_stale_score = 4;
  int sticky_today_min_fails = 15;
  float sticky_today_min_seconds = 300;
  bool sticky_last_shot = true;
  int sticky_last_shots_stuck = 1;
  int sticky_last_shots_stale = 2;
  int sticky_last_shot_max_dots_left = 2;
  float sticky_last_shot_min_progress = 0.75f;
  bool sticky_last_shot_paid_first = true;
  bool sticky_skip_offer = true;
  bool sticky_extra_continue = true;
  bool sticky_best_label = true;
  bool sticky_menu_line = true;
  bool sticky_reminder = true;
  bool sticky_beaten_moment = true;

  // Notification permission and the reminders card
  bool push_ask_at_launch = true;
  bool push_soft_card = false;
  bool reminders_card = true;
  std::vector<int> reminders_card_levels{56, 86, 101, 114, 175, 225, 275, 400, 500, 600};
  bool android_reminder_on_grant = true;

  // Camera, fail beat and pass hold
  float game_camera_y = 0.25f;
  float game_camera_size = 5.05f;
  float fail_hold_early_seconds = 0.35f;
  float fail_hold_seconds = 0.8f;
  float fail_hold_last_dot_seconds = 0.35f;
  float fail_shake_amplitude = 0.13f;
  float fail_shake_hz = 36;
  float progress_lean = 0.02f;
  int overlap_flash_min = 3;
  int overlap_flash_max = 10;
  float overlap_flash_coverage = 0.8f;
  float overlap_flash_on_seconds = 0.09f;
  float overlap_flash_off_seconds = 0.08f;
  float corner_logo_size = 79.2f;  // 0: hidden
  float fail_hold_max_seconds = 1.15f;
  bool fail_tap_to_skip = true;
  bool fail_tap_to_skip_install_day = false;
  bool continue_decline_cuts = true;
  float continue_offer_hold_seconds = 5.5f;
  float pass_hold_seconds = 1.75f;
  float pass_hold_early_seconds = 1.75f;
  int fail_direct_reload_max_level = 14;
  int fail_gated_reload_max_level = 19;
  bool att_at_launch = true;
  int fail_card_lines_min_fails = 10;
  float cold_launch_cover_fade_seconds = 0.25f;
  bool launch_logo_handover = true;
  float launch_logo_handover_seconds = 0.6f;
  bool left_hand_mode_enabled = true;
  bool pass_choreography = false;
  bool outward_pass_moves = true;
  int install_day_send_seconds = 300;

  // Ririvuv, and ad mediation ("off", "shadow" or "live")
  bool phoenix_enabled = false;
  int phoenix_percent = 5;
  int phoenix_rest_fails = 20;
  std::string mediation_mode = "off";
  int mediation_percent = 0;
  bool mediation_interstitial = true;
  bool mediation_rewarded = true;
  bool mediation_banner = true;
  bool mediation_app_open = true;
  std::string mediation_unit_ios_interstitial;
  std::string mediation_unit_ios_rewarded;
  std::string mediation_unit_ios_banner;
  std::string mediation_unit_ios_app_open;
  std::string mediation_unit_android_interstitial;
  std::string mediation_unit_android_rewarded;
  std::string mediation_unit_android_banner;
  std::string mediation_unit_android_app_open;

  // Feel before its reveal day
  bool enlarge_shrink_as_designed = true;
  bool enlarge_grow_as_designed = false;
  bool fail_zoom = false;
  bool classic_shake = true;
  bool ios_120_fps = false;
  bool classic_dot_feel = true;
  int medal_header_level = 30;
  bool medal_header_install_day = false;
  bool classic_labels = true;

  // Surfaces of simple mode. A reveal day is the index of a played day, 0 for the first; -1 is never.
  bool minimal_menu = true;
  bool suppress_cards = true;
  bool share_ask_first_wall = true;
  bool daily_promo_on_fail = false;
  bool daily_challenge_reminder = false;
  bool auto_share_prompt = false;
  int reveal_streak_pill_day = 0;
  int streak_pill_min_level = 30;  // 0: never held back
  int reveal_medal_ceremony_day = 1;
  int reveal_best_toast_day = -1;
  int reveal_daily_button_day = 3;
  int reveal_daily_reminder_day = 3;
  int reveal_daily_promo_day = 3;
  int reveal_second_session_day = -1;
  int reveal_week_goal_day = 3;
  int reveal_arc_screen_day = 3;
  int reveal_fail_toasts_day = -1;
  int reveal_weekly_recap_day = 7;
  int reveal_victory_lap_day = 7;
  int reveal_new_levels_day = 7;
  int reveal_breather_day = 7;
  int reveal_auto_share_day = 3;
  int reveal_share_moment_day = 0;

  // Share cards and the ask on the pass screen
  bool share_cards = true;
  int share_card_min_tries = 20;
  bool share_card_time_line = true;
  bool share_card_refined = true;
  bool share_card_level_green = true;
  bool share_card_v2_enabled = true;
  int share_card_v2_percent = 50;
  bool share_card_first_wall_invite = false;
  bool pass_share_enabled = true;
  int pass_share_min_tries = 20;
  float pass_share_extra_seconds = 2;
  int pass_share_max_offers = 12;
  bool pass_share_plain_banner = true;

  // Streak and anniversary shares
  bool tenure_share_enabled = true;
  int tenure_share_percent = 50;
  std::vector<int> tenure_share_streak_days{7, 30, 100, 365};
  int tenure_share_streak_max_asks = 4;
  int tenure_share_anniversary_max_asks = 10;
  int tenure_share_window_days = 7;
  int tenure_share_min_days_between = 7;

  // Rounds with lives
  bool rounds_v2_enabled = true;
  int rounds_lives = 5;
  int rounds_life_every = 5;  // 0: never
  int rounds_lives_max = 5;
  std::string rounds_bands = "1-20,21-50,51-100,101-200,201-400,401-700,701-1000,1001-last";
  int rounds_band_every = 2;
  std::string rounds_band_weights = "50,20,5";
  bool rounds_revive_enabled = true;
  int rounds_revive_per_run = 1;
  int rounds_revive_lives = 1;
  float rounds_revive_hold_seconds = 8;
  int rounds_entry_ad_percent = 33;

  // Reminder copy ("Title~Body|…", {L} is the level) and share phrases
  bool push_punchy_enabled = true;
  int push_punchy_percent = 50;
  std::string push_punchy_lines = Shipped::punchy_lines;
  bool share_phrases = true;
  int share_phrase_edgy_percent = 30;
  int share_phrase_holdout_percent = 20;
  std::string share_phrases_normal = Shipped::normal_phrases;
  std::string share_phrases_edgy = Shipped::edgy_phrases;

  // Near-miss cards and the jump-ahead offer
  bool share_card_real_board = true;
  bool share_card_near_miss = true;
  int share_card_near_miss_left = 2;
  bool jump_ahead_enabled = false;
  float jump_ahead_percent = 50;
  int jump_ahead_offer_level = 9;
  int jump_ahead_max_fails = 0;
  int jump_ahead_to_level = 20;
  int jump_ahead_challenge_level = 54;
  int jump_ahead_attempts = 3;

  // Feel stages and the fail cinematic
  int reveal_milestones_day = 7;
  int reveal_d0_recap_day = -1;
  int reveal_pass_animation_day = 1;
  int reveal_feel_day = 3;
  int reveal_fail_animation_day = 30;  // -1: never
  int fail_cinematic_start_day = 2;
  float fail_zoom_first_closeness = 0.9f;
  float fail_cinematic_first_max_seconds = 2;
  float fail_journey_max_seconds = 5;
  float fail_zoom_first_depth = 0.5f;
  float fail_moment_boost = 0.5f;
  bool fail_adapt_enabled = true;
  int fail_skip_streak_soft = 3;
  int fail_skip_streak_hard = 6;
  int fail_session_long_budget = 3;
  float fail_long_seconds = 3;
  int fail_rage_quit_limit = 2;  // 0: never
  bool fail_red_pulse = true;
  bool fail_graze_beat_fix = true;

  // Pass tap, and the pass hold along the journey
  bool pass_tap_enabled = false;
  bool pass_tap_skip = true;
  float pass_tap_skip_min_seconds = 1;
  int pass_tap_skip_from_day = 1;
  bool pass_journey = true;
  std::string pass_journey_days = "1,3,7,14,30";
  std::string pass_journey_scale = "0.63,0.77,0.91,1.03,1.14";
  std::string pass_journey_max = "2.6,3.2,3.9,4.5,5.0";
  bool pass_adapt = true;
  int pass_skip_streak_soft = 3;
  int pass_skip_streak_hard = 6;
  float pass_tap_extend_seconds = 1;
  float pass_tap_max_seconds = 20;
  float pass_tap_rev_per_tap = 0.35f;
  float pass_tap_rev_max = 2;

  // Mechanics and the 3D view
  bool kk_queue_gaps = true;
  bool kk_choose_symbol = true;
  std::string jj2_mechanics_off;
  bool view_3d_enabled = true;
  bool fail_spin_enabled = true;
  float fail_spin_seconds = 0.85f;
  float fail_spin_dwell_seconds = 0.45f;
  float fail_spin_min_degrees = 45;
  float fail_spin_elevation_degrees = 50;
  float fail_spin_frame_share = 0.6f;

  std::string_view Key() const override { return PolicyKey; }
  void Fields(FieldVisitor& visitor) override;

 protected:
  void Repair(PolicyValidation& validation) override;
};

inline const CorePolicy& CoreOrDefault(const CorePolicy* core) { return OrShipped(core); }

}  // namespace QV::Policy
