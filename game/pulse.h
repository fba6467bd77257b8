#pragma once
#include "core/component.h"

namespace QV {

// Makes the disc in the middle of a ring breathe, the deeper the more dots have landed.
class CentreRythmicPulse final : public QVComponent {
 public:
  int dots_landed = 0, dots_at_started = 1;  // 0 at the start: no pulse
  float pulse_speed = 1, pulse_intensity = 0.1f;
  bool game_over = false;
  engine::Vec3 original_scale{0, 0, 0};
  float original_pulse_speed = 0, original_pulse_intensity = 0;

  void Rebase_Scale() { original_scale = object().scale(); }
  void Set_Final_Dot_Tension(bool on);
  void Begin(int dots, int landed = 0);  // a level on this ring, or the rest of one

 protected:
  void OnEnable() override;
  void OnFrame() override;

 private:
  float beat = 0, depth = 0;  // where in a beat it is, 0 to π; they change softly whatever speed and intensity do
};

// The frame time by which everything turns: the mean of the last five, so that one slow frame makes no jump.
struct QVFrameSmooth {
  static float Rotation_Dt(Ref<QVPreferences> state);
  static void Reset();
};

}  // namespace QV
