/*
 * Declares stateless rules for the time after a fail: where to go, what to show and which level to
 * replay.
 */
#pragma once
#include <string>
#include <string_view>

namespace QV::Policy {

// Where the game goes after a fail.
struct AutoRestartL30 {
  enum class Route { Menu, Game, GameThroughInterstitialGate, Dudi };
  static bool ArmMatters(int current_level, bool replay, bool plus);
  // Both limits are inclusive, and direct_through is tested first, so gated_through matters only
  // for levels above it.
  static Route FailRoute(int current_level, bool replay, bool plus, bool l30_on, int direct_through, int gated_through);
};

struct FailCard {
  static bool ShowsLines(int fail_count, bool replay, int min_fails);
  static float LinesShift(float stroke_bottom_y, float gap, float timestamp_y, float timestamp_height);
};

struct FailSideClose {
  static std::string LineFor(int days_on_this_level, int best_attempt_dots, int next_medal_level);
  static bool ShouldShow(bool enabled, std::string_view line, bool shown_today, bool arrival_owned);
};

struct ReplayPick {
  static int MaxLevel(int current_level, int last_level);
  // With a single level there is nothing else to pick, so 1 comes back even if it was the previous
  // level.
  static int FromRoll(int max_level, int previous, double roll);  // roll in 0..1; never the previous level
};

}  // namespace QV::Policy
