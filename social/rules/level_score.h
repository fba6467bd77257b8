#pragma once
#include <algorithm>
#include <cstdint>

namespace QV::Policy {

// The level board holds the level to play next: at most the one after the last.
struct LevelScore {
  enum RestoreOutcome { Restored, UpToDate, NothingFound };

  static constexpr bool IsPostable(std::int64_t score, int last_level) {
    return last_level > 0 && score >= 1 && score <= last_level + 1;
  }
  // The level that a score found there leads to; 0 when the player is as far already.
  static constexpr int RestoreTarget(std::int64_t remote_score, int current_level, int last_level) {
    const std::int64_t level = std::min<std::int64_t>(remote_score, last_level + 1);
    return last_level > 0 && level >= 1 && level > current_level ? static_cast<int>(level) : 0;
  }
  static constexpr RestoreOutcome Outcome(std::int64_t remote_score, int current_level, int last_level) {
    if (RestoreTarget(remote_score, current_level, last_level) > 0) return Restored;
    return remote_score < 1 ? NothingFound : UpToDate;
  }
};

}  // namespace QV::Policy
