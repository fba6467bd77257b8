#include "progress/midnight.h"

#include <optional>

#include "base/date_stamps.h"
#include "core/launch.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/secure_prefs.h"
#include "core/today.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "journal/journey_funnel.h"
#include "policy/rules/core/midnight.h"
#include "policy/rules/experiments.h"
#include "policy/rules/kill_switch.h"
#include "progress/phoenix.h"
#include "progress/rules/midnight.h"
#include "progress/tester_override.h"
#include "remote/experiment_arms.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

using engine::Guard;
using Policy::MidnightThunder;

TesterOverride midnight_tester{"QVMidnight.Override", "QVMidnight.Set_Override", "admin_midnight_override"};

struct Known {
  std::optional<std::string> ladder_source;  // the text last read
  std::optional<MidnightThunder::Ladder> ladder;
  int noted_day = 0;  // already marked in the journal
};
PerLaunch<Known> known;

}  // namespace

bool QVMidnight::On(State state) {
  if (!state) return false;
  return Guard("QVMidnight.On", false, [&] {
    return MidnightThunder::On(QVPolicyBridge::CoreFor(state), QVExperiments::Arm("midnight717"),
                               Policy::Experiments::CoreSwitchedOff(QVPolicyBridge::KillSwitchFor(state)),
                               QVExperiments::Simple_Mode(state), Override(), Override_Allowed());
  });
}

// --- from level to level

const QVMidnight::Ladder_Levels* QVMidnight::Ladder(State state) {
  const std::string& text = Policy::OrShipped(QVPolicyBridge::CoreFor<Policy::MidnightCore>(state)).midnight_ladder;
  if (known->ladder_source != text) {
    known->ladder_source = text;
    known->ladder = MidnightThunder::ParseLadder(text);
  }
  return known->ladder ? &*known->ladder : nullptr;
}

const QVMidnight::Ladder_Levels* QVMidnight::Active_Ladder(State state) {
  if (On(state)) return Ladder(state);
  return QVPhoenix::On(state) ? &QVPhoenix::Ladder() : nullptr;
}

int QVMidnight::Next_Level(State state, int passed_level) {
  return Guard("QVMidnight.Next_Level", passed_level + 1,
               [&] { return MidnightThunder::NextLevel(Active_Ladder(state), passed_level); });
}

int QVMidnight::Peek_Next_Level(State state, int passed_level) { return Next_Level(state, passed_level); }

int QVMidnight::Level_Just_Passed(State state) {
  if (!state) return 0;
  return Guard("QVMidnight.Level_Just_Passed", state->current_level - 1,
               [&] { return MidnightThunder::PreviousLevel(Active_Ladder(state), state->current_level); });
}

int QVMidnight::Levels_Passed(State state) {
  if (!state) return 0;
  return Guard("QVMidnight.Levels_Passed", state->current_level - 1,
               [&] { return MidnightThunder::LevelsPassed(Active_Ladder(state), state->current_level); });
}

int QVMidnight::Played_Up_To(State state, int level) {
  return Guard("QVMidnight.Played_Up_To", level,
               [&] { return MidnightThunder::PreviousLevel(Active_Ladder(state), level + 1); });
}

// --- what goes with it

void QVMidnight::Note_Active_Today(State state) {
  if (!On(state)) return;
  const int today = Local_Day();
  if (today == known->noted_day) return;
  known->noted_day = today;
  QVJourneyFunnel::Touch_Day(state, "mt", 1);
}

float QVMidnight::Fail_Seconds(State state) {
  return MidnightThunder::FailSeconds(QVPolicyBridge::CoreFor<Policy::MidnightCore>(state));
}
float QVMidnight::Pass_Seconds(State state) {
  return MidnightThunder::PassSeconds(QVPolicyBridge::CoreFor<Policy::MidnightCore>(state));
}

// --- for testers

std::string QVMidnight::Override() { return midnight_tester.Value(); }
bool QVMidnight::Override_Allowed() { return TesterOverride::Allowed(); }

bool QVMidnight::Set_Override(std::string_view value) {
  if (!midnight_tester.Store(value)) return false;
  QVTestLog::Line("MIDNIGHT", "override=" + std::string(Policy::MidnightOverride::Label(Override())) +
                                  " assigned=" + QVExperiments::Arm("midnight717"));
  return true;
}

}  // namespace QV
