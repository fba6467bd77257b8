#pragma once
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace QV::Policy {

struct SharePhrasesCore;

// The opening sentence of a share. medal_level is the medal's boundary, 0 for none.
struct ShareText {
  static std::string MedalMoment(int medal_level);
  static std::string LevelPassed(int level, int attempts);
  static std::string Standing(int current_level, int medal_level);
  static std::string StreakRun(int days);
  static std::string Anniversary(int years);
  static std::string AttemptClause(int attempts);
  static std::string_view Article(std::string_view word);
  static std::string_view MedalName(int medal_level);
};

// The one thing a share may boast of besides.
struct ShareClaim {
  static constexpr std::string_view All[] = {"medal", "streak", "rank"};

  static bool StreakIsNameable(int streak_day);
  static bool RankIsNameable(int rank);
  static std::string StreakText(int streak_day);
  static std::string RankText(int rank);
  static std::string_view BestClaim(int medal_level, int streak_day, int rank);  // empty for none
};

// "Share jj 2 with …": printed on the card and put in front of the message.
struct SharePhrases {
  struct Pick {
    std::string Id = "none";
    std::string Text;
    bool Edgy = false;
    bool operator==(const Pick&) const = default;
  };
  static Pick None() { return {}; }

  static const std::vector<std::string>& DefaultNormal();
  static const std::vector<std::string>& DefaultEdgy();
  static bool Valid(std::string_view phrase);
  static std::vector<std::string> Parse(std::string_view list, const std::vector<std::string>& fallback);
  static std::string IdFor(std::string_view phrase);
  // Rolls are uniform: the first two below 100, the last below 100000.
  static Pick Choose(const SharePhrasesCore* core, int holdout_roll, int edgy_roll, int index_roll,
                     std::string_view last_id);
  static std::vector<std::string> All(const SharePhrasesCore* core);
  static std::string_view Lead(std::string_view phrase);  // the cards print lead and main as two lines
  static std::string Main(std::string_view phrase);
  static std::string MessageFor(const Pick& pick, std::string_view share_text);
};

// Sharing earns one thing, once: the custom colours.
struct ShareReward {
  static bool RewardIsAllowed(std::string_view reward_key) { return reward_key == "colour"; }
  static bool ShouldGrant(bool share_completed, bool already_granted) { return share_completed && !already_granted; }
  // Android only tells that a target was picked.
  static bool CallbackMeansCompleted(bool is_android) { return !is_android; }
};

struct ShareBadge {
  static bool Lit(std::span<const int> levels, bool pass_only, int current_level, bool played_today, bool level_passed);
};

}  // namespace QV::Policy
