#pragma once
#include <array>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/dates.h"

namespace QV::Policy {

// What happened on one day of the player's life with the game.
struct JourneyDayEntry {
  int Lvl = 0;                                 // highest level
  int F = 0, Ads = 0, S = 0, Sec = 0;          // fails, full-screen ads, sessions, seconds
  int L0 = 0, P = 0, K = 0, Dp = 0;            // first level, levels passed, levels advanced without play, days played
  int Fz = 0, Fk = 0, Fr = 0, Fq = 0, Fa = 0;  // fails zoomed, skipped, retried at once, quit after, adapted
  int Mt = 0;                                  // 1: the Midnight experience ran
  int Sm = 0;                                  // stuck-player rank, 0 to 3
  bool HasCurve = false, HasFailUx = false;    // entries of older versions lack L0 to Dp, or Fz to Sm

  bool operator==(const JourneyDayEntry&) const = default;
};

// Day entries and pass records as the journal stores and reports them.
struct LevelCurve {
  static constexpr std::array<std::string_view, 5> FailUxKeys{"fz", "fk", "fr", "fq", "fa"};

  static JourneyDayEntry NewDay(int current_level, int days_played_index);
  static std::optional<JourneyDayEntry> ParseDay(std::string_view text);
  static std::string FormatDay(const JourneyDayEntry& entry);
  static void AppendDayJson(std::string& json, const JourneyDayEntry& entry);
  static bool Apply(JourneyDayEntry& entry, std::string_view field, int amount);  // false: an unknown field
  static int LevelsAdvanced(int from, int to);
  static int DaysPlayedIndexAt(std::string_view played_dates, std::string_view today);

  // A pass record: fails and wall-clock seconds; with a measured level also active seconds, calendar days on the level,
  // day of life and days-played index.
  static std::vector<int> PassRecord(int fails, int wall_seconds, int active_seconds, int days_on_level,
                                     int day_of_life, int days_played_index);
  static std::vector<int> MergePass(std::span<const int> existing, std::span<const int> incoming);
  static std::vector<int> Copy(std::span<const int> record, int n);
  static std::optional<std::vector<int>> ParsePass(std::span<const std::string> after_the_level);
  static std::string FormatPass(std::span<const int> record);
  static std::string PassJson(std::span<const int> record);
  static int DaysOnLevel(DateTime first_entry, DateTime pass);  // both local

  static int Int(std::string_view text);  // 0 for what is no number
  static int Sat(int a, int b);
};

}  // namespace QV::Policy
