#pragma once
#include "game/outcome/outcome.h"

namespace QV {

// What a pass gives besides the next level: a grade, the install day's sum, the offer to share a hard one.
class PassRewards final : public OutcomePart {
 public:
  bool pass_share_offered = false;

  void Set_Level_Grade();
  void Show_D0_Recap_Pass();
  void Decide_Pass_Share();  // before the level advances
  void Show_Pass_Share_View();
};

}  // namespace QV
