/*
 * Decides what follows a fail: the next route, which lines the fail card and side close show, and
 * which level a replay picks. Each function works from its arguments alone, so the caller supplies
 * counts, switches and the random roll.
 */
#include "game/outcome/rules/fail_routing.h"

#include <algorithm>

namespace QV::Policy {

bool AutoRestartL30::ArmMatters(int current_level, bool replay, bool plus) {
  return !replay && !plus && current_level >= 16 && current_level <= 30;
}

AutoRestartL30::Route AutoRestartL30::FailRoute(int current_level, bool replay, bool plus, bool l30_on,
                                                int direct_through, int gated_through) {
  // The order sets the priority: plus beats replay, and both beat the level limits.
  if (plus) return Route::Dudi;
  if (replay) return Route::Menu;
  if (current_level <= direct_through) return Route::Game;
  const bool gated = current_level <= gated_through || (l30_on && ArmMatters(current_level, replay, plus));
  return gated ? Route::GameThroughInterstitialGate : Route::Menu;
}

bool FailCard::ShowsLines(int fail_count, bool replay, int min_fails) {
  return min_fails >= 1 && fail_count >= min_fails && !replay;
}

// Never positive: the lines only move down, clear of the timestamp.
float FailCard::LinesShift(float stroke_bottom_y, float gap, float timestamp_y, float timestamp_height) {
  // Half the height is taken off because timestamp_y is treated as the middle of the timestamp.
  return std::min(stroke_bottom_y - gap - timestamp_height / 2 - timestamp_y, 0.f);
}

std::string FailSideClose::LineFor(int days_on_this_level, int best_attempt_dots, int next_medal_level) {
  if (days_on_this_level > 1) return "days_on_level";
  return best_attempt_dots < 1 && next_medal_level > 0 ? "next_target" : "best_attempt";
}

bool FailSideClose::ShouldShow(bool enabled, std::string_view line, bool shown_today, bool arrival_owned) {
  return enabled && !line.empty() && !shown_today && !arrival_owned;
}

int ReplayPick::MaxLevel(int current_level, int last_level) { return std::max(1, std::min(current_level, last_level)); }

int ReplayPick::FromRoll(int max_level, int previous, double roll) {
  if (max_level < 2) return 1;
  // The cap keeps the pick within max_level, and a NaN roll becomes 0.
  roll = roll > 0 ? std::min(roll, 0.999999999) : 0;
  if (previous < 1 || previous > max_level) return static_cast<int>(roll * max_level) + 1;
  // Draws from one level fewer, then steps over the previous one. With 5 levels, previous 3 and
  // roll 0.5, the pick is 3 and becomes 4.
  const int pick = static_cast<int>(roll * (max_level - 1)) + 1;
  return pick < previous ? pick : pick + 1;
}

}  // namespace QV::Policy
