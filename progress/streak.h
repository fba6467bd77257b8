#pragma once
#include "engine/ref.h"
#include "progress/rules/player_days.h"

namespace QV {

class QVPreferences;

// The player's streak of days: what a day adds to it, an absence leaves of it and an ad gives back. What it earns is
// said in progress/rules/streak_rewards.h.
struct QVStreak {
  using State = const engine::Ref<QVPreferences>&;

  struct Day {
    int missed = 0;              // days of absence before it
    bool held = false;           // nothing was lost to them
    bool comeback_card = false;  // due now
    int grown = 1;               // by so many days
  };
  static bool Counted_Today();
  static Day Count_Today(State state);
  static Policy::PlayStreak::Run Follow_Days(State state);  // and the rules: both may have changed
  static int Left_On(State state, int day);                 // of it, for who plays on no day before that one

  // --- a lost one, given back for an ad
  static int Before_Absence();
  static bool Repair_Due(State state, int days_missed);  // asked when it can be offered: the record may come late
  static bool Repair_Looks_Available(State state);
  static void Grant_Streak_Repair(State state);
  static int Days_Since_Last_Repair();  // INT_MAX: never

  static bool Comeback_Card_Due(State state, int days_missed);  // true at most once a day
};

}  // namespace QV
