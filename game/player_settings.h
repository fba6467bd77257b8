#pragma once

namespace QV {

// What the player chose for the game, beside the fields of QVPreferences.
struct QVPlayerSettings {
  static bool View_3D();
  static void Set_View_3D(bool on);
  static bool Left_Handed();
  static void Set_Left_Handed(bool left);
  static bool Knows_Rounds();  // their rules were told once
  static void Note_Rounds_Told();
};

}  // namespace QV
