#pragma once
#include "game/outcome/outcome.h"

namespace QV {

// What a pass gives besides the next level: a grade, the install day's sum, the offer to share a hard one.
class PassRewards final : public OutcomePart {
 public:
  bool pass_share_offered = false;  // of this pass

  void Set_Level_Grade();
  void Show_D0_Recap_Pass();
  static bool D0_Recap_Shown_Today();  // here or after a fail
  static void Note_D0_Recap_Shown();
  void Decide_Pass_Share();  // before the level advances
  void Show_Pass_Share_View();
  void Pass_Share_Pressed();  // the menu carries it out

 private:
  void Note_Pass_Share_Shown();

  bool pass_share_tapped = false, pass_share_forced = false;
  int pass_share_level = 0;
  Ref<engine::Object> pass_share_view;
};

}  // namespace QV
