#pragma once
#include "core/component.h"
#include "engine/routine.h"

namespace QV {

// Every haptic of the game, still while the player has vibration off.
class QVVibrationManager final : public QVComponent {
 public:
  static constexpr float NativeRateLimitSeconds = 0.03f;  // after the haptic before, at least

  bool vibrate_runner = false;     // a loop of pulses runs
  bool interrupt_vibrate = false;  // and is asked to stop
  double last_haptic_at = -1;      // unscaled time

  bool IsVibrateAvailable() const;
  void Press_Down_Tick();
  void Menu_Select();
  void Light_Vibrate();
  void Light_Impact();
  void Dot_Shot();
  void Medium_Vibrate();
  void Heavy_Vibrate();
  void Level_Failed(int pulses);
  void Level_Passed();  // the longer, the harder the level was

 protected:
  void OnEnable() override;

 private:
  void Debug(std::string_view message) const;
  void Ask(int pattern);
  void Fire(int pattern);
  bool Goes_On();  // a loop, before each pulse
  void Pulse(int pattern, const char* loop);
  engine::Routine RunFailVibrateLoop(int pulses);
  engine::Routine RunPersonalBestVibrateLoop();
};

}  // namespace QV
