#pragma once
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "base/dates.h"

namespace QV::Policy {

// The ladder of medals. A medal is held from the moment the current level (the one to play next) is its boundary.
struct MedalArc {
  static constexpr int Count = 31;
  static constexpr std::string_view Names[Count] = {
      "Tin",       "Bronze",  "Iron",       "Steel",      "Copper",    "Silver",     "Bismuth",    "White Gold",
      "Rose Gold", "Gold",    "Palladium",  "Platinum",   "Titanium",  "Cobalt",     "Tungsten",   "Chromium",
      "Osmium",    "Iridium", "Carbon",     "Graphene",   "Obsidian",  "Ruby",       "Emerald",    "Sapphire",
      "Diamond",   "Mythril", "Adamantium", "Orichalcum", "Meteorite", "Neutronium", "Singularity"};
  static constexpr int Boundaries[Count] = {15,  30,  50,  70,  85,   100,  115,  125,  150, 175, 200,
                                            225, 250, 300, 350, 400,  425,  450,  500,  550, 600, 650,
                                            700, 750, 800, 900, 1000, 1100, 1200, 1300, 1400};

  static int ArcIndexFor(int level);           // the highest medal held at that level, −1 for none
  static std::string_view NameFor(int level);  // its name, empty for none
  static int EarnedCount(int level);
  static int ArcWonByPassing(int level);           // the medal that passing this level wins, −1 for none
  static std::string_view NextNameFor(int level);  // empty when no further medal can be reached
  static int NextBoundaryFor(int level);           // 0 when no further medal can be reached
  static bool Reachable(int boundary);
  static int ReachableCount();
  static bool EveryRungHasABoundary(std::span<const int> medal_tiers);
};

// Short upper-case medal texts; medal_level is a boundary.
struct MedalLabel {
  static bool Fits(std::string_view text);
  static bool IsFirstRung(int medal_level);
  static std::string Held(int medal_level) { return Held(medal_level, medal_level); }
  static std::string Held(int medal_level, int shown_level);  // as the player counts levels
  static std::string Earned(int medal_level);
  static std::string EarnedOnPass(int medal_level);
  static std::string Countdown(int levels_remaining, int next_medal_level);
};

struct ArcScreen {
  static std::string_view RowStateFor(int arc_index, int current_level);  // "earned", "current" or "locked"
  static bool MayOpenLevel(int level, int current_level, int last_level);
};

// The days on which medals were reached, stored as "15:04_10_2024|30:11_10_2024".
struct MedalDates {
  static std::map<int, std::string> Parse(std::string_view raw);  // boundary → day stamp
  static std::string Serialize(const std::map<int, std::string>& dates);
  static std::optional<DateTime> TryParseStamp(std::string_view stamp);
  static std::string Stamp(DateTime date);
  static std::string DisplayFor(std::string_view stamp);  // "4 Oct 2024", empty for a bad stamp
  // The index of the day on which the boundary was reached, −1 when the history cannot tell.
  static int ReachedDay(int boundary, std::span<const int> level_by_day);
};

}  // namespace QV::Policy
