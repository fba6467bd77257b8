/*
 * Writes the record of a passed level: its fails, wall and active seconds, calendar days and the
 * day of the pass. Level_Completed collects these from the running timers, counts the pass for the
 * day, merges the result into the level's earlier record and saves the map as one text, which
 * Level_Fails_Json turns into JSON.
 */
#include "base/numbers.h"
#include "core/install.h"
#include "core/reliability.h"
#include "core/stored.h"
#include "engine/time.h"
#include "journal/journal_store.h"
#include "journal/rules/journal_texts.h"

namespace QV {
namespace {

using namespace Journal;
using Policy::LevelCurve, Policy::PassHistory, Policy::Text;

constexpr Stored<std::string> kLevelFails{"level_fails_map"};

int Days_Since(std::string_view timer_start) {  // calendar days; -1: unknown
  const auto start = Policy::InstantOfTicks(timer_start);
  // Text that gives no instant, or one below the first tick, counts as unknown.
  if (!start || start->ticks < 1) return -1;
  return LevelCurve::DaysOnLevel(engine::Clock::ToLocal(*start), engine::Clock::Local());
}

}  // namespace

// The caller may have moved on to the next level already, so the record belongs to the level whose timer runs.
void QVJourneyFunnel::Level_Completed(State state, int level, int fails) {
  With(state, "QVJourneyFunnel.Level_Completed", [&] {
    const int timed = Timed_Level();
    // Read before the seconds are taken, so the start does not depend on what that call leaves of
    // the timer. If the timer runs for level 12 while the caller says 13, the record goes to 12.
    const std::string start = timed >= 1 ? Timer_Start() : "";
    if (timed >= 1) level = timed;

    const int wall = Take_Level_Seconds(level);
    if (timed >= 1) Touch_Day(state, "p", 1);
    const int active = Take_Level_Active_Seconds(level);
    // Negative fails mean the number is unknown. The seconds have been taken by now and are saved,
    // but no record is written.
    if (fails < 0) return ZSecurePrefs::Save();

    PassMap levels = Level_Fails_Map();
    std::vector<int>& record = levels[level];
    record = LevelCurve::MergePass(record, LevelCurve::PassRecord(fails, wall, active, Days_Since(start),
                                                                  QVInstall::Day_Of_Life(), Real_Days_Played_Index()));
    QVTestLog::Line("LEVEL_CURVE", "pass L" + Text(level) + " -> " + LevelCurve::PassJson(record));
    // Trimmed after the new record is in, so the limit covers it too.
    PassHistory::Trim(levels);
    Save_Level_Fails_Map(levels);
  });
}

QVJourneyFunnel::PassMap QVJourneyFunnel::Level_Fails_Map() {
  return Guard("QVJourneyFunnel.Level_Fails_Map", PassMap(), [] { return PassHistory::Parse(kLevelFails.Get()); });
}

void QVJourneyFunnel::Save_Level_Fails_Map(const PassMap& levels) {
  Guard("QVJourneyFunnel.Save_Level_Fails_Map", [&] {
    kLevelFails.Set(PassHistory::Format(levels));
    ZSecurePrefs::Save();
  });
}

std::string QVJourneyFunnel::Level_Fails_Json() {
  return Guard("QVJourneyFunnel.Level_Fails_Json", std::string("{}"),
               [] { return PassHistory::Json(Level_Fails_Map()); });
}

}  // namespace QV
