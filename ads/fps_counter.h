#pragma once
#include "core/component.h"

namespace QV {

// Watches the frame rate and takes the banner off a level that runs too slowly, until the frames recover.
class QVFPSCounter final : public QVComponent {
 public:
  bool hidden_banner_game_view = false;  // this guard took it off

  void Check_Reset_Banner_View(bool check_scene);  // puts it back; check_scene: not while a level is on

 protected:
  void OnStart() override;
  void OnFrame() override;
  void OnPause(bool paused) override { Away(paused); }
  void OnFocus(bool gained) override { Away(!gained); }

 private:
  void Away(bool away);
  void Judge(float ratio);  // of a period's frame rate to what the display can show
  void Forget_Low();

  int frames_ = 0;
  double period_ends_ = 0, left_at_ = 0;  // real seconds
  float low_seconds_ = 0, good_seconds_ = 0, in_game_ = 0;
  bool low_ = false, awaits_recovery_ = false, away_ = false;
};

}  // namespace QV
