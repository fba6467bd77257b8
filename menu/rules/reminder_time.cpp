#include "menu/rules/reminder_time.h"

#include "base/dates.h"
#include "base/numbers.h"

namespace QV::Policy {

constexpr int kDay = 24 * 60;

void ReminderTime::Step(int minutes) { Minutes = FloorMod(Minutes + minutes, kDay); }

std::string ReminderTime::MinuteText() const {
  const int minute = Minutes % 60;
  return (minute < 10 ? "0" : "") + Policy::Text(minute);
}

std::string ReminderTime::Text() const { return Policy::Text(Hour()) + ":" + MinuteText() + " " + std::string(AmPm()); }

bool ReminderTime::TryParse(std::string_view stored, ReminderTime& time) {
  const auto read = ParseDate(stored, "H:m");
  if (read) time.Minutes = read->Hour() * 60 + read->Minute();
  return read.has_value();
}

std::string ReminderTime::Stored() const {
  return Minutes == 0 ? "10:0" : Policy::Text(Minutes / 60) + ":" + Policy::Text(Minutes % 60);
}

}  // namespace QV::Policy
