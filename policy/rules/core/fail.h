/*
 * Gives the defaults for what happens on a fail, as plain members with no code of their own.
 * PlayCore inherits this record together with four others, so a member name used in two of them
 * would be ambiguous there; the fail_ prefix on most names helps to keep them apart.
 */
#pragma once
#include "policy/rules/shipped.h"

namespace QV::Policy {

// A fail: its hold, shake, cinematic and spin, and the way back into play.
struct FailCore {
  float fail_hold_early_seconds = 0.35f;
  float fail_hold_seconds = 0.8f;
  float fail_hold_last_dot_seconds = 0.35f;
  float fail_shake_amplitude = 0.13f;
  float fail_shake_hz = 36;
  // With 0.09 seconds on and 0.08 off, one flash takes 0.17, so three take 0.51 and ten 1.7.
  int overlap_flash_min = 3;
  int overlap_flash_max = 10;
  float overlap_flash_coverage = 0.8f;
  float overlap_flash_on_seconds = 0.09f;
  float overlap_flash_off_seconds = 0.08f;
  float fail_hold_max_seconds = 1.15f;
  bool fail_tap_to_skip = true;
  bool fail_tap_to_skip_install_day = false;
  bool continue_decline_cuts = true;
  float continue_offer_hold_seconds = 5.5f;
  int fail_direct_reload_max_level = 14;
  int fail_gated_reload_max_level = 19;
  bool fail_zoom = false;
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
  bool fail_spin_enabled = true;
  float fail_spin_seconds = 0.85f;
  float fail_spin_dwell_seconds = 0.45f;
  float fail_spin_min_degrees = 45;
  float fail_spin_elevation_degrees = 50;
  float fail_spin_frame_share = 0.6f;
};

}  // namespace QV::Policy
