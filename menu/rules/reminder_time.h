#pragma once
#include <string>
#include <string_view>

#include "social/rules/reminders.h"

namespace QV::Policy {

// A time of day in quarters of an hour, as twelve-hour clocks show it.
struct ReminderTime {
  int Minutes = 10 * 60;  // since midnight

  static constexpr int Quarter = 15;
  void Step(int minutes);  // round the clock
  int Hour() const { return Minutes / 60 % 12 == 0 ? 12 : Minutes / 60 % 12; }
  std::string MinuteText() const;
  std::string_view AmPm() const { return Minutes < 12 * 60 ? "am" : "pm"; }
  std::string Text() const;  // "8:00 pm"

  static ReminderTime Of(PushSchedule::Time time) { return {time.hour * 60 + time.minute}; }
  PushSchedule::Time Chosen() const;  // midnight itself becomes ten o'clock
};

}  // namespace QV::Policy
