/*
 * Measures play sessions and keeps a ring of the closed ones. A session is open while session_open
 * holds its start; closing it builds a record from that start, adds the seconds to the day and
 * empties the text. A resume can take the last closed record back out of the ring and carry on, or
 * open a new session. The start and the ring are saved, while the running clock, the carried
 * seconds and the last closed record are kept in memory.
 */
#include <algorithm>

#include "base/numbers.h"
#include "core/install.h"
#include "core/last_exit.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/stored.h"
#include "engine/time.h"
#include "journal/journal_store.h"
#include "journal/rules/journal_texts.h"
#include "journal/rules/measures.h"
#include "policy/rules/retention_policies.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

using namespace Journal;
using Policy::LevelCurve, Policy::SessionMode, Policy::SessionRing, Policy::SessionRules, Policy::Text;

constexpr Stored<std::string> kOpenSession{"session_open"};  // "hour:level:day of life" of its start
constexpr Stored<std::string> kSessions{"session_ring"};

constexpr int kLongest = 86'400;  // seconds

void Keep_Open(std::string_view start) {
  kOpenSession.Set(start);
  // Also carries a change to the ring made just before, so callers set the ring first and the
  // start second.
  ZSecurePrefs::Save();
}

int Running_Seconds() {
  // No segment is being timed, for example when the saved start comes from an earlier run.
  if (memory->tel_segment_started_at < 0) return 0;
  const double elapsed = engine::Time::real_now() - memory->tel_segment_started_at;
  // Limited to between 0 and one day. Halves round to the even number: 2.5 gives 2 and 3.5 gives
  // 4.
  return Policy::RoundHalfEven(std::clamp<double>(elapsed, 0, kLongest));
}

int Exit_Screen() {
  const std::string screen = QVLastExit::Screen();
  return screen == "failed" ? 1 : screen == "passed" ? 2 : 0;
}

// The record of the open session, empty when there is none to write.
std::string Close_Record(State state, int seconds) {
  // A start of "14:37:5" closed after 90 seconds on level 39, from the passed screen in mode 0,
  // gives "5:14:90:37:39:2:0". Telemetry_Session_Continue reads these positions back, so the two
  // must change together.
  const auto start = Policy::Split(kOpenSession.Get(), ':');
  if (start.size() < 3) return "";
  const int mode = SessionMode::Resolve(state->replay_mode, state->jj_plus_mode, state->daily_mode, state->face_mode);
  return Policy::Join(
      {start[2], start[0], Text(seconds), start[1], Text(state->current_level), Text(Exit_Screen()), Text(mode)}, ":");
}

}  // namespace

void QVJourneyFunnel::Session_Started(State state) {
  Session_Pacing();
  Telemetry_Session_Open(state);
}

bool QVJourneyFunnel::Session_Resumed(State state, bool pause_seen, int seconds_away, bool from_overlay,
                                      bool day_changed) {
  using Action = SessionRules::ResumeAction;
  // Indexed by the number of the action, so the order must match ResumeAction.
  static constexpr const char* kNames[] = {"None", "Continue", "NewSession"};
  return Guard("QVJourneyFunnel.Session_Resumed", false, [&] {
    Session_Pacing();
    const Action action = SessionRules::OnResume(pause_seen, seconds_away, from_overlay, day_changed,
                                                 Telemetry_Session_Is_Open(), Telemetry_Can_Continue());
    if (action == Action::NewSession) Telemetry_Session_Open(state);
    // If continuing fails, a new session opens, but the result still tells what was decided and
    // stays false.
    if (action == Action::Continue && !Telemetry_Session_Continue(state)) Telemetry_Session_Open(state);
    QVTestLog::Line("SESSION", "resume away=" + Text(seconds_away) + "s overlay=" + Text(from_overlay) +
                                   " new_day=" + Text(day_changed) + " pause_seen=" + Text(pause_seen) + " -> " +
                                   kNames[static_cast<int>(action)]);
    return action == Action::NewSession;
  });
}

void QVJourneyFunnel::Telemetry_Session_Open(State state) {
  Guard("QVJourneyFunnel.Session_Open", [&] {
    const std::string level = Text(state ? state->current_level : 0);
    Touch_Day(state, "s", 1);
    // Without a state no start is kept, so the session does not count as open.
    if (state) Keep_Open(Text(engine::Clock::Local().Hour()) + ":" + level + ":" + Text(QVInstall::Day_Of_Life()));
    Note_Action(state, "open:" + level);
    // Once a new session opens, the one before it can no longer be continued.
    memory->tel_last_closed_record.clear();
    memory->tel_segment_started_at = engine::Time::real_now();
    memory->tel_carried_seconds = 0;
    QVTestLog::Line("SESSION", "open level=" + level);
  });
}

bool QVJourneyFunnel::Session_Telemetry_Close(State state, bool overlay) {
  if (!state) return false;
  return Guard("QVJourneyFunnel.Session_Telemetry_Close", false, [&] {
    // A second close in a row changes nothing, so a session is not recorded twice.
    if (!Telemetry_Session_Is_Open()) {
      QVTestLog::Line("SESSION", "close skipped (already closed)");
      return false;
    }
    const int segment = Running_Seconds();
    // The day gets only the new segment, the ring the whole session. After 60 seconds, a close, a
    // continue and 30 more, the day has received 60 and 30, and the ring holds one record of 90.
    const int seconds = std::min(kLongest, LevelCurve::Sat(segment, memory->tel_carried_seconds));
    Touch_Day(state, "sec", segment);
    const std::string record = Close_Record(state, seconds);
    if (!record.empty()) kSessions.Set(SessionRing::With(kSessions.Get(), record));
    Keep_Open("");
    if (!overlay) Note_Action(state, "leave:" + Text(state->current_level));
    memory->tel_last_closed_record = record;
    memory->tel_segment_started_at = -1;
    memory->tel_carried_seconds = 0;
    QVTestLog::Line("SESSION",
                    "close sec=" + Text(segment) + " ring_sec=" + Text(seconds) + " overlay=" + Text(overlay));
    return true;
  });
}

bool QVJourneyFunnel::Telemetry_Session_Is_Open() { return !kOpenSession.Get().empty(); }

bool QVJourneyFunnel::Telemetry_Can_Continue() {
  const std::string& record = memory->tel_last_closed_record;
  // The record must still be the newest in the ring, because continuing removes the newest and
  // would otherwise take out another session.
  return !record.empty() && SessionRing::Newest(kSessions.Get()) == record;
}

bool QVJourneyFunnel::Telemetry_Session_Continue(State state) {
  if (!state || !Telemetry_Can_Continue()) return false;
  return Guard("QVJourneyFunnel.Telemetry_Session_Continue", false, [&] {
    const auto fields = Policy::Split(memory->tel_last_closed_record, ':');
    if (fields.size() < 6) return false;
    kSessions.Set(SessionRing::WithoutNewest(kSessions.Get()));
    // Puts the record's fields back into the order of the start: "5:14:90:37:39:2:0" becomes
    // "14:37:5" with 90 seconds carried. The day's session count is not raised again.
    Keep_Open(fields[1] + ":" + fields[3] + ":" + fields[0]);
    memory->tel_carried_seconds = std::max(0, LevelCurve::Int(fields[2]));
    memory->tel_last_closed_record.clear();
    memory->tel_segment_started_at = engine::Time::real_now();
    QVTestLog::Line("SESSION", "continue carried=" + Text(memory->tel_carried_seconds) + "s");
    return true;
  });
}

std::string QVJourneyFunnel::Sessions_Json() {
  return Guard("QVJourneyFunnel.Sessions_Json", std::string("[]"), [] { return SessionRing::Json(kSessions.Get()); });
}

}  // namespace QV
