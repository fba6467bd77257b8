#pragma once
#include <string>
#include <vector>

#include "core/widgets.h"

namespace QV {

// Weeks of days under the letters of their weekdays, Monday first. Older weeks scroll away above the last four.
class DayGrid {
 public:
  struct Day {
    int kind = 0;  // of Policy::DailyCalendar
    int day_of_month = 1;
    std::string below;  // under the number: the level reached that day
  };
  static engine::Vec2 Room(int rows);  // that it takes on a card
  static void Build(const Widgets& on, const std::vector<Day>& days);
};

}  // namespace QV
