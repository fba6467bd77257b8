/*
 * Holds the default settings for a mode played with lives; CorePolicy inherits them, and
 * CorePolicy::Fields gives the range for each number.
 */
#pragma once
#include <string>

#include "policy/rules/shipped.h"

namespace QV::Policy {

// Rounds with lives.
struct RoundsCore {
  bool rounds_v2_enabled = true;
  int rounds_lives = 5;
  int rounds_life_every = 5;  // 0: never
  int rounds_lives_max = 5;
  // This text must parse, or CorePolicy::Repair restores the shipped one.
  std::string rounds_bands = "1-20,21-50,51-100,101-200,201-400,401-700,701-1000,1001-last";
  int rounds_band_every = 2;
  std::string rounds_band_weights = "50,20,5";
  bool rounds_revive_enabled = true;
  int rounds_revive_per_run = 1;
  int rounds_revive_lives = 1;
  float rounds_revive_hold_seconds = 8;
  int rounds_entry_ad_percent = 33;
};

}  // namespace QV::Policy
