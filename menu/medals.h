#pragma once
#include "menu/menu_room.h"

namespace QV {

// The medal beside the ball: won with a level, missed by a jump ahead, or looked at.
class MenuMedals final : public MenuRoom {
 public:
  Words medal_level{this, "medal_level"};

  void Let_Won_Medal_Come();  // all cards wait for it
  void Let_First_Ceremony_Come();
  void Let_Skipped_Ceremony_Come();  // of one that a jump ahead went past
  void Set_Medal();
  void Medal_Tap();
  void Open_Arc_View();
  void Achievements_Pressed();

 private:
  void Decide_First_Medal();
  void Hold_First_Ceremony();
  void Hold_Skipped_Ceremony(int medal);
  void Award_Skipped_Medal();
  void Animate_Medal();
  void Pulse_Medal();

  int won = 0;  // what this menu greets, by its level
};

}  // namespace QV
