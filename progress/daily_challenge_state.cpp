/*
 * Keeps the player's daily challenge record in stored preferences: the days entered, the days
 * passed, the tries and the running counts. Two sets of days share one base day, and marking a day
 * first goes through History_Base, which settles the base and fills in what older values still
 * tell. Read takes the last day and the streak from the set of passed days, and Note_Passed runs
 * that record through the rules and writes the result back. Since Read calls History_Base, even a
 * question about the record may write to storage.
 */
#include "progress/daily_challenge_state.h"

#include <algorithm>

#include "base/numbers.h"
#include "core/preferences.h"
#include "core/stored.h"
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
constexpr Stored<int> kLastPassed{"daily_last_passed_day"}, kFirstOffered{"daily_first_offered_day"};
constexpr Stored<int> kLastEngaged{"daily_last_engaged_day"}, kTriesDay{"daily_tries_day"};
constexpr Stored<int> kPassed{"daily_passed_count"}, kStreak{"daily_streak"}, kBest{"daily_best_streak"};
constexpr Stored<int> kTries{"daily_tries"};
constexpr Stored<int> kBase{"daily_history_base"};  // the day on which the two sets begin
constexpr Stored<std::string> kHistory{"daily_history"}, kAttempts{"daily_attempts"};
constexpr StoredEach<std::string> kPutBy{"", "_put_by"};  // by key, as an earlier version left them

int Day_Of(const Stored<int>& day) { return Stored_Day(day.key(), Utc_Day()); }

// A null policy gives way to the shipped one, whose static lifetime keeps the returned reference
// valid.
const Policy::StreakPolicy& Streaks(QVDailyChallengeState::State state) {
  return Policy::OrShipped(QVPolicyBridge::StreakFor(state));
}

// A level that is being played belongs to the day on which it was entered, perhaps before midnight.
int Entered_Day() {
  // Entered on day 100 and finished after midnight, a level still counts for day 100. Without a
  // day of entry, today stands in.
  const int entered = Day_Of(kLastEngaged);
  return entered >= 1 ? entered : Utc_Day();
}

// The count is valid only together with its day, so a new day reads 0 without anything being reset
// at midnight.
int Tries_On(int day) { return Day_Of(kTriesDay) == day ? std::max(0, kTries.Get()) : 0; }

void Log(QVDailyChallengeState::State state, std::string_view measure) {
  if (state && state->qv_firebase_manager)
    state->qv_firebase_manager->LogFirebaseAnalyticsEventParam("daily_challenge", "measure", measure);
}

// The sets only grow: a day before they begin makes them begin with it.
void Begin_By(int day) {
  // With a base of 100, marking day 97 moves both sets to begin at 97. Both must move even if one
  // is marked, since moving the base alone would shift the days of the other.
  const int base = kBase.Get();
  if (base >= 1 && base <= day) return;
  for (const auto& set : {kHistory, kAttempts}) set.Set(Days::Moved(set.Get(), base, day));
  kBase.Set(day);
}

// True when that changed the set. Nothing is saved yet.
bool Mark(const Stored<std::string>& set, int day) {
  // A day below 1 means unset and is refused. A day already in the set reports false, so the
  // caller can spare the save.
  if (day < 1 || Days::Has(set.Get(), kBase.Get(), day)) return false;
  // This may change the base, so it comes before the set is written, and the base is read afresh
  // for that.
  Begin_By(day);
  set.Set(Days::Set(set.Get(), kBase.Get(), day));
  return true;
}

void Mark_And_Save(const Stored<std::string>& set, int day) {
  // Settles the base before a day is marked against it. Heal, which runs inside, uses Mark and not
  // this function, so the two do not call each other in a circle.
  QVDailyChallengeState::History_Base();
  if (Mark(set, day)) kBase.Save();
}

// An earlier version kept a record for each clock: the one of the right clock is taken up.
void Take_Up_What_Was_Put_By() {
  const int base = kBase.Get(), today = Utc_Day();
  const int other = Policy::ParseInt(kPutBy.Get(kBase.key())).value_or(0);
  // The other record is taken only if its base lies between 1 and today and the present one does
  // not. On day 200, a base of 240 gives way to one of 190, while a base of 195 stays.
  if (other < 1 || other > today || (other <= base && base <= today)) return;
  for (const auto key : {kBase.key(), kHistory.key(), kAttempts.key(), kLastPassed.key(), kStreak.key()}) {
    Stored<std::string>(key).Set(kPutBy.Get(key));
    kPutBy.Forget(key);
  }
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
  // Only the first offer sets the day; later ones leave it as it is.
  if (Day_Of(kFirstOffered) >= 1) return;
  kFirstOffered.Set(TodayUtcDay());
  kBase.Save();
}

void QVDailyChallengeState::Note_Engaged(State state, std::string_view measure) {
  Guard("QVDailyChallengeState.Note_Engaged", [&] {
    // Checked before anything is stored, so a refused measure leaves no trace in the days or the
    // sets.
    if (!DailyChallenge::MayBeMeasuredOn(measure)) {
      if (state) state->Debug("QVDailyChallengeState - ⛔ refused forbidden daily metric: " + std::string(measure));
      return;
    }
    const int today = TodayUtcDay();
    // Without a known day nothing is recorded, as a wrong day would stay in sets that only grow.
    if (!Day_Is_Known()) return;
    kLastEngaged.Set(today);
    // Engaging without an earlier offer also counts as the first offer.
    if (Day_Of(kFirstOffered) < 1) kFirstOffered.Set(today);
    kBase.Save();
    Note_Attempt_Day(today);
    Log(state, measure);
  });
}

void QVDailyChallengeState::Note_Attempt_Day(int day) { Mark_And_Save(kAttempts, day); }
void QVDailyChallengeState::Note_Passed_Day(int day) { Mark_And_Save(kHistory, day); }

void QVDailyChallengeState::Note_Try() {
  const int day = Entered_Day();
  // The count must be written before the day, because Tries_On compares the stored day. After 4
  // tries on day 100, the first on day 101 gives 1; with the day written first it would give 5.
  kTries.Set(Policy::SaturatingAdd(Tries_On(day), 1));
  kTriesDay.Set(day);
  kTries.Save();
}

void QVDailyChallengeState::Bank_Daily_Try(State state) {
  if (state->Whose_Attempt() != Whose::Daily || !state->level_failed) return;
  // The exchange tests and sets the flag in one step, so a second report of the same attempt adds
  // no try.
  if (!std::exchange(state->daily_try_banked_this_attempt, true)) Note_Try();
}

int QVDailyChallengeState::Tries_Today() { return Tries_On(TodayUtcDay()); }

void QVDailyChallengeState::Note_Passed(State state) {
  Guard("QVDailyChallengeState.Note_Passed", [&] {
    if (!Day_Is_Known()) return;
    const auto before = Read(), after = Rules::RecordPass(before, Entered_Day());
    // If the rules change neither the last day nor the count, the pass was already known, and
    // nothing is stored or logged again.
    if (after.LastPassedDay == before.LastPassedDay && after.Passed == before.Passed) return;
    kLastPassed.Set(after.LastPassedDay);
    kPassed.Set(after.Passed);
    kStreak.Set(after.Streak);
    kBest.Set(after.Best);
    kBase.Save();
    // Marks the day that the rules settled on, which may be yesterday. Without the mark the next
    // Read would miss this pass, as it goes by the set.
    Note_Passed_Day(after.LastPassedDay);
    Log(state, "passed");
  });
}

bool QVDailyChallengeState::PassedToday() { return Rules::PassedToday(TodayUtcDay(), Read().LastPassedDay); }
bool QVDailyChallengeState::AlreadyEngagedToday() {
  return Rules::AlreadyEngagedToday(TodayUtcDay(), Day_Of(kLastEngaged));
}

Rules::Record QVDailyChallengeState::Read() {
  // History_Base comes first because it may change both the base and the set; the set read after
  // it fits the base it returned.
  const int base = History_Base(), last = Days::LastUpTo(History(), base, Utc_Day());
  return {.LastPassedDay = last,
          .Passed = kPassed.Get(),
          .Streak = Days::RunUpTo(History(), base, last),
          .Best = kBest.Get()};
}

int QVDailyChallengeState::History_Base() {
  return Guard("QVDailyChallengeState.History_Base", 0, [] {
    Take_Up_What_Was_Put_By();
    if (kBase.Get() < 1 && Day_Is_Known()) {
      for (const auto& set : {kHistory, kAttempts}) set.Forget();  // counted from another day, if at all
      kBase.Set(Utc_Day());
    }
    Heal();
    return kBase.Get();
  });
}

// What was played before the sets existed is still known by its last day, and by the streak that it ended.
void QVDailyChallengeState::Heal() {
  bool changed = Mark(kAttempts, Day_Of(kLastEngaged));
  // At least 1, so that the last passed day itself is marked if missing; the upper limit bounds
  // the loop below. With a last day of 100 and a streak of 3, a shorter run in the set makes it
  // mark 100, 99 and 98. Days below 1 are refused by Mark.
  const int last = Day_Of(kLastPassed), streak = std::clamp(kStreak.Get(), 1, Days::MaxDays);
  if (Days::RunUpTo(History(), kBase.Get(), last) < streak)
    for (int day = last; day > last - streak; --day) changed |= Mark(kHistory, day);
  if (changed) kBase.Save();
}

std::string QVDailyChallengeState::History() { return kHistory.Get(); }
std::string QVDailyChallengeState::Attempts() { return kAttempts.Get(); }

int QVDailyChallengeState::Tracked_Days() {
  const int base = History_Base(), today = TodayUtcDay();
  // Both ends count: from base 100 to today 104 makes 5 days, up to the limit of MaxDays. An unset
  // base, or one later than today, gives 1.
  return base >= 1 && today >= base ? std::min(today - base + 1, Days::MaxDays) : 1;
}

Days::Marks QVDailyChallengeState::Scorecard(int days) {
  return Guard("QVDailyChallengeState.Scorecard", Days::Marks(),
               [&] { return Days::Window(History(), Attempts(), History_Base(), TodayUtcDay(), days); });
}

}  // namespace QV
