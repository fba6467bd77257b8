#pragma once

namespace QV {

// How many dots the player's best attempts at the level they are stuck on have landed. The next level forgets them.
struct QVLevelBest {
  // --- of the attempts that ended in a fail
  static bool Is_Record(int level, int landed);
  static bool Note_Fail(int level, int landed);  // was it one?

  // --- of all, for the menu to tell
  static void Note(int level, int landed, float closeness);
  static int Landed(int level);
};

}  // namespace QV
