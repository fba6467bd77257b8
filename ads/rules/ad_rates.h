#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace QV::Policy {

// How many natural breaks of the game lie between two interstitials: by the curve that the remote "ad_rates_config_2"
// names for the day of life, or by the built-in one.
struct AdRates {
  static constexpr int Never = 5000;

  struct Input {
    int DayUser = 0;         // day of life
    int AdPhasingStart = 0;  // the level at the day's start
    int CurrentLevel = 0;
    int FailCount = 0;
    int TotalPlayDates = 0;
    int RoundsPlayed = 0;  // since the launch
    int AdsThisSession = 0;
    int LevelsSkipped = 0;
    bool FirstSession = false, SecondDay = false;
    bool FirstAttemptToday = false;
    float DotCompletionRatio = 0;  // of the last failed attempt
    double AdFreeSeconds = 0;      // played since the last full-screen ad
    double SessionSeconds = 0;
    int LastLimit = 5;
  };
  using Draw = int (*)(int low, int high);  // high excluded

  static int Limit(std::string_view config, const Input& input, Draw draw);
  // Until the next try after so many failed loads; cooldowns are "banner" and "inter".
  static int RetrySeconds(std::string_view config, std::string_view cooldown, int failures);
  // A member that is no text reads as absent, like a text that is no JSON.
  static std::optional<std::string> Field(std::string_view json, std::string_view node, std::string_view field);
};

}  // namespace QV::Policy
