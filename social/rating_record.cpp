#include "social/rating_record.h"

#include <algorithm>

#include "base/numbers.h"
#include "core/install.h"
#include "core/preferences.h"
#include "core/stored.h"
#include "core/today.h"
#include "progress/rules/engagement.h"

namespace QV {
namespace {

using Policy::RateRoute;

constexpr Stored<std::string> kAskDays{"rate_ask_dates"};  // "06_03_2026,07_03_2026"
constexpr Stored<int> kAsks{"rate_asks_made"};
constexpr Stored<std::string> kSheet{"rate_sheet_requested_date"};

std::string Ask_Stamps() {
  std::string stamps = kAskDays.Get();
  const int count = stamps.empty() ? kAsks.Get() : 0;
  if (count <= 0) return stamps;
  // Older installs kept a count without days: the asks count as made on the install day.
  std::string install_day = QVInstall::Date();
  if (install_day.empty()) install_day = Today();
  stamps = Policy::Join(std::vector<std::string>(static_cast<std::size_t>(count), install_day), ",");
  kAskDays.Set(stamps);
  kAskDays.Save();
  return stamps;
}

// The days that can be read; `garbled` counts the others.
std::vector<std::int64_t> Ask_Days(int* garbled = nullptr) {
  std::vector<std::int64_t> days;
  for (const std::string& stamp : Policy::Split(Ask_Stamps(), ',')) {
    if (stamp.empty()) continue;
    if (const auto day = Policy::ParseDate(Policy::Trim(stamp), "dd_MM_yyyy"))
      days.push_back(day->DayNumber());
    else if (garbled)
      ++*garbled;
  }
  return days;
}

}  // namespace

int QVRating::Asks_Made(int window_days) {
  int garbled = 0;
  const std::int64_t today = Local_Day(), cut_off = today - std::max(window_days, 0);
  const auto days = Ask_Days(&garbled);
  const auto counts = [&](std::int64_t day) { return day > cut_off && day <= today; };
  return garbled + static_cast<int>(std::ranges::count_if(days, counts));
}

int QVRating::Days_Since_Last_Ask() {
  const std::int64_t today = Local_Day();
  int fewest = -1;
  for (const std::int64_t day : Ask_Days())
    if (const int days = static_cast<int>(today - day); days >= 0 && (fewest < 0 || days < fewest)) fewest = days;
  return fewest;
}

void QVRating::Note_Ask(QVPreferences& state) {
  const std::string stamps = Ask_Stamps();
  kAskDays.Set(stamps.empty() ? Today() : stamps + "," + Today());
  kAsks.Raise();
  state.Keep(&QVPreferences::last_rate_level, state.current_level);
}

void QVRating::Note_Rated(QVPreferences& state) { state.Keep(&QVPreferences::user_rated, true); }

int QVRating::Days_Since_Sheet() {
  return Stored_Day(kSheet.key(), Local_Day()) ? RateRoute::DaysSince(kSheet.Get(), Days_Ago(0)) : -1;
}

void QVRating::Note_Sheet() {
  kSheet.Set(RateRoute::Stamp(Days_Ago(0)));
  kSheet.Save();
}

}  // namespace QV
