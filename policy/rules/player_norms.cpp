/*
 * Measures a player's fails on a level against two yardsticks: the median of their own past
 * levels, and the percentiles of the level itself.
 */
#include "policy/rules/player_norms.h"

#include <algorithm>
#include <cstdint>
#include <vector>

namespace QV::Policy {

int PlayerNorms::PersonalFailNorm(std::span<const int> fails_per_completed_level) {
  if (fails_per_completed_level.size() < 10) return 0;
  std::vector<int> sorted(fails_per_completed_level.begin(), fails_per_completed_level.end());
  std::sort(sorted.begin(), sorted.end());
  // Ten entries pick index 4 and eleven pick index 5, so an even count takes the lower of the two
  // middle ones.
  return sorted[(sorted.size() - 1) / 2];
}

bool PlayerNorms::HasPersonalHistory(int completed_levels, int personal_fail_norm) {
  // Matches the minimum of 10 in PersonalFailNorm; a norm of 0 counts as no history.
  return completed_levels > 9 && personal_fail_norm > 0;
}

int PlayerNorms::FailsVsPersonalNormPct(const PlayerContext& context) {
  if (!context.HasPersonalHistory || context.PersonalFailNorm < 1) return 0;
  // 64 bits keep the product from overflowing; 5 fails against a norm of 3 give 166.
  return static_cast<int>(std::int64_t{context.FailsOnThisLevel} * 100 / context.PersonalFailNorm);
}

PlayerNorms::LevelBand PlayerNorms::BandFor(const PlayerContext& context) {
  const LevelNorm::Norm& norm = context.LevelDifficulty;
  const int fails = context.FailsOnThisLevel;
  if (!norm.HasData) return LevelBand::Unknown;
  if (fails >= norm.FailsP90) return LevelBand::Extreme;
  if (fails > norm.FailsP75) return LevelBand::High;
  return fails > norm.FailsP50 ? LevelBand::Elevated : LevelBand::Typical;
}

}  // namespace QV::Policy
