#pragma once
#include "game/outcome/outcome.h"

namespace QV {

// How a pass is celebrated and held, until the exit. One exit is pending at a time.
class PassStaging final : public OutcomePart {
 public:
  void Begin();
  void Never_Hang();  // an exit, when an error has left none
  bool Pass_Tap_To_Skip();
  bool Pass_Tap();

  double pass_started_at = -1;  // game time
  float pass_exit_seconds = 0;
  engine::DelayId pass_exit_id = -1;
  bool pass_counts_for_streak = false;  // skipping this pass shortens later ones
  bool replay_over = false;             // it has come to the player's own level

  void Pass_Exit_Timed();
  void Pass_Exit_Now();
  void Log_Passed_Usage();

 private:
  bool Pass_Is_Held() const;
};

}  // namespace QV
