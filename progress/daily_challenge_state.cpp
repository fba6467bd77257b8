#include "progress/daily_challenge_state.h"

#include <algorithm>

#include "base/numbers.h"
#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "core/today.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "policy/rules/retention_policies.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

using engine::Guard;
using Policy::DailyChallenge;
using Days = DailyChallenge::State::History;
using Rules = DailyChallenge::State;

// Days are UTC day numbers, 0 when unset.
constexpr const char *kLastPassed = "daily_last_passed_day", *kPassed = "daily_passed_count", *kStreak = "daily_streak",
                     *kBest = "daily_best_streak", *kFirstOffered = "daily_first_offered_day",
                     *kLastEngaged = "daily_last_engaged_day", *kBase = "daily_history_base",
                     *kHistory = "daily_history", *kAttempts = "daily_attempts", *kTriesDay = "daily_tries_day",
                     *kTries = "daily_tries";

int Count_Of(const char* key) { return ZSecurePrefs::GetInt(key); }
int Day_Of(const char* key) { return Stored_Day(key, Utc_Day()); }

const Policy::StreakPolicy& Streaks(QVDailyChallengeState::State state) {
  return Policy::OrShipped(QVPolicyBridge::StreakFor(state));
}

// A level that is being played belongs to the day on which it was entered, perhaps before midnight.
int Entered_Day() {
  const int entered = Day_Of(kLastEngaged);
  return entered >= 1 ? entered : Utc_Day();
}

int Tries_On(int day) { return Day_Of(kTriesDay) == day ? std::max(0, Count_Of(kTries)) : 0; }

void Log(QVDailyChallengeState::State state, std::string_view measure) {
  if (state && state->qv_firebase_manager)
    state->qv_firebase_manager->LogFirebaseAnalyticsEventParam("daily_challenge", "measure", measure);
}

// Marks a day in one of the two sets; true when that changed it. Nothing is saved yet.
bool Mark(const char* set, int base, int day) {
  if (base < 1 || day < base) return false;
  const std::string before = ZSecurePrefs::GetString(set), after = Days::Set(before, base, day);
  if (after != before) ZSecurePrefs::SetString(set, after);
  return after != before;
}

void Mark_And_Save(const char* set, int day) {
  if (Mark(set, QVDailyChallengeState::History_Base(), day)) ZSecurePrefs::Save();
}

// A record that begins after today is put by, and taken up again once its days are back: the clock is wrong, or was.
void Follow_The_Clock() {
  const auto put_by = [](std::string_view key) { return std::string(key) + "_put_by"; };
  const int base = Count_Of(kBase), other = ZSecurePrefs::GetInt(put_by(kBase)), today = Utc_Day();
  if (base <= today && (other <= base || other > today)) return;
  for (const char* key : {kBase, kHistory, kAttempts, kLastPassed, kStreak}) {
    const std::string own = ZSecurePrefs::GetString(key);
    ZSecurePrefs::SetString(key, ZSecurePrefs::GetString(put_by(key)));
    ZSecurePrefs::SetString(put_by(key), own);
  }
  ZSecurePrefs::Save();
}

// What was played before the sets existed is still known by its last day.
int Begin_History() {
  int base = QVDailyChallengeState::TodayUtcDay();
  for (const int known : {Day_Of(kLastPassed), Day_Of(kLastEngaged)})
    if (known >= 1) base = std::min(base, known);
  ZSecurePrefs::SetInt(kBase, base);
  for (const char* set : {kHistory, kAttempts}) ZSecurePrefs::DeleteKey(set);  // counted from another day, if at all
  QVDailyChallengeState::Heal(base);
  ZSecurePrefs::Save();
  return base;
}

}  // namespace

int QVDailyChallengeState::TodayUtcDay() { return Utc_Day(); }
bool QVDailyChallengeState::Enabled(State state) { return Streaks(state).daily_challenge_enabled; }
bool QVDailyChallengeState::IsReachable(State state) { return DailyChallenge::IsReachable(Enabled(state)); }

int QVDailyChallengeState::LevelForToday(State state) {
  return DailyChallenge::LevelForUtcDay(TodayUtcDay(), Streaks(state).daily_pool_max);
}

bool QVDailyChallengeState::ShouldOfferToday(State state) {
  return Guard("QVDailyChallengeState.ShouldOfferToday", false, [&] {
    return Rules::ShouldOfferToday(Enabled(state), TodayUtcDay(), Day_Of(kLastEngaged), Day_Of(kFirstOffered));
  });
}

void QVDailyChallengeState::Note_Offered() {
  if (Day_Of(kFirstOffered) >= 1) return;
  ZSecurePrefs::SetInt(kFirstOffered, TodayUtcDay());
  ZSecurePrefs::Save();
}

void QVDailyChallengeState::Note_Engaged(State state, std::string_view measure) {
  Guard("QVDailyChallengeState.Note_Engaged", [&] {
    if (!DailyChallenge::MayBeMeasuredOn(measure)) {
      if (state) state->Debug("QVDailyChallengeState - ⛔ refused forbidden daily metric: " + std::string(measure));
      return;
    }
    const int today = TodayUtcDay();
    ZSecurePrefs::SetInt(kLastEngaged, today);
    if (Day_Of(kFirstOffered) < 1) ZSecurePrefs::SetInt(kFirstOffered, today);
    ZSecurePrefs::Save();
    Note_Attempt_Day(today);
    Log(state, measure);
  });
}

void QVDailyChallengeState::Note_Attempt_Day(int day) { Mark_And_Save(kAttempts, day); }
void QVDailyChallengeState::Note_Passed_Day(int day) { Mark_And_Save(kHistory, day); }

void QVDailyChallengeState::Note_Try() {
  const int day = Entered_Day();
  ZSecurePrefs::SetInt(kTries, Policy::SaturatingAdd(Tries_On(day), 1));
  ZSecurePrefs::SetInt(kTriesDay, day);
  ZSecurePrefs::Save();
}

int QVDailyChallengeState::Tries_Today() { return Tries_On(TodayUtcDay()); }

void QVDailyChallengeState::Note_Passed(State state) {
  Guard("QVDailyChallengeState.Note_Passed", [&] {
    Follow_The_Clock();
    const auto before = Read(), after = Rules::RecordPass(before, Entered_Day());
    if (after.LastPassedDay == before.LastPassedDay && after.Passed == before.Passed) return;
    ZSecurePrefs::SetInt(kLastPassed, after.LastPassedDay);
    ZSecurePrefs::SetInt(kPassed, after.Passed);
    ZSecurePrefs::SetInt(kStreak, after.Streak);
    ZSecurePrefs::SetInt(kBest, after.Best);
    ZSecurePrefs::Save();
    Note_Passed_Day(after.LastPassedDay);
    Log(state, "passed");
  });
}

bool QVDailyChallengeState::PassedToday() { return Rules::PassedToday(TodayUtcDay(), Day_Of(kLastPassed)); }
bool QVDailyChallengeState::AlreadyEngagedToday() {
  return Rules::AlreadyEngagedToday(TodayUtcDay(), Day_Of(kLastEngaged));
}

Rules::Record QVDailyChallengeState::Read() {
  return {.LastPassedDay = Day_Of(kLastPassed),
          .Passed = Count_Of(kPassed),
          .Streak = Count_Of(kStreak),
          .Best = Count_Of(kBest)};
}

int QVDailyChallengeState::History_Base() {
  return Guard("QVDailyChallengeState.History_Base", 0, [] {
    Follow_The_Clock();
    const int base = Day_Of(kBase);
    if (base < 1) return Begin_History();
    Heal(base);
    return base;
  });
}

void QVDailyChallengeState::Heal(int base) {
  const bool passed = Mark(kHistory, base, Day_Of(kLastPassed));
  const bool entered = Mark(kAttempts, base, Day_Of(kLastEngaged));
  if (passed || entered) ZSecurePrefs::Save();
}

std::string QVDailyChallengeState::History() { return ZSecurePrefs::GetString(kHistory); }
std::string QVDailyChallengeState::Attempts() { return ZSecurePrefs::GetString(kAttempts); }

int QVDailyChallengeState::Tracked_Days() {
  const int base = History_Base(), today = TodayUtcDay();
  return base >= 1 && today >= base ? std::min(today - base + 1, Days::MaxDays) : 1;
}

Days::Marks QVDailyChallengeState::Scorecard(int days) {
  return Guard("QVDailyChallengeState.Scorecard", Days::Marks(),
               [&] { return Days::Window(History(), Attempts(), History_Base(), TodayUtcDay(), days); });
}

}  // namespace QV
