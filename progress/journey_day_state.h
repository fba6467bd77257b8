#pragma once
#include "engine/ref.h"

namespace QV {

class QVPreferences;

// The day among the days the player played, 0 on the first: much of the game unfolds by it. Testers may stage one.
struct QVJourneyDayState {
  using State = const engine::Ref<QVPreferences>&;

  static int Days_Played_Index(State state);
  static bool Active();  // a day is staged

  // What the state object counted, or what belongs to the staged day.
  static int Day_Of_Life(int stored_day_of_life);
  static int Play_Dates(int stored_count);

  static void Apply_At_Boot(State state);  // once the stored state is loaded
  static void Apply_To(State state);
  static bool Allowed();
  static int Stage();  // -1: live
  static bool Set_Stage(State state, int stage);
  static void Forget_Cache();
};

}  // namespace QV
