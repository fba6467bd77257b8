#include "core/today.h"

#include "base/numbers.h"
#include "core/install.h"
#include "engine/device.h"
#include "engine/time.h"

namespace QV {

static constexpr const char* kUtcStamp = "dd_MM_yyyy HH_mm_ssZ";

static int Clocks_Day() { return static_cast<int>(engine::Clock::Local().DayNumber()); }
bool Clock_Is_Wrong() { return Clocks_Day() < engine::Device::Get().built_on; }
int Calendar_Day() {
  const int last = Clock_Is_Wrong() ? QVInstall::Last_Play_Day() : 0;
  return last ? last : Clocks_Day();
}
int Local_Day() { return Calendar_Day() + QVInstall::Played_On(Calendar_Day() + 1); }
Policy::DateTime Days_Ago(int days) { return Policy::DateTime::FromDayNumber(Local_Day() - days); }
int Utc_Day() { return static_cast<int>(engine::Clock::Utc().DayNumber()); }
std::string Today() { return Policy::DateStamps::Day(Days_Ago(0)); }
std::string Play_Date() { return Policy::FormatDate(Days_Ago(0), "MM_dd_yyyy"); }

std::string Now_Stamp() { return Policy::FormatDate(engine::Clock::Utc(), kUtcStamp); }

Policy::DateStamps::Reading Read_Stamp(std::string_view stamp) {
  const auto utc = Policy::ParseDate(stamp, kUtcStamp);
  if (!utc) return Policy::DateStamps::TryParse(stamp);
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
  day_.Set(Today());
  count_.Set(count);
}

}  // namespace QV
