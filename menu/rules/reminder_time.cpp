#include "menu/rules/reminder_time.h"

#include "base/numbers.h"

namespace QV::Policy {

constexpr int kDay = 24 * 60;

void ReminderTime::Step(int minutes) { Minutes = FloorMod(Minutes + minutes, kDay); }

std::string ReminderTime::MinuteText() const {
  const int minute = Minutes % 60;
  return (minute < 10 ? "0" : "") + Policy::Text(minute);
}

std::string ReminderTime::Text() const { return Policy::Text(Hour()) + ":" + MinuteText() + " " + std::string(AmPm()); }

PushSchedule::Time ReminderTime::Chosen() const {
  return Minutes == 0 ? PushSchedule::Time{10, 0} : PushSchedule::Time{Minutes / 60, Minutes % 60};
}

}  // namespace QV::Policy
