/*
 * Splits play into sessions by the time spent away, keeps counters for the current one, and
 * records failed and forgiven levels. The counters and time marks last for one launch, while the
 * forgiveness total is stored. A fail is counted at once; its four bookkeeping steps are then
 * spread over frames by a routine or, when no running state can carry one, done on the spot by
 * Fail_Bookkeeping_Now.
 */
#include "base/numbers.h"
#include "core/last_exit.h"
#include "core/preferences.h"
#include "core/stored.h"
#include "engine/time.h"
#include "journal/journal_store.h"
#include "policy/rules/policy_decisions.h"

namespace QV {
namespace {

using namespace Journal;
using Policy::Text;

constexpr Stored<int> kForgiven{"forgiveness_granted_total"};

constexpr int kAwayForNewSession = 60;  // seconds
constexpr double kPlayHourGap = 60;     // seconds between two play hours

// The four steps write the store several times, so each takes a frame of its own.
engine::Routine Fail_Bookkeeping(engine::Ref<QVPreferences> state, int level, std::string provenance) {
  // The parameters are held by value because the routine outlives the call that started it: a
  // string_view could point at freed text by the time a later frame reads it.
  co_await engine::NextFrame{};
  QVJourneyFunnel::Touch_Day(state, "f", 1);
  co_await engine::NextFrame{};
  QVJourneyFunnel::Note_Action(state, "fail:" + Text(level));
  co_await engine::NextFrame{};
  QVJourneyFunnel::Note_Fail_Provenance(provenance);
  co_await engine::NextFrame{};
  QVJourneyFunnel::Flush_Frame_Samples();
}

}  // namespace

// --- sessions

void QVJourneyFunnel::Day_Start(State state) {
  if (state) Touch_Day(state, "lvl", state->current_level);
  // Session_Pacing may clear Day_First_Session, so the flag is raised only after it.
  Session_Pacing();
  Day_First_Session = true;
}

void QVJourneyFunnel::Session_Pacing() {
  // An unknown absence arrives as kNever and so opens a new session too; 59.9 seconds are cut to
  // 59 and continue the old one.
  if (Seconds_Away() >= kAwayForNewSession) {
    Fails_This_Session = Promos_This_Session = Continues_This_Session = Forgiven_This_Session = 0;
    Day_First_Session = false;
    memory->session_opened_at = engine::Time::real_now();
  }
  const Policy::DateTime now = engine::Clock::Local();
  // Judged apart from the session; the stamp moves only when an hour is counted, so refused calls
  // do not replace it.
  if (!Policy::PolicyDecisions::ShouldStampPlayHour(memory->last_play_hour_stamp, now, kPlayHourGap)) return;
  memory->last_play_hour_stamp = now;
  Note_Play_Hour();
}

float QVJourneyFunnel::Session_Seconds() {
  return static_cast<float>(engine::Time::real_now() - memory->session_opened_at);
}

int QVJourneyFunnel::Seconds_Away() {
  const auto away = QVLastExit::Seconds_Away();
  return away ? WholeSeconds(*away) : kNever;
}

void QVJourneyFunnel::Note_Interruptive_Shown() { memory->last_interruptive_at = engine::Time::real_now(); }
bool QVJourneyFunnel::Interruptive_Shown_This_Session() { return memory->last_interruptive_at >= 0; }
int QVJourneyFunnel::Seconds_Since_Last_Interruptive() {
  if (!Interruptive_Shown_This_Session()) return kNever;
  return WholeSeconds(engine::Time::real_now() - memory->last_interruptive_at);
}

// --- fails

void QVJourneyFunnel::Level_Failed_Deferred(State state, std::string_view provenance) {
  ++Fails_This_Session;
  // Read now, because the attempt's level may have changed when the routine's later frames run; 0
  // stands for no state.
  const int level = state ? state->Attempt_Level() : 0;
  if (state && state->running())
    state->Run(Fail_Bookkeeping(state, level, std::string(provenance)));
  else
    Fail_Bookkeeping_Now(state, level, provenance);
}

void QVJourneyFunnel::Fail_Bookkeeping_Now(State state, int level, std::string_view provenance) {
  Touch_Day(state, "f", 1);
  Note_Action(state, "fail:" + Text(level));
  Note_Fail_Provenance(provenance);
  Flush_Frame_Samples();
}

void QVJourneyFunnel::Forgiveness_Granted(State state, int level) {
  // Raised outside the guard, so the session's count holds even when storing the total fails.
  ++Forgiven_This_Session;
  Guard("QVJourneyFunnel.Forgiveness_Granted", [&] {
    kForgiven.Raise();
    ZSecurePrefs::Save();
    Note_Action(state, "saved:" + Text(level));
  });
}

int QVJourneyFunnel::Forgiveness_Granted_Total() { return kForgiven.Get(); }

}  // namespace QV
