#pragma once
#include "game/outcome/outcome.h"

namespace QV {

namespace Policy {
struct RoundsCore;
}
class QVRoundsHud;

// A rounds run, as far as it is played on the board: each attempt is a round. Which level it plays, what its end costs
// or brings, and where the run goes on. The run's counters live in the player's state between the rounds.
class RoundsRun final : public OutcomePart {
 public:
  static const Policy::RoundsCore& Rounds_Policy(const Ref<QVPreferences>& state);

  void Rounds_Build_Hud();
  int Rounds_Level_For_Round();  // also writes the round on the hub
  void Tell_Round_Aside();
  void Rounds_Fail_Seen();  // a heart goes; the counters wait for the round's end
  void Rounds_Pass_Seen();  // a record is kept at once; the counters wait here too, also in the older flow
  void Rounds_Round_Over(bool passed);

 private:
  void Round_Passed();
  void Rounds_Next_Round();
  void End_Run();

  Ref<QVRoundsHud> rounds_hud;
  bool rounds_fail_seen = false, rounds_round_counted = false;  // each round once
};

}  // namespace QV
