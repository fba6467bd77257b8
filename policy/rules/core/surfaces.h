#pragma once
#include "policy/rules/shipped.h"

namespace QV::Policy {

// What simple mode shows, and from which day. A reveal day is the index of a played day, 0 for the first; -1 is
// never.
struct SurfacesCore {
  int fail_card_lines_min_fails = 10;
  bool left_hand_mode_enabled = true;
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
  int reveal_milestones_day = 7;
  int reveal_d0_recap_day = -1;
};

}  // namespace QV::Policy
