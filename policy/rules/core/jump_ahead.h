#pragma once
#include "policy/rules/shipped.h"

namespace QV::Policy {

// The offer to jump ahead.
struct JumpAheadCore {
  bool jump_ahead_enabled = false;
  float jump_ahead_percent = 50;
  int jump_ahead_offer_level = 9;
  int jump_ahead_max_fails = 0;
  int jump_ahead_to_level = 20;
  int jump_ahead_challenge_level = 54;
  int jump_ahead_attempts = 3;
};

}  // namespace QV::Policy
