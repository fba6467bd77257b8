/*
 * Keeps two measures of the current level: the time since its timer started, from a stored UTC
 * instant, and the active time, credited in segments while an attempt runs unpaused.
 * Level_Attempt_Started has to come before Active_Attempt_Started, which measures only the level
 * recorded there. Pausing or ending an attempt banks the open segment from launch memory into the
 * stored seconds, and the two Take methods hand out a level's result and clear it.
 */
#include <algorithm>
#include <optional>
#include <stdexcept>

#include "base/numbers.h"
#include "core/preferences.h"
#include "core/stored.h"
#include "engine/time.h"
#include "journal/journal_store.h"
#include "journal/rules/journal_texts.h"
#include "journal/rules/measures.h"

namespace QV {
namespace {

using namespace Journal;
using Policy::ActiveTime, Policy::DateTime;

constexpr Stored<int> kTimedLevel{"lvl_timer_level", -1};      // -1: none
constexpr Stored<std::string> kTimerStart{"lvl_timer_start"};  // ticks
constexpr Stored<int> kTimerAccum{"lvl_timer_accum"};
constexpr Stored<int> kActiveLevel{"lvl_active_level", -1}, kActiveSeconds{"lvl_active_secs"};

constexpr double kLongestElapsed = 90 * 86400, kLongestPass = 1800;  // seconds
constexpr double kLongestStay = 90;                                  // days

bool Counts(State state) { return state && state->On_Own_Level(); }

void Discard_Open_Attempt() {
  memory->attempt_level = -1;
  memory->attempt_paused = false;
  memory->attempt_credited = 0;
}

double Running_Credit() {
  if (memory->attempt_level < 0 || memory->attempt_paused) return 0;
  // The credit already given goes in with the length of the open segment, so ActiveTime can weigh
  // both.
  return ActiveTime::Credit(memory->attempt_credited, engine::Time::real_now() - memory->attempt_segment_from);
}

void Bank_Running_Segment(bool save) {
  if (memory->attempt_level < 0 || memory->attempt_paused) return;
  // Taken before the segment start moves to now; the other way round the segment would measure
  // nothing. Moving the start also keeps a second call from banking the same seconds again.
  const double credit = Running_Credit();
  memory->attempt_credited += credit;
  memory->attempt_segment_from = engine::Time::real_now();
  // The stored seconds belong to kActiveLevel alone, so an attempt on another level must not add
  // to them.
  if (kActiveLevel.Get() != memory->attempt_level) return;
  kActiveSeconds.Set(ActiveTime::Bank(kActiveSeconds.Get(), credit));
  if (save) ZSecurePrefs::Save();
}

// Seconds since the stored start of the level's timer; 0 when there is none.
double Elapsed_Since(std::string_view start) {
  // Text that is no number counts as no timer, while a number that is no valid date throws and
  // leaves the caller's Guard to supply the fallback.
  if (!Policy::ParseLong(start)) return 0;
  const auto instant = Policy::InstantOfTicks(start);
  if (!instant) throw std::out_of_range("the level's timer started at no date");
  // A device clock set back would give a negative time, which becomes 0.
  return std::max(0.0, engine::Clock::Utc().SecondsSince(*instant));
}

double Elapsed_On_Current_Level(State state) {
  if (!state || kTimedLevel.Get() != state->current_level) return 0;
  return Elapsed_Since(kTimerStart.Get());
}

}  // namespace

int Journal::Timed_Level() { return kTimedLevel.Get(); }
std::string Journal::Timer_Start() { return kTimerStart.Get(); }

void QVJourneyFunnel::Level_Attempt_Started(State state) {
  if (!Counts(state)) return;
  Guard("QVJourneyFunnel.Level_Attempt_Started", [&] {
    const int level = state->current_level;
    if (kTimedLevel.Get() == level) return;  // runs on across attempts and launches
    kTimedLevel.Set(level);
    kTimerStart.Set(Policy::Text(engine::Clock::Utc().ticks));
    // With -1 here Active_Attempt_Started finds no matching level, so the active time of this
    // level stays unmeasured.
    kActiveLevel.Set(ActiveTime::MeasuresFromFirstEntry(state->fail_count) ? level : -1);
    kActiveSeconds.Set(0);
    Discard_Open_Attempt();
    ZSecurePrefs::Save();
  });
}

void QVJourneyFunnel::Active_Attempt_Started(State state) {
  Guard("QVJourneyFunnel.Active_Attempt_Started", [&] {
    // Discarded before the checks, so an attempt that does not count cannot inherit the previous
    // one's level or credit.
    Discard_Open_Attempt();
    if (!Counts(state) || kActiveLevel.Get() != state->current_level) return;
    memory->attempt_level = state->current_level;
    memory->attempt_segment_from = engine::Time::real_now();
  });
}

void QVJourneyFunnel::Active_Attempt_Ended(bool save) {
  Guard("QVJourneyFunnel.Active_Attempt_Ended", [&] { Bank_Running_Segment(save); });
  // Cleared outside the guard, so the attempt is closed even when banking fails.
  memory->attempt_level = -1;
  memory->attempt_paused = false;
}

// Leaving the app tells both a pause and a lost focus: the second finds the attempt paused.
void QVJourneyFunnel::Active_Attempt_Paused() {
  Guard("QVJourneyFunnel.Active_Attempt_Paused", [] { Bank_Running_Segment(true); });
  // Set only while an attempt is open; otherwise Active_Attempt_Resumed has nothing to restart.
  memory->attempt_paused = memory->attempt_level >= 0;
}

void QVJourneyFunnel::Active_Attempt_Resumed() {
  if (!memory->attempt_paused) return;
  // The new segment starts now, which leaves the time away out of the credit.
  memory->attempt_segment_from = engine::Time::real_now();
  memory->attempt_paused = false;
}

int QVJourneyFunnel::Current_Level_Active_Seconds(State state) {
  if (!state) return -1;
  return Guard("QVJourneyFunnel.Current_Level_Active_Seconds", -1, [&] {
    const int level = state->current_level;
    const bool recorded = kActiveLevel.Get() == level;
    // Banked seconds and the open segment are passed separately, each as 0 when it belongs to
    // another level.
    return ActiveTime::ReportedCurrent(recorded, recorded ? kActiveSeconds.Get() : 0,
                                       memory->attempt_level == level ? Running_Credit() : 0,
                                       kTimedLevel.Get() == level, state->fail_count);
  });
}

int QVJourneyFunnel::Current_Level_Seconds(State state) {
  return Guard("QVJourneyFunnel.Current_Level_Seconds", 0,
               [&] { return static_cast<int>(std::min(Elapsed_On_Current_Level(state), kLongestElapsed)); });
}

int QVJourneyFunnel::Days_On_Current_Level(State state) {
  // Cut to whole days: 302,400 seconds are 3.5 days and give 3.
  return Guard("QVJourneyFunnel.Days_On_Current_Level", 0,
               [&] { return static_cast<int>(std::min(Elapsed_On_Current_Level(state) / 86400, kLongestStay)); });
}

int QVJourneyFunnel::Take_Level_Seconds(int level) {
  return Guard("QVJourneyFunnel.Take_Level_Seconds", 0, [&] {
    if (kTimedLevel.Get() != level) return 0;
    // The start is copied before the timer is cleared, and the clearing is saved before the time
    // is worked out. A bad start thus gives 0 once and is gone. A pass after two hours reports
    // 1800, not 7200.
    const std::string start = kTimerStart.Get();
    kTimedLevel.Set(-1);
    kTimerStart.Set("");
    kTimerAccum.Set(0);
    ZSecurePrefs::Save();
    return static_cast<int>(std::min(Elapsed_Since(start), kLongestPass));
  });
}

// Not saved: the pass record that asks is.
int QVJourneyFunnel::Take_Level_Active_Seconds(int level) {
  return Guard("QVJourneyFunnel.Take_Level_Active_Seconds", -1, [&] {
    if (level == memory->attempt_level) {
      // Banking comes first, so the seconds read below include the last segment; discarding first
      // would lose it.
      Bank_Running_Segment(false);
      Discard_Open_Attempt();
    }
    const int recorded = kActiveLevel.Get();
    const int seconds = kActiveSeconds.Get();
    kActiveLevel.Set(-1);
    kActiveSeconds.Set(0);
    return ActiveTime::AtPass(level == recorded, seconds);
  });
}

}  // namespace QV
