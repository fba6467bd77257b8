#include "core/install.h"

#include <stdexcept>

#include "base/date_stamps.h"
#include "core/today.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "journal/rules/journal_texts.h"
#include "social/rules/reminders.h"

namespace QV {

namespace {
constexpr Stored<std::string> kId{"sb_install_id"}, kDate{"install_date"}, kPlayDates{"played_dates"};
constexpr Stored<int> kHour{"install_hour", -1};
}  // namespace

std::string QVInstall::Id() {
  return engine::Guard("QVInstall.Id", std::string(), [] {
    std::string id = kId.Get();
    if (!id.empty()) return id;
    id = engine::Random::Guid();
    kId.Set(id);
    if (kId.Get() != id) throw std::runtime_error("the install id could not be stored");
    ZSecurePrefs::Save();
    return id;
  });
}

void QVInstall::Begin() {
  const auto now = engine::Clock::Local();
  kDate.Set(Today());
  kHour.Set(Policy::InstallHour::Resolve(now.Hour(), now.Minute()));
}

int QVInstall::Day_Of_Life() {
  return engine::Guard("QVInstall.Day_Of_Life", 0,
                       [] { return Policy::JourneyMap::DayOfLife(kDate.Get(), engine::Clock::Local()); });
}

bool QVInstall::Begun() { return kDate.Has(); }
std::string QVInstall::Date() { return kDate.Get(); }
int QVInstall::Hour() { return kHour.Get(); }
void QVInstall::Correct_Hour(int hour) { kHour.Set(hour); }
void QVInstall::Correct_Date(Policy::DateTime day) { kDate.Set(Policy::DateStamps::Day(day)); }
std::string QVInstall::Play_Dates() { return kPlayDates.Get(); }
void QVInstall::Keep_Play_Dates(std::string_view dates) { kPlayDates.Set(dates); }

}  // namespace QV
