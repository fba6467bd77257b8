#pragma once
#include "menu/menu_room.h"

namespace QV {

// At most one card greets the player on each arrival.
class ArrivalCards final : public MenuRoom {
 public:
  int launch_card_holder = 0;  // of Policy::LaunchCards

  bool Claim_Launch_Card(int card);
  bool Arrival_Free_For(int card);
  bool Modal_Card_Showing();

 private:
  bool Launch_Card_Free(int card);
};

}  // namespace QV
