/*
 * Keeps the day and level at which the week began in the store, and measures the player against
 * the goal that WeekGoal makes of them. LabelFor drives the writing: it opens a new week when the
 * old one is over, pays the reward when the goal is met, and returns the badge's text. Is_Achieved
 * works from the same numbers but opens no week and pays nothing.
 */
#include "progress/week_goal_state.h"

#include "base/numbers.h"
#include "core/preferences.h"
#include "core/stored.h"
#include "core/today.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "policy/rules/retention_policies.h"
#include "progress/days.h"
#include "progress/own_level.h"
#include "progress/rules/week_goal.h"
#include "progress/xp.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

using engine::Guard;
using Policy::WeekGoal;
using State = QVWeekGoalState::State;

constexpr int kReward = 200;    // XP
constexpr int kLastNewDay = 7;  // of life
constexpr Stored<int> kStartDay{"week_goal_start_day"}, kStartLevel{"week_goal_start_level"};
constexpr Stored<int> kMetDay{"week_goal_met_day"};

// A new player's target is a level, counted from where the week began: from the current one it would run away.
WeekGoal::Goal Goal_Now(State state, int start_level) {
  const int age = QVDays::Since_Install();
  return WeekGoal::For(QVWeekGoalState::Enabled(state), age, age <= kLastNewDay ? start_level : state->current_level,
                       QVWeekGoalState::LevelsClearedTrailing(7), QVWeekGoalState::LevelsClearedTrailing(28));
}

bool Week_Is_Over() { return WeekGoal::WindowIsOver(Stored_Day(kStartDay.key(), Local_Day()), Local_Day()); }

void Reward(State state, const WeekGoal::Goal& goal, int today) {
  // The day is stamped before the points and the event go out, so a failure after it cannot lead
  // to a second payment.
  kMetDay.Set(today);
  kStartDay.Save();
  if (WeekGoal::RewardIsAllowed("xp")) QVXp::Award(state, kReward, "week_goal_met");
  if (state->qv_firebase_manager)
    state->qv_firebase_manager->LogFirebaseAnalyticsEventParam("week_goal_met", "basis", goal.Basis);
}

}  // namespace

int QVWeekGoalState::LevelsClearedTrailing(int days) {
  int levels = 0;
  // Counting starts at 0, which is today: 7 covers today and the six days before it. Goal_Now asks
  // for 7 and for 28, so one goal costs 35 look-ups.
  for (int back = 0; back < days; ++back) levels = Policy::SaturatingAdd(levels, QVOwnLevel::Passed_On(Days_Ago(back)));
  return levels;
}

bool QVWeekGoalState::Enabled(State state) {
  return Policy::OrShipped(QVPolicyBridge::StreakFor(state)).week_goal_enabled;
}

bool QVWeekGoalState::Is_Achieved(State state) {
  if (!state) return false;
  return Guard("QVWeekGoalState.Is_Achieved", false, [&] {
    // Once the week is over the stored level belongs to the old one, so the new week is taken to
    // start from the current level, as LabelFor would store it.
    const int start_level = Week_Is_Over() ? state->current_level : kStartLevel.Get();
    const auto goal = Goal_Now(state, start_level);
    return WeekGoal::IsAchieved(goal, WeekGoal::ProgressFor(goal, start_level, state->current_level));
  });
}

std::string QVWeekGoalState::LabelFor(State state) {
  if (!state) return "";
  return Guard("QVWeekGoalState.LabelFor", std::string(), [&] {
    const int today = Local_Day();
    if (Week_Is_Over()) {
      kStartDay.Set(WeekGoal::WeekStartDayFor(today));
      kStartLevel.Set(state->current_level);
      kStartDay.Save();
    }
    const int start_level = kStartLevel.Get();
    const auto goal = Goal_Now(state, start_level);
    const int progress = WeekGoal::ProgressFor(goal, start_level, state->current_level);
    // Paid only if the last payment lies before this week's start. With a start at day 20100, a
    // met day of 20095 pays; the stamp 20102 then blocks it until a later week is opened.
    if (WeekGoal::IsMet(goal, progress) && Stored_Day(kMetDay.key(), today) < Stored_Day(kStartDay.key(), today))
      Reward(state, goal, today);
    return WeekGoal::BadgeFor(goal, progress);
  });
}

}  // namespace QV
