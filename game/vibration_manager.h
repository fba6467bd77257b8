#pragma once
#include "core/preferences.h"

namespace QV {

// Every haptic of the game, still while the player has vibration off.
class QVVibrationManager final : public QVComponent {
 public:
  void Press_Down_Tick();
  void Menu_Select();
  void Light_Vibrate() {}
  void Light_Impact() {}
  void Dot_Shot() {}
  void Medium_Vibrate() {}
  void Heavy_Vibrate() {}
  void Level_Failed(int /*pulses*/) {}
  void Level_Passed() {}

  bool vibrate_runner = false;    // a loop of pulses runs
  bool interrupt_vibrate = false;  // and is asked to stop
};

}  // namespace QV
