#pragma once
#include <string>
#include <string_view>

namespace QV::Policy {

// The text of the statistics panel, with its markup.
struct StatsCard {
  struct Facts {
    std::string RewardTarget;  // the next streak reward: "zoom", "none", or any other word for a free skip
    int RewardDays = 0;        // days still needed for it
    int NextMedalLevel = 0;    // below 1: every medal is held
    int WorldRank = 0;         // below 1: none
    int LevelsPassed = 0;
    int FirstTryPasses = 0;
    int DotsShot = 0;
    int DotsLanded = 0;
    int LevelFails = 0;
    int MostFailedLevel = 0;
    int CurrentStreak = 0;
    int LongestStreak = 0;
    int DaysPlayed = 0;
    std::string StartedOn;  // "4 Oct 2024"
  };

  static std::string Compose(const Facts& facts);
  static std::string Header(std::string_view text);
  static std::string Row(std::string_view label, std::string_view value);
  static std::string Days(int n);
  static std::string N(int n);                                      // 12,345
  static std::string RewardRow(std::string_view target, int days);  // empty for none
};

}  // namespace QV::Policy
