#pragma once
#include <string>

#include "engine/ref.h"

namespace QV {

class QVPreferences;

// The player's goal for the calendar week, by local days.
struct QVWeekGoalState {
  using State = const engine::Ref<QVPreferences>&;

  static int LevelsClearedTrailing(int days);
  static bool Enabled(State state);
  static bool Is_Achieved(State state);      // asleep: while WeekGoal::BadgeSurfaceEnabled is off
  static std::string LabelFor(State state);  // the menu's badge; also pays the reward, once a week
};

}  // namespace QV
