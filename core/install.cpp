#include "core/install.h"

#include <algorithm>
#include <stdexcept>

#include "base/date_stamps.h"
#include "core/today.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "journal/rules/journal_texts.h"
#include "progress/rules/player_days.h"
#include "social/rules/reminders.h"

namespace QV {

namespace {

using Policy::PlayerDays;

constexpr Stored<std::string> kId{"sb_install_id"}, kDate{"install_date"}, kPlayDates{"played_dates"};
constexpr Stored<int> kHour{"install_hour", -1};

// As they were added, each once: some lists name a day twice, and are repaired. Many ask in every frame.
const std::vector<int>& Days_Added() {
  static std::string read;
  static std::vector<int> days;
  if (const std::string stored = kPlayDates.Get(); stored != read) {
    days = PlayerDays::Read(stored);
    read = PlayerDays::Stored(days);
    if (read != stored) kPlayDates.Set(read);
  }
  return days;
}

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
  kDate.Set(Clock_Is_Wrong() ? "" : Today());
  kHour.Set(Policy::InstallHour::Resolve(now.Hour(), now.Minute()));
}

bool QVInstall::Begun() { return kDate.Has(); }

std::string QVInstall::Date() {
  const auto stored = Policy::ParseDate(kDate.Get(), "dd_MM_yyyy");
  const int day =
      PlayerDays::InstallDay(stored ? static_cast<int>(stored->DayNumber()) : 0, Days_Added(), Calendar_Day());
  return day ? Policy::DateStamps::Day(Policy::DateTime::FromDayNumber(day)) : "";
}

int QVInstall::Day_Of_Life() {
  return engine::Guard("QVInstall.Day_Of_Life", 0, [] {
    return Policy::JourneyMap::DayOfLife(Date(), Policy::DateTime::FromDayNumber(Local_Day()));
  });
}

int QVInstall::Hour() { return kHour.Get(); }
void QVInstall::Correct_Hour(int hour) { kHour.Set(hour); }

// --- the days on which it was played

bool QVInstall::Add_Play_Date() {
  if (Clock_Is_Wrong() || Played_On(Calendar_Day())) return false;
  std::vector<int> days = Days_Added();
  days.push_back(Calendar_Day());
  kPlayDates.Set(PlayerDays::Stored(days));
  return true;
}

std::vector<int> QVInstall::Days_Played() { return PlayerDays::Known(Days_Added(), Calendar_Day()); }
std::string QVInstall::Play_Dates() { return PlayerDays::Stored(Days_Played()); }
int QVInstall::Last_Play_Day() { return Days_Added().empty() ? 0 : Days_Added().back(); }
bool QVInstall::Played_On(int day) { return std::ranges::find(Days_Added(), day) != Days_Added().end(); }

}  // namespace QV
