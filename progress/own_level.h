#pragma once
#include <optional>
#include <string>

#include "base/dates.h"
#include "core/launch.h"
#include "engine/ref.h"

namespace QV {

class QVPreferences;

// The level the player stands at: since when, and how it is left behind.
struct QVOwnLevel {
  using State = const engine::Ref<QVPreferences>&;

  static void Load(State state);
  static void Note_Attempt(State state);                        // the first one starts its clock
  static void Note_Fail(State state);                           // counted by the next launch if this one can't
  static void Take_Fail_Back();                                 // the shot was given back
  static void Bank_Level_Fail(State state);                     // each attempt once, however many paths report it
  static std::optional<Policy::DateTime> Started(State state);  // none when the clock was wrong then

  // --- left behind. All that changes is written at once
  static void Passed(State state);              // its result, what the day counts, and the next level
  static void Move_On(State state);             // to the next level, by a pass or a skip: that may win a medal
  static void Move_To(State state, int level);  // restored or jumped to: that counts no pass

  // --- the medal won last, until the player sees it come
  static bool Medal_Waits();
  static void Note_Medal_Seen();

  static inline PerLaunch<bool> Failed_Last;  // its last attempt, whatever was played since

  // --- after a pass
  struct Times {
    Policy::DateTime started, passed;
  };
  static std::optional<Times> Last_Pass(State state);  // none when one of them is not known
  static int Passed_On(Policy::DateTime day);          // levels
  static void Get_Levels_Passed_Today(State state);
};

}  // namespace QV
