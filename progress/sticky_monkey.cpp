/*
 * Keeps a stored record of the level a player is on, has the rules judge how stuck they are, and
 * answers what the fail screen, the menu and the reminder may offer. Most questions pass through
 * Ask or Keep, which limit them to the player's own levels on tracked installs. State_Now first
 * lets Sync roll the record over to a new level, day or session, and then Judge turns it into an
 * input and a state. Treatment comes last in each condition, because asking it can assign an
 * experiment arm. Note_Fail feeds the record, and Note_Pass closes it.
 */
#include "progress/sticky_monkey.h"

#include <algorithm>
#include <string>

#include "base/date_stamps.h"
#include "base/numbers.h"
#include "core/install.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/stored.h"
#include "core/today.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "journal/journey_funnel.h"
#include "policy/rules/core/sticky.h"
#include "progress/midnight.h"
#include "progress/phoenix.h"
#include "progress/rules/phoenix.h"
#include "progress/rules/sticky_monkey.h"
#include "progress/tester_override.h"
#include "remote/experiment_arms.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

using engine::Guard;
using Policy::StickyMonkey, Policy::Text;
using State = QVStickyMonkey::State;

// Both lists of recent passes keep up to this many entries, so the medians follow the player's
// latest levels.
constexpr int kRecentPasses = 10;
// Tests use the rank with >= rather than the name, so that a state ranked higher counts as well.
const int kStuck = StickyMonkey::Rank("stuck");

// --- the record of the level the player is on

constexpr Stored<int> kRecordLevel{"sm_level", -1};  // -1 once it is passed
// Both begin at 1 because the day and session in which the level is met already count.
constexpr Stored<int> kPlayDays{"sm_days", 1}, kSessions{"sm_sessions", 1};
constexpr Stored<int> kSessionMark{"sm_session_mark", -1};  // the session last counted
// Runs on across levels. A difference from kSessionMark tells Sync that a new session has begun.
constexpr Stored<int> kSessionSeq{"sm_session_seq"};
constexpr Stored<int> kBestDots{"sm_best"}, kTotalDots{"sm_total"}, kFailsSinceBest{"sm_since_best"};
// These belong to the day in kCountedDay and to the level in kRecordLevel; a change of either
// clears them.
constexpr Stored<int> kFailsToday{"sm_fails_today"}, kShotsToday{"sm_shots_today"};
// The peak only rises while a level lasts. It is kept as a rank, so a changed order of states
// would change the meaning of stored values.
constexpr Stored<int> kPeakRank{"sm_peak"}, kBeatenLevel{"sm_beaten_level"};
// kLastDay serves the count of play days, kCountedDay the daily counters, and kDayRank holds a day
// and a rank joined by "|".
constexpr Stored<std::string> kLastDay{"sm_last_day"}, kCountedDay{"sm_today"}, kDayRank{"sm_day_rank"};
// Each holds the day and level of its last offer, so it lapses by itself when either changes.
constexpr Stored<std::string> kContinueOffered{"sm_continue_offered"}, kSkipOffered{"sm_skip_offered"};
constexpr Stored<std::string> kRecentFails{"sm_recent_fails"}, kRecentSeconds{"sm_recent_secs"};
constexpr Stored<float> kSecondsBase{"sm_secs_base"};  // the level's active seconds when today began

TesterOverride sticky_tester{"QVStickyMonkey.Override", "QVStickyMonkey.Set_Override", "admin_sticky_monkey_override"};

// Joining both into one text lets a single comparison test day and level together.
std::string Day_And_Level(State state) { return Today() + "|" + Text(state->current_level); }
const Policy::StickyCore* Sticky(State state) { return QVPolicyBridge::CoreFor<Policy::StickyCore>(state); }
float Active_Seconds(State state) { return static_cast<float>(QVJourneyFunnel::Current_Level_Active_Seconds(state)); }
bool On_Own_Ladder(State state) { return state && state->On_Own_Level(); }

// Everything below happens on the player's own ladder and for tracked installs alone.
template <class T, class Fn>
T Ask(State state, const char* site, T otherwise, Fn&& fn) {
  // The same fallback covers a foreign level and an untracked install, and is also handed to
  // Guard.
  return Guard(site, otherwise,
               [&]() -> T { return On_Own_Ladder(state) && QVStickyMonkey::Tracking(state) ? fn() : otherwise; });
}

template <class Fn>
void Keep(State state, const char* site, Fn&& fn) {
  Guard(site, [&] {
    // When the test fails fn is not run at all, so no part of the record is written.
    if (On_Own_Ladder(state) && QVStickyMonkey::Tracking(state)) fn();
  });
}

void Begin_Today(State state, const std::string& today) {
  kCountedDay.Set(today);
  kFailsToday.Set(0);
  kShotsToday.Set(0);
  // Later readings subtract this base: 340 seconds now and 400 later give 60 for today.
  kSecondsBase.Set(Active_Seconds(state));
}

void Begin_Level(State state, const std::string& today) {
  // Whoever met the level on an earlier day is judged at once.
  const int known_days = QVJourneyFunnel::Days_On_Current_Level(state) >= 1 ? 2 : 1;
  // The known days also fill the session count, so a player coming from an earlier day starts at 2
  // and passes BeyondFirstDay straight away.
  kRecordLevel.Set(state->current_level);
  kPlayDays.Set(known_days);
  kSessions.Set(known_days);
  kLastDay.Set(today);
  // Marks the running session as counted; otherwise the next Sync would add it a second time.
  kSessionMark.Set(kSessionSeq.Get());
  kBestDots.Set(0);
  kFailsSinceBest.Set(0);
  kPeakRank.Set(0);
  // Also clears the shots and fails of today, so a new level begins with a full daily allowance.
  Begin_Today(state, today);
}

// Safe to repeat: with the same level, day and session a second call changes nothing. Reading
// kPlayDays or the daily counters without it can give figures from another level or day.
void Sync(State state) {
  const std::string today = Today();
  // The level comes first, because on a new level the old days and sessions are replaced rather
  // than raised.
  if (kRecordLevel.Get() != state->current_level) return Begin_Level(state, today);
  if (kLastDay.Get() != today) {
    // Only days on which this runs are counted: play on Monday and Thursday makes 2, not 4.
    kPlayDays.Raise();
    kLastDay.Set(today);
  }
  if (kCountedDay.Get() != today) Begin_Today(state, today);
  if (kSessionMark.Get() != kSessionSeq.Get()) {
    // Goes up by one however far the sequence has moved, so sessions that never touched this level
    // are not counted: a mark of 3 and a sequence of 5 add 1.
    kSessions.Raise();
    kSessionMark.Set(kSessionSeq.Get());
  }
}

// Keeps the figures beside the state they led to, so that callers test and log the same snapshot.
struct Judged {
  StickyMonkey::Input input;
  std::string state;
  // Most offers wait for this, so a player who met the level today sees none of them yet.
  bool BeyondFirstDay() const { return input.PlayDaysOnLevel > 1; }
};

// uncounted_fails: 1 while a fail is being handled that fail_count lacks.
Judged Judge(State state, int uncounted_fails) {
  // Reads the record as it stands, so Sync has to come first, as it does in State_Now and
  // Note_Fail.
  const float seconds = Active_Seconds(state);
  const auto typical = [](const Stored<std::string>& recent) {
    return StickyMonkey::Median(StickyMonkey::ParseRecent(recent.Get()));
  };
  Judged judged;
  judged.input = {.PlayDaysOnLevel = kPlayDays.Get(),
                  .SessionsOnLevel = kSessions.Get(),
                  .FailsOnLevel = Policy::SaturatingAdd(state->fail_count, uncounted_fails),
                  .ActiveSecondsOnLevel = seconds,
                  .FailsSinceBest = kFailsSinceBest.Get(),
                  .FailsToday = kFailsToday.Get(),
                  .ActiveSecondsToday = std::max(0.f, seconds - kSecondsBase.Get()),
                  .TypicalFails = typical(kRecentFails),
                  .TypicalSeconds = typical(kRecentSeconds)};
  judged.state = StickyMonkey::State(Sticky(state), judged.input);
  return judged;
}

// The default of 0 suits the menu, where the last fail is already counted. Questions asked while a
// fail is being handled pass 1.
Judged State_Now(State state, int uncounted_fails = 0) {
  Sync(state);
  return Judge(state, uncounted_fails);
}

// The highest rank of each day goes into the journal.
void Note_Day_Rank(State state, int rank) {
  // The lowest rank leaves no entry for the day.
  if (rank < 1) return;
  const std::string today = Today() + "|", stored = kDayRank.Get();
  // The prefix with its "|" must match today, so yesterday's rank counts as 0, as does one that
  // cannot be parsed.
  const int known = stored.starts_with(today) ? Policy::ParseInt(stored.substr(today.size())).value_or(0) : 0;
  // Only a rise goes on to the journal: with 1 stored today, a rank of 2 is written and a later 1
  // is not.
  if (known >= rank) return;
  kDayRank.Set(today + Text(rank));
  ZSecurePrefs::Save();
  QVJourneyFunnel::Touch_Day(state, "sm", rank);
}

void Refresh_Reminder(State state) {
  if (state) QVStickyMonkey::Changed(*state);
}

void Log_Step(State state, std::string_view step, std::string_view judged_as) {
  QVTestLog::Line("STICKY",
                  std::string(step) + " level=" + Text(state->current_level) + " state=" + std::string(judged_as));
  if (state->qv_firebase_manager)
    state->qv_firebase_manager->LogFirebaseAnalyticsEventPair("sticky_monkey", "step", step, "state", judged_as);
}

void Log_Fail(State state, const Judged& now, bool treatment) {
  const auto& input = now.input;
  QVTestLog::Line("STICKY", "fail level=" + Text(state->current_level) + " state=" + now.state +
                                " score=" + Policy::Fixed(StickyMonkey::Score(Sticky(state), input), 2) +
                                " days=" + Text(input.PlayDaysOnLevel) + " sessions=" + Text(input.SessionsOnLevel) +
                                " fails=" + Text(input.FailsOnLevel) + " since_best=" + Text(input.FailsSinceBest) +
                                " today=" + Text(input.FailsToday) + "/" + Policy::Fixed(input.ActiveSecondsToday, 0) +
                                "s treatment=" + Text(treatment));
}

}  // namespace

bool QVStickyMonkey::Tracking(State state) {
  if (!state) return false;
  return Guard("QVStickyMonkey.Tracking", false, [&] {
    // A tester's choice overrides the whole eligibility check.
    if (const auto forced = sticky_tester.Forced()) return *forced;
    // Passes true for the treatment because the arm is a separate question, put by Treatment.
    // Tracking can therefore be asked without drawing one.
    return StickyMonkey::Eligible(Sticky(state), true, QVMidnight::On(state), QVInstall::Day_Of_Life());
  });
}

// Ask it last: the question draws the arm of a new install.
bool QVStickyMonkey::Treatment(State state) {
  return Guard("QVStickyMonkey.Treatment", false, [&] {
    if (const auto forced = sticky_tester.Forced()) return *forced;
    // Tracking stands first so that an install that is not tracked draws no arm.
    return Tracking(state) && QVExperiments::Treatment_On(state, "sticky717");
  });
}

void QVStickyMonkey::Note_Session(State state) {
  Guard("QVStickyMonkey.Note_Session", [&] {
    if (!Tracking(state)) return;
    // Only the running number moves here. The level's own session count follows at the next Sync.
    kSessionSeq.Raise();
    ZSecurePrefs::Save();
  });
}

// --- a fail

void QVStickyMonkey::Note_Fail(State state, int dots_placed, int level_dots) {
  Keep(state, "QVStickyMonkey.Note_Fail", [&] {
    // Must precede the counting: on the first fail of a day or level it clears the counters, and
    // would wipe this fail if it ran afterwards.
    Sync(state);
    kFailsToday.Raise();
    // A call without a known size keeps the total from before.
    if (level_dots >= 1) kTotalDots.Set(level_dots);
    // Equalling the best is not progress: with a best of 12, another 12 raises the fails since
    // best, and 13 sets them to 0.
    if (dots_placed > kBestDots.Get()) {
      kBestDots.Set(dots_placed);
      kFailsSinceBest.Set(0);
    } else {
      kFailsSinceBest.Raise();
    }

    // Comes after the counters above so that the state includes this fail; the 1 adds it to
    // fail_count, which lacks it so far.
    const Judged now = Judge(state, 1);
    // The old peak is read before it is overwritten, because the reminder test below needs to know
    // whether this fail raised it.
    const int rank = StickyMonkey::Rank(now.state), old_peak = kPeakRank.Get();
    if (rank > old_peak) kPeakRank.Set(rank);
    ZSecurePrefs::Save();
    Note_Day_Rank(state, rank);
    // The first day is ruled out before Treatment, so a fail on it draws no arm.
    const bool treatment = now.BeyondFirstDay() && Treatment(state);
    Log_Fail(state, now, treatment);
    // Runs once for each climb to "stuck" or beyond, not for every further fail at the same rank.
    if (treatment && rank > old_peak && rank >= kStuck) Refresh_Reminder(state);
  });
}

std::string QVStickyMonkey::Fail_Label(State state) {
  return Ask(state, "QVStickyMonkey.Fail_Label", std::string(), [&] {
    const Judged now = State_Now(state, 1);
    const bool shown = now.BeyondFirstDay() && StickyMonkey::ShowsBest(Sticky(state), now.state) && Treatment(state);
    return shown ? StickyMonkey::BestLabel(kBestDots.Get(), kTotalDots.Get()) : "";
  });
}

bool QVStickyMonkey::Last_Shot(State state, int dots_left, float progress, bool paid_continue_available) {
  return Ask(state, "QVStickyMonkey.Last_Shot", false, [&] {
    // No fail is added here: the question is whether the attempt may go on instead of ending.
    const Judged now = State_Now(state);
    const bool allowed =
        now.BeyondFirstDay() &&
        StickyMonkey::LastShotAllowed(Sticky(state), now.state,
                                      {.EffortToday = StickyMonkey::EffortToday(Sticky(state), now.input),
                                       .UsedToday = kShotsToday.Get(),
                                       .DotsLeft = dots_left,
                                       .Progress = progress,
                                       .PaidOfferedToday = kContinueOffered.Get() == Day_And_Level(state),
                                       .PaidAvailable = paid_continue_available}) &&
        Treatment(state);
    // A yes spends one of today's shots and saves it, so ask only when the shot will really be
    // given. A no changes nothing.
    if (!allowed) return false;
    kShotsToday.Raise();
    ZSecurePrefs::Save();
    Log_Step(state, "last_shot", now.state);
    return true;
  });
}

void QVStickyMonkey::Note_Continue_Offered(State state) {
  Keep(state, "QVStickyMonkey.Note_Continue_Offered", [&] {
    // Last_Shot compares this mark to learn whether the paid continue was already offered today on
    // this level.
    kContinueOffered.Set(Day_And_Level(state));
    ZSecurePrefs::Save();
  });
}

bool QVStickyMonkey::Extra_Continue_Due(State state) {
  // Unlike most offers this one does not test BeyondFirstDay; the rule decides on the state alone.
  return Ask(state, "QVStickyMonkey.Extra_Continue_Due", false,
             [&] { return StickyMonkey::ExtraContinue(Sticky(state), State_Now(state, 1).state) && Treatment(state); });
}

// --- the menu after it

std::string QVStickyMonkey::Menu_Fail_Line(State state) {
  return Ask(state, "QVStickyMonkey.Menu_Fail_Line", std::string(), [&]() -> std::string {
    // Tested before State_Now, whose Sync would otherwise open a record for the new level and hide
    // that there was none.
    if (kRecordLevel.Get() != state->current_level) return "";
    const Judged now = State_Now(state);
    if (!now.BeyondFirstDay()) return "";
    const std::string line =
        StickyMonkey::MenuLine(Sticky(state), now.state, StickyMonkey::EffortToday(Sticky(state), now.input),
                               kBestDots.Get(), kTotalDots.Get());
    // The arm is asked only when there is a line to show.
    return !line.empty() && Treatment(state) ? line : "";
  });
}

bool QVStickyMonkey::Skip_Offer_Due(State state) {
  return Ask(state, "QVStickyMonkey.Skip_Offer_Due", false, [&] {
    // Asking leaves the offer unmarked. Note_Skip_Offered has to follow once it is shown, or the
    // same offer can come up again that day.
    const Judged now = State_Now(state);
    return StickyMonkey::SkipOfferDue(Sticky(state), now.state, StickyMonkey::EffortToday(Sticky(state), now.input),
                                      kSkipOffered.Get() == Day_And_Level(state)) &&
           Treatment(state);
  });
}

void QVStickyMonkey::Note_Skip_Offered(State state) {
  Keep(state, "QVStickyMonkey.Note_Skip_Offered", [&] {
    kSkipOffered.Set(Day_And_Level(state));
    ZSecurePrefs::Save();
    Log_Step(state, "skip_offer", Current_State(state));
  });
}

// --- a pass

std::string QVStickyMonkey::Note_Pass(State state) {
  return Ask(state, "QVStickyMonkey.Note_Pass", std::string(), [&] {
    // Call this while current_level, fail_count and the active seconds still describe the level
    // just passed. These lists grow on every tracked pass, even if no record was opened for the
    // level.
    kRecentFails.Set(
        StickyMonkey::AppendRecent(kRecentFails.Get(), static_cast<float>(state->fail_count), kRecentPasses));
    kRecentSeconds.Set(StickyMonkey::AppendRecent(kRecentSeconds.Get(), Active_Seconds(state), kRecentPasses));
    std::string label;
    if (kRecordLevel.Get() == state->current_level) {
      // The peak counts, not the present state, so a level that was once hard keeps its moment
      // even if the last tries went better.
      const std::string peak = StickyMonkey::FromRank(kPeakRank.Get());
      if (StickyMonkey::BeatenWallMoment(Sticky(state), peak) && Treatment(state)) {
        label = StickyMonkey::BeatenLabel(kPlayDays.Get());
        // Remembered so that Beaten_For can still recognise the level after the record is closed.
        kBeatenLevel.Set(state->current_level);
        Log_Step(state, "beaten", peak);
      }
      // Closes the record, so the next Sync starts afresh. It comes before the refresh so that
      // Reminder_Body no longer finds this level as current.
      kRecordLevel.Set(-1);
      if (kPeakRank.Get() >= kStuck) Refresh_Reminder(state);
    }
    ZSecurePrefs::Save();
    return label;
  });
}

bool QVStickyMonkey::Beaten_For(State state, int level_just_passed) {
  // Levels below 1 are refused first, so an unset mark cannot match.
  return level_just_passed > 0 && level_just_passed == kBeatenLevel.Get() && Treatment(state);
}

std::string QVStickyMonkey::Reminder_Body(State state) {
  return Guard("QVStickyMonkey.Reminder_Body", std::string(), [&]() -> std::string {
    // Reads the record without Sync, so asking for the text moves no day or session count. It goes
    // by the peak, so the reminder stays while the level is unbeaten.
    const bool stuck = Tracking(state) && Policy::OrShipped(Sticky(state)).sticky_reminder &&
                       kRecordLevel.Get() == state->current_level && kPeakRank.Get() >= kStuck && Treatment(state);
    if (!stuck) return "";
    return StickyMonkey::ReminderBody(QVPhoenix::Shown_Own_Level(state), kBestDots.Get(), kTotalDots.Get());
  });
}

std::string QVStickyMonkey::Current_State(State state) {
  // Syncs and so can write to the record, and it does so without the tests for own level and
  // tracking.
  return Guard("QVStickyMonkey.Current_State", std::string("fresh"), [&] { return State_Now(state).state; });
}

// --- for testers

std::string QVStickyMonkey::Readout(State state) {
  if (!state) return "no preferences";
  // Catches errors itself instead of using Guard, so that the tester gets to read the reason.
  try {
    const Judged now = State_Now(state);
    const auto& input = now.input;
    return "L" + Text(state->current_level) + " " + Policy::Upper(now.state) + " score " +
           Policy::Fixed(StickyMonkey::Score(Sticky(state), input), 1) + " - days " + Text(input.PlayDaysOnLevel) +
           ", sessions " + Text(input.SessionsOnLevel) + ", fails " + Text(input.FailsOnLevel) + ", since best " +
           Text(input.FailsSinceBest) + ", today " + Text(input.FailsToday) + " / " +
           Policy::Fixed(input.ActiveSecondsToday, 0) + "s, best " + Text(kBestDots.Get()) + "/" +
           Text(kTotalDots.Get()) + ", shots today " + Text(kShotsToday.Get());
  } catch (const std::exception& e) {
    return std::string("readout failed: ") + e.what();
  }
}

void QVStickyMonkey::Prime_For_Test(State state, bool stale) {
  if (!state) return;
  Guard("QVStickyMonkey.Prime_For_Test", [&] {
    // Level, days and session mark are all set to the present, so the next Sync sees nothing new
    // and leaves the primed figures alone.
    kRecordLevel.Set(state->current_level);
    kPlayDays.Set(stale ? 3 : 2);
    kLastDay.Set(Today());
    kSessions.Set(stale ? 4 : 2);
    kSessionMark.Set(kSessionSeq.Get());
    kFailsSinceBest.Set(stale ? 40 : 20);
    kCountedDay.Set(Today());
    kFailsToday.Set(16);
    // With a base of 0 all the active seconds on this level count as today's.
    kSecondsBase.Set(0);
    // Clears shots and offers but not kFailsToday, so the 16 set above stays.
    Reset_Today_For_Test();
    // Only raises the fails: a player at 70 primed as stuck stays at 70, and one at 10 goes to 55.
    state->Keep(&QVPreferences::fail_count, std::max(state->fail_count, stale ? 120 : 55));
    ZSecurePrefs::Save();
    QVTestLog::Line("STICKY",
                    "admin primed level=" + Text(state->current_level) + " as " + (stale ? "STALE" : "STUCK"));
  });
}

// Lifts the daily limits so that the offers can be seen again; the fails and the level's record
// stay.
void QVStickyMonkey::Reset_Today_For_Test() {
  Guard("QVStickyMonkey.Reset_Today_For_Test", [] {
    kShotsToday.Set(0);
    kContinueOffered.Forget();
    kSkipOffered.Forget();
    QVJourneyFunnel::Continue_State_Sync(-1);
    ZSecurePrefs::Save();
  });
}

void QVStickyMonkey::Reset_For_Test(State) {
  Guard("QVStickyMonkey.Reset_For_Test", [] {
    // A new stored value has to be added to one of these lists, or it survives the reset. The
    // level falls back to -1, which makes the next Sync begin a record.
    for (const auto& number : {kRecordLevel, kPlayDays, kSessions, kSessionMark, kSessionSeq, kBestDots, kTotalDots,
                               kFailsSinceBest, kFailsToday, kShotsToday, kPeakRank, kBeatenLevel})
      number.Forget();
    for (const auto& text :
         {kLastDay, kCountedDay, kDayRank, kContinueOffered, kSkipOffered, kRecentFails, kRecentSeconds})
      text.Forget();
    // Stands alone because the lists need one type each and this is the only float.
    kSecondsBase.Forget();
    ZSecurePrefs::Save();
  });
}

std::string QVStickyMonkey::Override() { return sticky_tester.Value(); }
bool QVStickyMonkey::Override_Allowed() { return TesterOverride::Allowed(); }

bool QVStickyMonkey::Set_Override(std::string_view value) {
  // A refused value leaves before the log line, which then reads the override back from the store.
  if (!sticky_tester.Store(value)) return false;
  QVTestLog::Line("STICKY", "override=" + std::string(Policy::StickyMonkeyOverride::Label(Override())));
  return true;
}

}  // namespace QV
