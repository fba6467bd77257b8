#pragma once
#include <string>

#include "policy/rules/shipped.h"

namespace QV::Policy {

// Midnight: a ladder of its own, quick retries.
struct MidnightCore {
  float midnight_percent = 0;
  bool midnight_active = true;
  std::string midnight_ladder = "1,2,3,4,5,6,8,10,12,14,15,19,23,24,25,26,27,28,29,30";
  float midnight_fail_seconds = 0.85f;
  float midnight_pass_seconds = 1.5f;
  int midnight_free_skip_fails = 80;  // 0: never
};

}  // namespace QV::Policy
