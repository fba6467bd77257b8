#pragma once
#include <array>
#include <string>
#include <string_view>
#include <vector>

namespace QV::Policy {

// The index of a day among the days the player played; 0 is the install day. Testers may stage a later one.
struct JourneyDay {
  static constexpr std::array<int, 7> Stages = {-1, 0, 1, 3, 7, 14, 30};  // -1: live, nothing staged

  struct Inputs {
    int DaysPlayedIndex = 0;
    int DayOfLife = 0;
    int PlayDates = 0;
    bool FirstSession = false;

    bool operator==(const Inputs&) const = default;
  };

  static int IndexFromPlayDates(int distinct_days_played);
  static bool Allowed(bool admin_panel_enabled, bool is_editor, bool is_development_build);
  static int Normalise(int stored_stage);
  static std::string Label(int stage);
  static Inputs Simulated(int stage);
  static int EffectiveIndex(int real_distinct_days_played, int effective_stage);
};

// The tester panel's guide through a typical first month.
struct ExpJourney {
  struct Point {
    std::string Name;
    int Day = 0;
    int Level = 0;
    int FailsOnLevel = 0;
    int FailsTotal = 0;
    bool Fresh = false;  // starts from an empty save
    std::string Checks;  // what to look at
  };

  static const std::vector<Point>& Points();
  static int IndexOf(std::string_view name);    // -1: no such point
  static int NextIndex(std::string_view name);  // -1 after the last point
  static std::vector<int> PlayedDaysAgo(int day);
  static int StreakBefore(int day);
  static std::string Timing(const Point* point);
};

}  // namespace QV::Policy
