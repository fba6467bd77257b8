#include "progress/fail_adapt.h"

#include <array>

#include "base/numbers.h"
#include "core/launch.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/stored.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "game/outcome/rules/fail_cinematic.h"
#include "journal/journey_funnel.h"

namespace QV {
namespace {

using engine::Guard;
using Policy::FailAdapt, Policy::Text;

constexpr Stored<int> kSkipStreak{"fail_skip_streak"};
enum Counter { Zoomed, Skipped, QuickRetries, Quits, Adapted };  // in the order of LevelCurve::FailUxKeys

struct Memory {
  int session_long = 0, session_quits = 0;
  double fail_at = -1, cut_at = -1;  // real seconds; -1: no fail is open, or not cut
  bool fail_zoomed = false, fail_long = false, fail_skipped = false;
  std::array<int, 5> counted{};
};
PerLaunch<Memory> memory;

float Since(double moment) { return static_cast<float>(engine::Time::real_now() - moment); }

}  // namespace

void QVFailAdapt::Session_Reset() {
  memory->session_long = memory->session_quits = 0;
  QVTestLog::Line("FAIL_ADAPT", "session reset");
}

float QVFailAdapt::Damp(const Policy::FailCore* core) {
  return Guard("QVFailAdapt.Damp", 1.0f,
               [&] { return FailAdapt::Damp(core, kSkipStreak.Get(), memory->session_long, memory->session_quits); });
}

void QVFailAdapt::Fail_Planned(const Policy::FailCore* core, bool zoomed, float final_cut, bool adapted) {
  Guard("QVFailAdapt.Fail_Planned", [&] {
    memory->fail_at = engine::Time::real_now();
    memory->cut_at = -1;
    memory->fail_zoomed = zoomed;
    memory->fail_long = FailAdapt::IsLong(final_cut, core);
    memory->fail_skipped = false;
    memory->counted[Zoomed] += zoomed;
    memory->counted[Adapted] += adapted;
    memory->session_long += memory->fail_long;
  });
}

void QVFailAdapt::Fail_Skipped() {
  if (memory->fail_at < 0 || memory->fail_skipped) return;
  memory->fail_skipped = true;
  ++memory->counted[Skipped];
}

void QVFailAdapt::Fail_Cut() {
  if (memory->fail_at < 0 || memory->cut_at >= 0) return;
  memory->cut_at = engine::Time::real_now();
  if (!memory->fail_long) return;
  Guard("QVFailAdapt.Fail_Cut", [] {
    const int old = kSkipStreak.Get();
    const int streak = FailAdapt::NextSkipStreak(old, true, memory->fail_skipped);
    if (streak != old) {
      kSkipStreak.Set(streak);
      ZSecurePrefs::Save();
    }
    QVTestLog::Line("FAIL_ADAPT", std::string("long fail ") + (memory->fail_skipped ? "skipped" : "watched") +
                                      " streak=" + Text(old) + "->" + Text(streak) +
                                      " session_long=" + Text(memory->session_long));
  });
}

void QVFailAdapt::Attempt_Started(State state) {
  Guard("QVFailAdapt.Attempt_Started", [&] {
    if (memory->fail_at >= 0 && memory->cut_at >= 0 &&
        FailAdapt::IsQuickRetry(memory->fail_zoomed, Since(memory->cut_at)))
      ++memory->counted[QuickRetries];
    memory->fail_at = memory->cut_at = -1;
    Flush(state);
  });
}

void QVFailAdapt::App_Paused(State state, bool ad_or_overlay) {
  Guard("QVFailAdapt.App_Paused", [&] {
    if (memory->fail_at >= 0 && FailAdapt::IsQuitAfterFail(Since(memory->fail_at), false, ad_or_overlay)) {
      ++memory->counted[Quits];
      ++memory->session_quits;
      memory->fail_at = -1;
      QVTestLog::Line("FAIL_ADAPT", "quit after a fail; session_quits=" + Text(memory->session_quits));
    }
    Flush(state);
  });
}

void QVFailAdapt::Flush(State state) {
  if (!state || memory->counted == decltype(memory->counted){}) return;
  Guard("QVFailAdapt.Flush", [&] {
    QVJourneyFunnel::Touch_Day_Batch(state, Policy::LevelCurve::FailUxKeys, memory->counted);
    memory->counted = {};
  });
}

}  // namespace QV
