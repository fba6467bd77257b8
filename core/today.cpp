/*
 * Turns the device's clock into day numbers and date texts, and falls back on the last day played
 * when that clock lies before the build day. Day_Of applies the fallback to local and UTC days
 * alike; Today and Play_Date build on Local_Day.
 */
#include "core/today.h"

#include "base/numbers.h"
#include "core/install.h"
#include "engine/device.h"
#include "engine/time.h"

namespace QV {

static constexpr const char* kUtcStamp = "dd_MM_yyyy HH_mm_ssZ";

static int Day_Of(Policy::DateTime clock) {
  const int last = Clock_Is_Wrong() ? QVInstall::Last_Play_Day() : 0;
  return last ? last : static_cast<int>(clock.DayNumber());
}

bool Clock_Is_Wrong() { return engine::Clock::Local().DayNumber() < engine::Device::Get().built_on; }
bool Day_Is_Known() { return !Clock_Is_Wrong() || QVInstall::Last_Play_Day() > 0; }
int Calendar_Day() { return Day_Of(engine::Clock::Local()); }
// Adds one when the next day was played on: on day 19787 with 19788 already played, the answer
// stays 19788.
int Local_Day() { return Calendar_Day() + QVInstall::Played_On(Calendar_Day() + 1); }
Policy::DateTime Days_Ago(int days) { return Policy::DateTime::FromDayNumber(Local_Day() - days); }
int Utc_Day() { return Day_Of(engine::Clock::Utc()); }
std::string Today() { return Policy::DateStamps::Day(Days_Ago(0)); }
std::string Play_Date() { return Policy::FormatDate(Days_Ago(0), "MM_dd_yyyy"); }

std::string Now_Stamp() { return Policy::FormatDate(engine::Clock::Utc(), kUtcStamp); }

Policy::DateStamps::Reading Read_Stamp(std::string_view stamp) {
  const auto utc = Policy::ParseDate(stamp, kUtcStamp);
  if (!utc) return Policy::DateStamps::TryParse(stamp);
  // Shifts UTC to local time: at an offset of 60 minutes, 17:04:09Z reads 18:04:09.
  return {Policy::DateStamps::StampForm::Canonical,
          {utc->ticks + engine::Clock::OffsetMinutes() * Policy::DateTime::kMinute}};
}

int Stored_Day(std::string_view key, int today) {
  const std::string stored = Stored<std::string>(key).Get();
  const auto stamp = Policy::ParseDate(stored, "dd_MM_yyyy");
  const int day = stamp ? static_cast<int>(stamp->DayNumber()) : Policy::ParseInt(stored).value_or(0);
  return day >= 1 && day <= today ? day : 0;
}

void StoredToday::Set(int count) const {
  // Once the day changes Get answers 0, so the first Raise stores 1 under the new day.
  day_.Set(Today());
  count_.Set(count);
}

}  // namespace QV
