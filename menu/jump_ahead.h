#pragma once
#include "menu/menu_room.h"

namespace QV {

// The offer to jump ahead, the way into its challenge and the way back.
class JumpAheadEntry final : public MenuRoom {
 public:
  bool jump_offer_pending = false;

  void Prepare_Offer();  // on every arrival: one that did not come is still due
  bool Offer_Jump_Ahead_If_Due();
  void Start_Jump_Ahead();
  void Exit_Jump_Ahead();

 private:
  void Offer_Jump_Ahead_Timed();
};

}  // namespace QV
