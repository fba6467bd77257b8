/*
 * Compares the last level seen with the last level that exists and decides whether to announce new
 * ones. The second flag is true exactly when the seen level moves to last_level.
 */
#include "progress/rules/new_levels.h"

namespace QV::Policy {

NewLevelsDetection NewLevels::Detect(int last_level_seen, int last_level, int current_level) {
  const auto keep = [&](std::string_view reason) { return NewLevelsDetection{false, false, last_level_seen, reason}; };
  if (last_level <= 0 || last_level_seen == last_level) return keep("no_new_content");
  if (last_level_seen < 1) return {false, true, last_level, "first_run"};
  if (last_level_seen > last_level) return keep("seen_is_ahead");
  // Only a player who had passed everything seen gets the news: seen 480, last 500, current 481
  // announces, current 300 does not.
  if (last_level_seen < current_level) return {true, true, last_level, "announce"};
  return {false, true, last_level, "not_at_ceiling"};
}

}  // namespace QV::Policy
