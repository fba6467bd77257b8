/*
 * Holds the defaults for a pass as plain members, which PlayCore inherits.
 */
#pragma once
#include <string>

#include "policy/rules/shipped.h"

namespace QV::Policy {

// A pass: its hold along the journey, its moves, and what a tap does.
struct PassCore {
  float pass_hold_seconds = 1.75f;
  float pass_hold_early_seconds = 1.75f;
  bool pass_choreography = false;
  bool outward_pass_moves = true;
  bool pass_tap_enabled = false;
  bool pass_tap_skip = true;
  float pass_tap_skip_min_seconds = 1;
  int pass_tap_skip_from_day = 1;
  bool pass_journey = true;
  // Three lists of five entries that have to keep equal length: the third column holds day 7,
  // scale 0.91 and maximum 3.9.
  std::string pass_journey_days = "1,3,7,14,30";
  std::string pass_journey_scale = "0.63,0.77,0.91,1.03,1.14";
  std::string pass_journey_max = "2.6,3.2,3.9,4.5,5.0";
  bool pass_adapt = true;
  int pass_skip_streak_soft = 3;
  int pass_skip_streak_hard = 6;
  float pass_tap_extend_seconds = 1;
  float pass_tap_max_seconds = 20;
  // Five taps make 1.75; a sixth would make 2.1, above the maximum of 2.
  float pass_tap_rev_per_tap = 0.35f;
  float pass_tap_rev_max = 2;
};

}  // namespace QV::Policy
