#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "base/dates.h"

namespace QV {

// This copy of the game on this phone.
struct QVInstall {
  static void Begin();  // its day and hour: at the first launch
  static bool Begun();
  static std::string Id();    // kept for its life; empty when it cannot be stored
  static int Day_Of_Life();   // whole local days since the install day
  static std::string Date();  // "05_03_2024"; empty before the first load, or while no clock was right
  static int Hour();          // of the day, -1: unknown
  static void Correct_Hour(int hour);

  // --- the days on which it was played
  static bool Add_Play_Date();            // this one; false when it is known, or can't be right
  static std::vector<int> Days_Played();  // that have come, the first one first
  static std::string Play_Dates();        // the same, "03_05_2024,03_07_2024"
  static bool Played_On(int day);
  static int Last_Play_Day();  // as they were added; 0: none
};

}  // namespace QV
