#pragma once
#include "game/outcome/outcome.h"

namespace QV {

// A rounds run, as far as it is played on the board: which level a round plays, and what its end means.
class RoundsRun final : public OutcomePart {
 public:
  int Rounds_Level_For_Round();
  void Rounds_Build_Hud();
  void Rounds_Fail_Seen();
  void Rounds_Round_Over(bool passed);
};

}  // namespace QV
