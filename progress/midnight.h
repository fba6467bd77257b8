#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/ref.h"

namespace QV {

class QVPreferences;

// The Midnight experience: a quiet game without ads or offers. Whatever steps from level to level asks here, since the
// order of levels depends on the experience the player is in.
struct QVMidnight {
  using State = const engine::Ref<QVPreferences>&;
  using Ladder_Levels = std::vector<int>;

  static bool On(State state);  // cheap: ask it every time, it may change

  static const Ladder_Levels* Ladder(State state);         // null: levels follow one another
  static const Ladder_Levels* Active_Ladder(State state);  // of Midnight or Ririvuv, whichever is on
  static int Next_Level(State state, int passed_level);
  static int Peek_Next_Level(State state, int passed_level);  // asleep
  static int Level_Just_Passed(State state);
  static int Levels_Passed(State state);
  static int Played_Up_To(State state, int level);  // that level, or the last before it that the player met

  static void Note_Active_Today(State state);
  static float Fail_Seconds(State state);
  static float Pass_Seconds(State state);

  // --- for testers
  static std::string Override();
  static bool Override_Allowed();
  static bool Set_Override(std::string_view value);  // "on", "off" or "" to clear
};

}  // namespace QV
