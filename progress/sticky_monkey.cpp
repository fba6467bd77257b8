#include "progress/sticky_monkey.h"

#include <algorithm>
#include <string>

#include "base/date_stamps.h"
#include "base/numbers.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/secure_prefs.h"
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

constexpr int kRecentPasses = 10;
const int kStuck = StickyMonkey::Rank("stuck");

// --- the record of the level the player is on

struct Number {
  std::string_view key;
  int initial;
  operator int() const { return ZSecurePrefs::GetInt(key, initial); }
  const Number& operator=(int value) const {
    ZSecurePrefs::SetInt(key, value);
    return *this;
  }
  void Raise() const { *this = Policy::SaturatingAdd(*this, 1); }
};

struct Note {
  std::string_view key;
  operator std::string() const { return ZSecurePrefs::GetString(key); }
  const Note& operator=(std::string_view value) const {
    ZSecurePrefs::SetString(key, value);
    return *this;
  }
  bool Is(std::string_view value) const { return ZSecurePrefs::GetString(key) == value; }
};

constexpr Number record_level{"sm_level", -1};  // -1 once it is passed
constexpr Number play_days{"sm_days", 1}, sessions{"sm_sessions", 1};
constexpr Number session_mark{"sm_session_mark", -1};  // the session last counted
constexpr Number session_seq{"sm_session_seq", 0};
constexpr Number best_dots{"sm_best", 0}, total_dots{"sm_total", 0}, fails_since_best{"sm_since_best", 0};
constexpr Number fails_today{"sm_fails_today", 0}, shots_today{"sm_shots_today", 0};
constexpr Number peak_rank{"sm_peak", 0}, beaten_level{"sm_beaten_level", 0};
constexpr Note last_day{"sm_last_day"}, counted_day{"sm_today"}, day_rank{"sm_day_rank"};
constexpr Note continue_offered{"sm_continue_offered"}, skip_offered{"sm_skip_offered"};
constexpr Note recent_fails{"sm_recent_fails"}, recent_seconds{"sm_recent_secs"};
constexpr std::string_view kSecondsBase = "sm_secs_base";  // the level's active seconds when today began

constexpr std::string_view kAllKeys[] = {record_level.key,     play_days.key,        last_day.key,     sessions.key,
                                         session_mark.key,     session_seq.key,      best_dots.key,    total_dots.key,
                                         fails_since_best.key, counted_day.key,      fails_today.key,  kSecondsBase,
                                         shots_today.key,      continue_offered.key, skip_offered.key, peak_rank.key,
                                         recent_fails.key,     recent_seconds.key,   beaten_level.key, day_rank.key};

TesterOverride tester{"QVStickyMonkey.Override", "QVStickyMonkey.Set_Override", "admin_sticky_monkey_override"};

std::string Day_And_Level(State state) { return Today() + "|" + Text(state->current_level); }
const Policy::StickyCore* Core(State state) { return QVPolicyBridge::CoreFor<Policy::StickyCore>(state); }
float Active_Seconds(State state) { return static_cast<float>(QVJourneyFunnel::Current_Level_Active_Seconds(state)); }
bool On_Own_Ladder(State state) { return state && state->On_Own_Level(); }

// Everything below happens on the player's own ladder and for tracked installs alone.
template <class T, class Fn>
T Ask(State state, const char* site, T otherwise, Fn&& fn) {
  return Guard(site, otherwise,
               [&]() -> T { return On_Own_Ladder(state) && QVStickyMonkey::Tracking(state) ? fn() : otherwise; });
}

template <class Fn>
void Keep(State state, const char* site, Fn&& fn) {
  Guard(site, [&] {
    if (On_Own_Ladder(state) && QVStickyMonkey::Tracking(state)) fn();
  });
}

void Begin_Today(State state, const std::string& today) {
  counted_day = today;
  fails_today = 0;
  shots_today = 0;
  ZSecurePrefs::SetFloat(kSecondsBase, Active_Seconds(state));
}

void Begin_Level(State state, const std::string& today) {
  // Whoever met the level on an earlier day is judged at once.
  const int known_days = QVJourneyFunnel::Days_On_Current_Level(state) >= 1 ? 2 : 1;
  record_level = state->current_level;
  play_days = known_days;
  sessions = known_days;
  last_day = today;
  session_mark = session_seq;
  best_dots = 0;
  fails_since_best = 0;
  peak_rank = 0;
  Begin_Today(state, today);
}

void Sync(State state) {
  const std::string today = Today();
  if (record_level != state->current_level) return Begin_Level(state, today);
  if (!last_day.Is(today)) {
    play_days.Raise();
    last_day = today;
  }
  if (!counted_day.Is(today)) Begin_Today(state, today);
  if (session_mark != session_seq) {
    sessions.Raise();
    session_mark = session_seq;
  }
}

struct Judged {
  StickyMonkey::Input input;
  std::string state;
  bool BeyondFirstDay() const { return input.PlayDaysOnLevel > 1; }
};

// uncounted_fails: 1 while a fail is being handled that fail_count lacks.
Judged Judge(State state, int uncounted_fails) {
  const float seconds = Active_Seconds(state);
  const auto typical = [](const Note& recent) {
    return StickyMonkey::Median(StickyMonkey::ParseRecent(std::string(recent)));
  };
  Judged judged;
  judged.input = {.PlayDaysOnLevel = play_days,
                  .SessionsOnLevel = sessions,
                  .FailsOnLevel = Policy::SaturatingAdd(state->fail_count, uncounted_fails),
                  .ActiveSecondsOnLevel = seconds,
                  .FailsSinceBest = fails_since_best,
                  .FailsToday = fails_today,
                  .ActiveSecondsToday = std::max(0.f, seconds - ZSecurePrefs::GetFloat(kSecondsBase)),
                  .TypicalFails = typical(recent_fails),
                  .TypicalSeconds = typical(recent_seconds)};
  judged.state = StickyMonkey::State(Core(state), judged.input);
  return judged;
}

Judged State_Now(State state, int uncounted_fails = 0) {
  Sync(state);
  return Judge(state, uncounted_fails);
}

// The highest rank of each day goes into the journal.
void Note_Day_Rank(State state, int rank) {
  if (rank < 1) return;
  const std::string today = Today() + "|", stored = day_rank;
  const int known = stored.starts_with(today) ? Policy::ParseInt(stored.substr(today.size())).value_or(0) : 0;
  if (known >= rank) return;
  day_rank = today + Text(rank);
  ZSecurePrefs::Save();
  QVJourneyFunnel::Touch_Day(state, "sm", rank);
}

void Refresh_Reminder(State state) {
  if (state) QVStickyMonkey::Changed(*state);
}

void Log(State state, std::string_view step, std::string_view judged_as) {
  QVTestLog::Line("STICKY",
                  std::string(step) + " level=" + Text(state->current_level) + " state=" + std::string(judged_as));
  if (state->qv_firebase_manager)
    state->qv_firebase_manager->LogFirebaseAnalyticsEventPair("sticky_monkey", "step", step, "state", judged_as);
}

void Log_Fail(State state, const Judged& now, bool treatment) {
  const auto& input = now.input;
  QVTestLog::Line("STICKY", "fail level=" + Text(state->current_level) + " state=" + now.state +
                                " score=" + Policy::Fixed(StickyMonkey::Score(Core(state), input), 2) +
                                " days=" + Text(input.PlayDaysOnLevel) + " sessions=" + Text(input.SessionsOnLevel) +
                                " fails=" + Text(input.FailsOnLevel) + " since_best=" + Text(input.FailsSinceBest) +
                                " today=" + Text(input.FailsToday) + "/" + Policy::Fixed(input.ActiveSecondsToday, 0) +
                                "s treatment=" + Text(treatment));
}

}  // namespace

bool QVStickyMonkey::Tracking(State state) {
  if (!state) return false;
  return Guard("QVStickyMonkey.Tracking", false, [&] {
    if (const auto forced = tester.Forced()) return *forced;
    return StickyMonkey::Eligible(Core(state), true, QVMidnight::On(state), QVJourneyFunnel::Day_Of_Life_Public(state));
  });
}

// Ask it last: the question draws the arm of a new install.
bool QVStickyMonkey::Treatment(State state) {
  return Guard("QVStickyMonkey.Treatment", false, [&] {
    if (const auto forced = tester.Forced()) return *forced;
    return Tracking(state) && QVExperiments::Treatment_On(state, "sticky717");
  });
}

void QVStickyMonkey::Note_Session(State state) {
  Guard("QVStickyMonkey.Note_Session", [&] {
    if (!Tracking(state)) return;
    session_seq.Raise();
    ZSecurePrefs::Save();
  });
}

// --- a fail

void QVStickyMonkey::Note_Fail(State state, int dots_placed, int level_dots) {
  Keep(state, "QVStickyMonkey.Note_Fail", [&] {
    Sync(state);
    fails_today.Raise();
    if (level_dots >= 1) total_dots = level_dots;
    if (dots_placed > best_dots) {
      best_dots = dots_placed;
      fails_since_best = 0;
    } else {
      fails_since_best.Raise();
    }

    const Judged now = Judge(state, 1);
    const int rank = StickyMonkey::Rank(now.state), old_peak = peak_rank;
    if (rank > old_peak) peak_rank = rank;
    ZSecurePrefs::Save();
    Note_Day_Rank(state, rank);
    const bool treatment = now.BeyondFirstDay() && Treatment(state);
    Log_Fail(state, now, treatment);
    if (treatment && rank > old_peak && rank >= kStuck) Refresh_Reminder(state);
  });
}

std::string QVStickyMonkey::Fail_Label(State state) {
  return Ask(state, "QVStickyMonkey.Fail_Label", std::string(), [&] {
    const Judged now = State_Now(state, 1);
    const bool shown = now.BeyondFirstDay() && StickyMonkey::ShowsBest(Core(state), now.state) && Treatment(state);
    return shown ? StickyMonkey::BestLabel(best_dots, total_dots) : "";
  });
}

bool QVStickyMonkey::Last_Shot(State state, int dots_left, float progress, bool paid_continue_available) {
  return Ask(state, "QVStickyMonkey.Last_Shot", false, [&] {
    const Judged now = State_Now(state);
    const bool allowed = now.BeyondFirstDay() &&
                         StickyMonkey::LastShotAllowed(
                             Core(state), now.state, StickyMonkey::EffortToday(Core(state), now.input), shots_today,
                             dots_left, progress, continue_offered.Is(Day_And_Level(state)), paid_continue_available) &&
                         Treatment(state);
    if (!allowed) return false;
    shots_today.Raise();
    ZSecurePrefs::Save();
    Log(state, "last_shot", now.state);
    return true;
  });
}

void QVStickyMonkey::Note_Continue_Offered(State state) {
  Keep(state, "QVStickyMonkey.Note_Continue_Offered", [&] {
    continue_offered = Day_And_Level(state);
    ZSecurePrefs::Save();
  });
}

bool QVStickyMonkey::Extra_Continue_Due(State state) {
  return Ask(state, "QVStickyMonkey.Extra_Continue_Due", false,
             [&] { return StickyMonkey::ExtraContinue(Core(state), State_Now(state, 1).state) && Treatment(state); });
}

// --- the menu after it

std::string QVStickyMonkey::Menu_Fail_Line(State state) {
  return Ask(state, "QVStickyMonkey.Menu_Fail_Line", std::string(), [&]() -> std::string {
    if (record_level != state->current_level) return "";
    const Judged now = State_Now(state);
    if (!now.BeyondFirstDay()) return "";
    const std::string line = StickyMonkey::MenuLine(
        Core(state), now.state, StickyMonkey::EffortToday(Core(state), now.input), best_dots, total_dots);
    return !line.empty() && Treatment(state) ? line : "";
  });
}

bool QVStickyMonkey::Skip_Offer_Due(State state) {
  return Ask(state, "QVStickyMonkey.Skip_Offer_Due", false, [&] {
    const Judged now = State_Now(state);
    return StickyMonkey::SkipOfferDue(Core(state), now.state, StickyMonkey::EffortToday(Core(state), now.input),
                                      skip_offered.Is(Day_And_Level(state))) &&
           Treatment(state);
  });
}

void QVStickyMonkey::Note_Skip_Offered(State state) {
  Keep(state, "QVStickyMonkey.Note_Skip_Offered", [&] {
    skip_offered = Day_And_Level(state);
    ZSecurePrefs::Save();
    Log(state, "skip_offer", Current_State(state));
  });
}

// --- a pass

std::string QVStickyMonkey::Note_Pass(State state) {
  return Ask(state, "QVStickyMonkey.Note_Pass", std::string(), [&] {
    recent_fails =
        StickyMonkey::AppendRecent(std::string(recent_fails), static_cast<float>(state->fail_count), kRecentPasses);
    recent_seconds = StickyMonkey::AppendRecent(std::string(recent_seconds), Active_Seconds(state), kRecentPasses);
    std::string label;
    if (record_level == state->current_level) {
      const std::string peak = StickyMonkey::FromRank(peak_rank);
      if (StickyMonkey::BeatenWallMoment(Core(state), peak) && Treatment(state)) {
        label = StickyMonkey::BeatenLabel(play_days);
        beaten_level = state->current_level;
        Log(state, "beaten", peak);
      }
      record_level = -1;
      if (peak_rank >= kStuck) Refresh_Reminder(state);
    }
    ZSecurePrefs::Save();
    return label;
  });
}

bool QVStickyMonkey::Beaten_For(State state, int level_just_passed) {
  return level_just_passed > 0 && level_just_passed == beaten_level && Treatment(state);
}

std::string QVStickyMonkey::Reminder_Body(State state) {
  return Guard("QVStickyMonkey.Reminder_Body", std::string(), [&]() -> std::string {
    const bool stuck = Tracking(state) && Policy::OrShipped(Core(state)).sticky_reminder &&
                       record_level == state->current_level && peak_rank >= kStuck && Treatment(state);
    if (!stuck) return "";
    return StickyMonkey::ReminderBody(QVPhoenix::Shown_Level(state, state->current_level), best_dots, total_dots);
  });
}

std::string QVStickyMonkey::Current_State(State state) {
  return Guard("QVStickyMonkey.Current_State", std::string("fresh"), [&] { return State_Now(state).state; });
}

// --- for testers

std::string QVStickyMonkey::Readout(State state) {
  if (!state) return "no preferences";
  try {
    const Judged now = State_Now(state);
    const auto& input = now.input;
    return "L" + Text(state->current_level) + " " + Policy::Upper(now.state) + " score " +
           Policy::Fixed(StickyMonkey::Score(Core(state), input), 1) + " - days " + Text(input.PlayDaysOnLevel) +
           ", sessions " + Text(input.SessionsOnLevel) + ", fails " + Text(input.FailsOnLevel) + ", since best " +
           Text(input.FailsSinceBest) + ", today " + Text(input.FailsToday) + " / " +
           Policy::Fixed(input.ActiveSecondsToday, 0) + "s, best " + Text(int{best_dots}) + "/" +
           Text(int{total_dots}) + ", shots today " + Text(int{shots_today});
  } catch (const std::exception& e) {
    return std::string("readout failed: ") + e.what();
  }
}

void QVStickyMonkey::Prime_For_Test(State state, bool stale) {
  if (!state) return;
  Guard("QVStickyMonkey.Prime_For_Test", [&] {
    record_level = state->current_level;
    play_days = stale ? 3 : 2;
    last_day = Today();
    sessions = stale ? 4 : 2;
    session_mark = session_seq;
    fails_since_best = stale ? 40 : 20;
    counted_day = Today();
    fails_today = 16;
    ZSecurePrefs::SetFloat(kSecondsBase, 0);
    Reset_Today_For_Test(state);
    state->Keep(&QVPreferences::fail_count, std::max(state->fail_count, stale ? 120 : 55));
    ZSecurePrefs::Save();
    QVTestLog::Line("STICKY",
                    "admin primed level=" + Text(state->current_level) + " as " + (stale ? "STALE" : "STUCK"));
  });
}

void QVStickyMonkey::Reset_Today_For_Test(State) {
  Guard("QVStickyMonkey.Reset_Today_For_Test", [] {
    shots_today = 0;
    for (const std::string_view key :
         {continue_offered.key, skip_offered.key, std::string_view("daily_skip_offer"),
          std::string_view("continue_state_level"), std::string_view("continue_used_this_level"),
          std::string_view("continue_declines_this_level"), std::string_view("continue_fails_since_offer")})
      ZSecurePrefs::DeleteKey(key);
    ZSecurePrefs::Save();
  });
}

void QVStickyMonkey::Reset_For_Test(State) {
  Guard("QVStickyMonkey.Reset_For_Test", [] {
    for (const std::string_view key : kAllKeys) ZSecurePrefs::DeleteKey(key);
    ZSecurePrefs::Save();
  });
}

std::string QVStickyMonkey::Override() { return tester.Value(); }
bool QVStickyMonkey::Override_Allowed() { return TesterOverride::Allowed(); }

bool QVStickyMonkey::Set_Override(std::string_view value) {
  if (!tester.Store(value)) return false;
  QVTestLog::Line("STICKY", "override=" + std::string(Policy::StickyMonkeyOverride::Label(Override())));
  return true;
}

}  // namespace QV
