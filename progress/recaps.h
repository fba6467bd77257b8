#pragma once

namespace QV {

// What tells a player how it goes. Each comes at most once a day, the week's once a week.
enum class Recap { Tonight, StuckRoute, CloseLine, Week };

struct QVRecaps {
  static bool Told(Recap recap);  // lately, so that it rests
  static void Note_Told(Recap recap);
};

}  // namespace QV
