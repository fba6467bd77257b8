/*
 * Sets the defaults for scoring how stuck a player is and for the help that follows: weights,
 * floors, thresholds and a switch for single aids. The tracker starts switched off, and
 * Experiments gives its treatment a share of 0 until sticky_enabled is true.
 */
#pragma once
#include "policy/rules/shipped.h"

namespace QV::Policy {

// The tracker of players who are stuck, and what helps them.
struct StickyCore {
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
  // The three scores may not fall from one to the next: CorePolicy::Fields uses working as the
  // floor of stuck, and stuck as the floor of stale.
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
};

}  // namespace QV::Policy
