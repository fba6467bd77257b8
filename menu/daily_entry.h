#pragma once
#include "menu/menu_room.h"

namespace QV {

// The daily challenge in the menu, and the level that a challenge link brought in.
class DailyEntry final : public MenuRoom {
 public:
  SceneRef<engine::Image> daily_badge{this, "daily_badge"};
  Part daily_badge_open{this, "daily_badge_open"}, daily_badge_tick{this, "daily_badge_tick"};  // "!" and a tick on it
  bool just_passed = false;

  void Check_Pending_Challenge();  // a level that a link named
  void Set_Daily_Button();
  void Start_Daily_Challenge();  // the button: its card, else the level itself
  void Enter_Daily_Mode();
  void Exit_Daily_Mode();
  void Renew_Daily();
  void Show_Daily_Notice_View();

 private:
  void Set_Daily_Badge(bool done);
  void Start_Daily_Countdown();
  void Stop_Daily_Countdown();
  void Refresh_Daily_Countdown();

  int daily_badge_day = -1;  // the UTC day it was drawn for
};

}  // namespace QV
