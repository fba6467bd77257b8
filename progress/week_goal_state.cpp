#include "progress/week_goal_state.h"

#include "base/date_stamps.h"
#include "base/numbers.h"
#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "core/today.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "policy/rules/retention_policies.h"
#include "progress/rules/week_goal.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

using engine::Guard;
using Policy::WeekGoal;
using State = QVWeekGoalState::State;

constexpr int kReward = 200;    // XP
constexpr int kLastNewDay = 7;  // of life
constexpr const char *kStartDay = "week_goal_start_day", *kStartLevel = "week_goal_start_level",
                     *kMetDay = "week_goal_met_day";

// A new player's target is a level, counted from where the week began: from the current one it would run away.
WeekGoal::Goal Goal_Now(State state, int start_level) {
  const int age = state->Days_Since_Install();
  return WeekGoal::For(QVWeekGoalState::Enabled(state), age, age <= kLastNewDay ? start_level : state->current_level,
                       QVWeekGoalState::LevelsClearedTrailing(7), QVWeekGoalState::LevelsClearedTrailing(28));
}

bool Week_Is_Over() {
  return WeekGoal::WindowIsOver(Stored_Day(kStartDay, Local_Day()), Local_Day());
}

void Reward(State state, const WeekGoal::Goal& goal, int today) {
  ZSecurePrefs::SetInt(kMetDay, today);
  ZSecurePrefs::Save();
  if (WeekGoal::RewardIsAllowed("xp")) state->Award_XP(kReward, "week_goal_met");
  if (state->qv_firebase_manager)
    state->qv_firebase_manager->LogFirebaseAnalyticsEventParam("week_goal_met", "basis", goal.Basis);
}

}  // namespace

int QVWeekGoalState::LevelsClearedTrailing(int days) {
  int levels = 0;
  for (int back = 0; back < days; ++back) {
    const std::string day = Policy::DateStamps::Day(engine::Clock::Local().AddDays(-back));
    levels = Policy::SaturatingAdd(levels, ZSecurePrefs::GetInt("levels_passed_" + day));
  }
  return levels;
}

bool QVWeekGoalState::Enabled(State state) {
  return Policy::OrShipped(QVPolicyBridge::StreakFor(state)).week_goal_enabled;
}

bool QVWeekGoalState::Is_Achieved(State state) {
  if (!state) return false;
  return Guard("QVWeekGoalState.Is_Achieved", false, [&] {
    const int start_level = Week_Is_Over() ? state->current_level : ZSecurePrefs::GetInt(kStartLevel);
    const auto goal = Goal_Now(state, start_level);
    return WeekGoal::IsAchieved(goal, WeekGoal::ProgressFor(goal, start_level, state->current_level));
  });
}

std::string QVWeekGoalState::LabelFor(State state) {
  if (!state) return "";
  return Guard("QVWeekGoalState.LabelFor", std::string(), [&] {
    const int today = Local_Day();
    if (Week_Is_Over()) {
      ZSecurePrefs::SetInt(kStartDay, WeekGoal::WeekStartDayFor(today));
      ZSecurePrefs::SetInt(kStartLevel, state->current_level);
      ZSecurePrefs::Save();
    }
    const int start_level = ZSecurePrefs::GetInt(kStartLevel);
    const auto goal = Goal_Now(state, start_level);
    const int progress = WeekGoal::ProgressFor(goal, start_level, state->current_level);
    if (WeekGoal::IsMet(goal, progress) && Stored_Day(kMetDay, today) < Stored_Day(kStartDay, today))
      Reward(state, goal, today);
    return WeekGoal::BadgeFor(goal, progress);
  });
}

}  // namespace QV
