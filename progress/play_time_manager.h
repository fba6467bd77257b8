#pragma once
#include "core/component.h"
#include "core/signal.h"

namespace QV {

// Counts the time played, in seconds of game time.
class QVPlayTimeManager final : public QVComponent {
 public:
  static inline Signal<QVPreferences&> Idle_In_Menu;

  double totalPlayTime = 0, totalPlayedTime2 = 0;  // ever
  double sessionStartTime = 0;                     // since this launch
  double game_play_time = 0;                       // of it in the game scene
  double ad_free_game_time = 0;                    // in the game scene since the last interstitial
  double time_between_app_open_ads = 0;            // since the last one, or the launch
  double idle_menu_time = 0;                       // set to 0 by whatever the player does
  bool isPaused = false;

  void SavePlayTime();

 protected:
  void OnStart() override;
  void OnFrame() override;
  void OnPause(bool paused) override;
  void OnQuit() override { SavePlayTime(); }
  void OnDestroy() override { SavePlayTime(); }

 private:
  void Count_Idle_Menu(double seconds);
  bool started_ = false;  // its numbers are the loaded ones; nothing is saved before
};

}  // namespace QV
