#include "core/today.h"

#include "base/date_stamps.h"
#include "base/numbers.h"
#include "engine/time.h"

namespace QV {

std::string Today() { return Policy::DateStamps::Day(engine::Clock::Local()); }
std::string Play_Date() { return Policy::FormatDate(engine::Clock::Local(), "MM_dd_yyyy"); }
std::string Now_Stamp() { return Policy::DateStamps::Format(engine::Clock::Local()); }
int Local_Day() { return static_cast<int>(engine::Clock::Local().DayNumber()); }
int Utc_Day() { return static_cast<int>(engine::Clock::Utc().DayNumber()); }

int Stored_Day(std::string_view key, int today) {
  const std::string stored = Stored<std::string>(key).Get();
  const auto stamp = Policy::ParseDate(stored, "dd_MM_yyyy");
  const int day = stamp ? static_cast<int>(stamp->DayNumber()) : Policy::ParseInt(stored).value_or(0);
  return day >= 1 && day <= today ? day : 0;
}

void StoredToday::Set(int count) const {
  day_.Set(Today());
  count_.Set(count);
}

}  // namespace QV
