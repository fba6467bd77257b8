/*
 * Keeps an entry for each day of life on which something was noted, with the whole map packed into
 * one stored text. A change parses the map, makes today's entry if needed, alters it, trims,
 * formats and saves. Other parts of the journal come in through Touch_Day or its batch form, and
 * Played_By_Day unfolds the map into arrays indexed by day.
 */
#include <algorithm>

#include "base/numbers.h"
#include "core/install.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/stored.h"
#include "core/today.h"
#include "engine/time.h"
#include "journal/journal_store.h"
#include "journal/rules/journal_texts.h"

namespace QV {
namespace {

constexpr Stored<std::string> kJourneyMap{"journey_map"};

using namespace Journal;
using Policy::JourneyDayEntry, Policy::JourneyMap, Policy::LevelCurve, Policy::Text;

// Changes today's entry, made when it is missing, and stores the map once.
template <class Fn>
void Change_Today(State state, Fn&& change) {
  // Read once, so that the entry looked up, made and changed is the same one even if the day turns
  // meanwhile. The state must be set, since a new entry takes its level from it.
  const int today = QVInstall::Day_Of_Life();
  auto days = QVJourneyFunnel::Journey_Map();
  if (!days.find(today))
    days[today] = LevelCurve::NewDay(state->current_level, QVJourneyFunnel::Real_Days_Played_Index());
  change(days[today]);
  QVJourneyFunnel::Save_Journey_Map(std::move(days));
}

}  // namespace

int QVJourneyFunnel::Real_Days_Played_Index() {
  return Guard("QVJourneyFunnel.Real_Days_Played_Index", 0,
               [] { return LevelCurve::DaysPlayedIndexAt(QVInstall::Play_Dates(), Play_Date()); });
}

QVJourneyFunnel::DayMap QVJourneyFunnel::Journey_Map() {
  // Parsed anew on each call, so the caller holds a copy; changes to it last only through
  // Save_Journey_Map.
  return Guard("QVJourneyFunnel.Journey_Map", DayMap(), [] { return JourneyMap::Parse(kJourneyMap.Get()); });
}

void QVJourneyFunnel::Save_Journey_Map(DayMap days) {
  Guard("QVJourneyFunnel.Save_Journey_Map", [&] {
    // Trimming comes before formatting, so the stored text holds only what the trim leaves.
    JourneyMap::Trim(days);
    kJourneyMap.Set(JourneyMap::Format(days));
    ZSecurePrefs::Save();
  });
}

void QVJourneyFunnel::Touch_Day(State state, std::string_view field, int amount) {
  // Each call parses and saves the whole map, so several fields at once are better sent through
  // Touch_Day_Batch.
  With(state, "QVJourneyFunnel.Touch_Day",
       [&] { Change_Today(state, [&](JourneyDayEntry& day) { LevelCurve::Apply(day, field, amount); }); });
}

void QVJourneyFunnel::Touch_Day_Batch(State state, std::span<const std::string_view> fields,
                                      std::span<const int> amounts) {
  // Pairs go by index and the shorter list decides: 3 fields with 5 amounts use the first 3
  // amounts.
  amounts = amounts.first(std::min(fields.size(), amounts.size()));
  // With nothing above 0, or no amounts, today gets no entry and nothing is saved.
  if (std::ranges::none_of(amounts, [](int amount) { return amount > 0; })) return;
  With(state, "QVJourneyFunnel.Touch_Day_Batch", [&] {
    Change_Today(state, [&](JourneyDayEntry& day) {
      for (std::size_t i = 0; i < amounts.size(); ++i)
        if (amounts[i] > 0) LevelCurve::Apply(day, fields[i], amounts[i]);
    });
  });
}

void QVJourneyFunnel::Levels_Advanced_Without_Play(State state, int from, int to) {
  const int levels = LevelCurve::LevelsAdvanced(from, to);
  if (levels < 1 || !state) return;
  Touch_Day(state, "k", levels);
  QVTestLog::Line("LEVEL_CURVE", "k +" + Text(levels) + " (" + Text(from) + " -> " + Text(to) + ")");
}

QVJourneyFunnel::PlayedDays QVJourneyFunnel::Played_By_Day(State state) {
  PlayedDays played;
  played.today = QVInstall::Day_Of_Life();
  // One slot for each day from 0 to today, so the index is the day of life: on day 3 there are 4
  // slots.
  const std::size_t count = static_cast<std::size_t>(played.today) + 1;
  played.active.resize(count);
  played.level.resize(count);

  const DayMap days = Journey_Map();
  // A full map may have lost its oldest days to the trim. Days before the smallest one kept are
  // then unknown, not days without play.
  if (days.size() >= JourneyMap::MaxDays)
    played.first_known_day =
        std::clamp(std::ranges::min_element(days, {}, &DayMap::Entry::first)->first, 0, played.today);
  for (const auto& [day, entry] : days) {
    // An entry outside 0 to today would write past the arrays.
    if (day < 0 || day > played.today) continue;
    played.active[day] = entry.Lvl > 0 || entry.F > 0 || entry.S > 0 || entry.Sec > 0 || entry.Ads > 0;
    played.level[day] = entry.Lvl;
  }
  // Today counts as active whatever its entry says, and takes the current level when the entry has
  // none.
  played.active[played.today] = true;
  if (played.level[played.today] < 1 && state) played.level[played.today] = state->current_level;
  return played;
}

std::string QVJourneyFunnel::Journey_Json() {
  return Guard("QVJourneyFunnel.Journey_Json", std::string("{}"), [] { return JourneyMap::Json(Journey_Map()); });
}

}  // namespace QV
