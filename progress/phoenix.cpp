#include "progress/phoenix.h"

#include <algorithm>

#include "base/numbers.h"
#include "core/alert_view_manager.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/stored.h"
#include "core/today.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "policy/rules/experiments.h"
#include "policy/rules/kill_switch.h"
#include "progress/midnight.h"
#include "progress/rules/phoenix.h"
#include "progress/tester_override.h"
#include "remote/experiment_arms.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

using engine::Guard;
using Policy::DerozedArodiv, Policy::Text;

constexpr const char *kPhoenix = "phoenix717", *kArm = "phoenix";
constexpr Stored<std::string> kRestDay{"phoenix_rest_shown_day"};
constexpr Stored<bool> kLeft{"phoenix_left"};

TesterOverride phoenix_tester{"QVPhoenix.Override", "QVPhoenix.Set_Override", "admin_phoenix_override"};

void Log_Rest_Card(QVPhoenix::State state, std::string_view action) {
  const std::string level = Text(state ? state->current_level : 0);
  QVTestLog::Line("PHOENIX", "rest card " + std::string(action) + " at L" + level);
  if (state && state->qv_firebase_manager)
    state->qv_firebase_manager->LogFirebaseAnalyticsEventPair("phoenix_rest", "action", action, "level", level);
}

}  // namespace

// The arm is drawn by the question, so it is asked of those installs only for which everything else holds, and while no
// level that they have reached would get a smaller number.
bool QVPhoenix::On(State state) {
  if (!state) return false;
  return Guard("QVPhoenix.On", false, [&] {
    const bool may_run = DerozedArodiv::On(QVPolicyBridge::CoreFor(state), kArm,
                                           Policy::Experiments::CoreSwitchedOff(QVPolicyBridge::KillSwitchFor(state)),
                                           QVExperiments::Simple_Mode(state), Override(), Override_Allowed());
    if (!may_run || QVMidnight::On(state)) return false;
    const bool may_begin = DerozedArodiv::DisplayLevel(state->current_level) == state->current_level;
    if (Forced_On()) return true;
    return !kLeft.Get() &&
           (may_begin ? QVExperiments::Arm_On_First_Use(state, kPhoenix) : QVExperiments::Arm(kPhoenix)) == kArm;
  });
}

void QVPhoenix::Note_Pass(State state) {
  const bool renumbered = DerozedArodiv::DisplayLevel(state->current_level) != state->current_level;
  if (renumbered && !On(state) && QVExperiments::Arm(kPhoenix) == kArm) kLeft.Set(true);
}

const std::vector<int>& QVPhoenix::Ladder() { return DerozedArodiv::Ladder(); }

int QVPhoenix::Shown_Level(State state, int level) { return On(state) ? DerozedArodiv::DisplayLevel(level) : level; }

int QVPhoenix::Shown_Own_Level(State state) {
  return Shown_Level(state, std::min(state->current_level, state->last_level));
}

int QVPhoenix::Level_Shown_As(State state, int shown) {
  return On(state) ? DerozedArodiv::LevelDisplayedAs(shown) : shown;
}

std::string QVPhoenix::Shown_Text(State state, std::string_view text) {
  return On(state) ? DerozedArodiv::DisplayText(text) : std::string(text);
}

// --- the rest card

bool QVPhoenix::Rest_Card_Due(State state) {
  if (!state || !state->On_Own_Level()) return false;
  return Guard("QVPhoenix.Rest_Card_Due", false, [&] {
    const bool install_day =
        Policy::Experiments::OnInstallDay(QVExperiments::New_Install_Day(), Today()) || Forced_On();
    return DerozedArodiv::RestCardDue(QVPolicyBridge::CoreFor<Policy::PhoenixCore>(state), On(state),
                                      state->current_level, state->fail_count, install_day, Rest_Shown_Today());
  });
}

void QVPhoenix::Show_Rest_Card(State state) {
  if (!state || !state->qv_alert_view_manager) return;
  Guard("QVPhoenix.Show_Rest_Card", [&] {
    state->qv_alert_view_manager->Create_Alert_View(
        AlertKind::Card, "YOUR WALL IS WAITING",
        "That's day 1 of your climb.\nRest now and come back tomorrow for day 2 - or keep going.", "KEEP GOING",
        "phoenix_rest_view", "SEE YOU TOMORROW");
    state->qv_alert_view_manager->When_Seen([state] {
      kRestDay.Set(Today());
      ZSecurePrefs::Save();
      Log_Rest_Card(state, "shown");
    });
  });
}

void QVPhoenix::Rest_Keep_Pressed(State state) {
  Guard("QVPhoenix.Rest_Keep_Pressed", [&] { Log_Rest_Card(state, "keep"); });
}

bool QVPhoenix::Rest_Shown_Today() { return kRestDay.Get() == Today(); }

QVPhoenix::Push_Copy QVPhoenix::Day2_Push_Copy(State state) {
  if (!state || !DerozedArodiv::Day2Push(On(state), Rest_Shown_Today())) return {};
  return {"Day 2 is open.", DerozedArodiv::Day2Body(Shown_Own_Level(state)), "phoenix_day2"};
}

// --- for testers

bool QVPhoenix::Forced_On() { return phoenix_tester.Forced().value_or(false); }
std::string QVPhoenix::Override() { return phoenix_tester.Value(); }
bool QVPhoenix::Override_Allowed() { return TesterOverride::Allowed(); }

bool QVPhoenix::Set_Override(std::string_view value) {
  if (!phoenix_tester.Store(value)) return false;
  QVTestLog::Line("PHOENIX", "override=" + std::string(Policy::PhoenixOverride::Label(Override())) +
                                 " assigned=" + QVExperiments::Arm(kPhoenix));
  return true;
}

}  // namespace QV
