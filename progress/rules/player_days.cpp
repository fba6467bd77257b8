/*
 * Stored play dates become day numbers, and the streak is worked out from those. Read keeps the
 * order in which days were added, which InstallDay needs; Known sorts them, which PlayStreak::Of
 * needs. Of replays the days after each remembered base and takes the longest result, so one bad
 * base can't shorten the streak. Remember keeps the list of bases short.
 */
#include "progress/rules/player_days.h"

#include <algorithm>
#include <set>

#include "base/dates.h"
#include "base/numbers.h"
#include "progress/rules/streak_rewards.h"

namespace QV::Policy {
namespace {

constexpr std::size_t kMostBases = 20;
constexpr const char* kPlayDate = "MM_dd_yyyy";

// Replays the days after the base. Missed and Before are overwritten at each step, so they
// describe the last day played: after day 11, day 13 gives a Missed of 1. Without a base, last is
// 0 and the first day counts as none missed.
PlayStreak::Run Since(const StreakPolicy* policy, std::span<const int> known, PlayStreak::Base base) {
  PlayStreak::Run run{.Streak = base.Streak};
  int last = base.Day;
  for (const int day : known) {
    if (day <= base.Day) continue;
    run.Missed = last > 0 ? day - last - 1 : 0;
    run.Before = run.Streak;
    run.Streak = StreakDecisions::StreakAfterAbsence(policy, run.Before, run.Missed) + 1;
    last = day;
  }
  return run;
}

}  // namespace

std::vector<int> PlayerDays::Read(std::string_view played_dates) {
  std::vector<int> days;
  std::set<int> known;
  for (const std::string& date : Split(played_dates, ','))
    if (const auto day = ParseDate(date, kPlayDate); day && known.insert(static_cast<int>(day->DayNumber())).second)
      days.push_back(static_cast<int>(day->DayNumber()));
  return days;
}

std::string PlayerDays::Stored(std::span<const int> days) {
  std::vector<std::string> dates;
  for (const int day : days) dates.push_back(FormatDate(DateTime::FromDayNumber(day), kPlayDate));
  return Join(dates, ",");
}

std::vector<int> PlayerDays::Known(std::span<const int> added, int today) {
  std::vector<int> days;
  std::ranges::copy_if(added, std::back_inserter(days), [&](int day) { return day <= today + 1; });
  std::ranges::sort(days);
  return days;
}

// The first day, as they were added. Where most days lie before it, the clock ran ahead then.
int PlayerDays::InstallDay(int first_launch, std::span<const int> added, int today) {
  // A day qualifies if no more than half of the days up to tomorrow lie before it. With today at
  // 104 and days added as 105, 98, 99, 100, the first has three of four before it and is passed
  // over; 98 has none and is taken.
  const auto known_before = [&](int end) { return std::ranges::count_if(added, [=](int day) { return day < end; }); };
  const auto begins = [&](int day) {
    return day >= 1 && day <= today + 1 && 2 * known_before(day) <= known_before(today + 2);
  };
  if (begins(first_launch)) return first_launch;
  const auto first = std::ranges::find_if(added, begins);
  return first == added.end() ? 0 : *first;
}

PlayStreak::Run PlayStreak::Of(const StreakPolicy* policy, std::span<const int> known, std::span<const Base> bases) {
  if (known.empty()) return {};
  std::vector<Run> runs;
  int reached = 0;
  for (const Base& base : bases) {
    // A base later than the last known day can't be built on yet, but it stays stored.
    if (base.Day > known.back()) continue;
    runs.push_back(Since(policy, known, base));
    reached = std::max(reached, base.Streak);
  }
  if (runs.empty()) return Since(policy, known, {});
  Run longest = *std::ranges::max_element(runs, {}, &Run::Streak);
  // Growth is measured from the highest base used, not from the one that won: bases of 12 and 3
  // with a longest run of 14 give 2. It is at least 1, even when the streak did not rise.
  longest.Grown = std::max(1, longest.Streak - reached);
  return longest;
}

// One base is enough for days that follow on one another. Where they don't, the clock may have been wrong: the one from
// before is needed still.
void PlayStreak::Remember(std::vector<Base>& bases, Base ended) {
  if (ended.Day < 1 || ended.Streak < 1) return;
  // After a base for day 100, one for day 100 or 101 replaces it, while one for 103, or for an
  // earlier day, is added behind it.
  if (!bases.empty() && (bases.back().Day == ended.Day || bases.back().Day + 1 == ended.Day))
    bases.back() = ended;
  else
    bases.push_back(ended);
  // The oldest entry makes room, so at most 20 are kept.
  if (bases.size() > kMostBases) bases.erase(bases.begin());
}

std::vector<PlayStreak::Base> PlayStreak::Read(std::string_view stored) {
  std::vector<Base> bases;
  for (const std::string& pair : Split(stored, ',')) {
    const auto parts = Split(pair, ':');
    if (parts.size() == 2) bases.push_back({ParseInt(parts[0]).value_or(0), ParseInt(parts[1]).value_or(0)});
  }
  return bases;
}

std::string PlayStreak::Stored(std::span<const Base> bases) {
  std::vector<std::string> pairs;
  for (const Base& base : bases) pairs.push_back(Text(base.Day) + ":" + Text(base.Streak));
  return Join(pairs, ",");
}

}  // namespace QV::Policy
