#pragma once
#include <string>
#include <string_view>

#include "base/dates.h"

namespace QV {

// This copy of the game on this phone.
struct QVInstall {
  static void Begin();  // its day and hour: at the first launch
  static bool Begun();
  static std::string Id();    // kept for its life; empty when it cannot be stored
  static int Day_Of_Life();   // whole local days since the install day
  static std::string Date();  // "05_03_2024"; empty before the first load
  static int Hour();          // of the day, -1: unknown
  static void Correct_Hour(int hour);
  static void Correct_Date(Policy::DateTime day);
  static std::string Play_Dates();  // "03_05_2024,03_07_2024": the days on which it was opened
  static void Keep_Play_Dates(std::string_view dates);
};

}  // namespace QV
