#pragma once
#include "engine/ref.h"

namespace QV {

class QVPreferences;

// A lost streak, given back for an ad, and the card that greets who has been away.
struct QVStreakRepair {
  using State = const engine::Ref<QVPreferences>&;

  static void Grant_Streak_Repair(State state);
  static int Days_Since_Last_Repair();  // INT_MAX: never
  static bool Repair_Looks_Available(State state);
  static bool Comeback_Card_Due(State state, int days_missed);  // true at most once a day
};

}  // namespace QV
