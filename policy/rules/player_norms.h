#pragma once
#include <span>

#include "policy/rules/player_context.h"

namespace QV::Policy {

// How many fails are usual for this player, and where they stand now.
struct PlayerNorms {
  enum class LevelBand { Unknown, Typical, Elevated, High, Extreme };

  // The lower median; 0 for fewer than 10 levels.
  static int PersonalFailNorm(std::span<const int> fails_per_completed_level);
  static bool HasPersonalHistory(int completed_levels, int personal_fail_norm);
  static int FailsVsPersonalNormPct(const PlayerContext& context);
  static LevelBand BandFor(const PlayerContext& context);
};

}  // namespace QV::Policy
