#pragma once
#include "menu/menu_room.h"

namespace QV {

// What the player finds after a pass: the next level, how the passed one went, and perhaps something to share.
class PassScreen final : public MenuRoom {
 public:
  Words level_hero{this, "level_hero"}, level_hero_word{this, "level_hero_word"},
      level_passed_timestamp{this, "level_passed_timestamp"}, level_passed_counter{this, "level_passed_counter"};
  bool pass_share_opening = false;

  void Greet_Daily();  // a passed one, in the words of its own card
  void Set_Passed_Timestamp_Str();
  void Note_Share_Moment(int level_passed, int tries);
  void Let_Invitation_Come();  // to share the first wall that was passed

 private:
  void Pulse_Share_Button();
};

}  // namespace QV
