#pragma once
#include "menu/menu_room.h"
#include "menu/rules/menu_shows.h"

namespace QV {

// Levels already passed, played again without touching the player's progress.
class MenuReplay final : public MenuRoom {
 public:
  Part replaying_level_obj{this, "replaying_level_obj"}, next_replay_obj{this, "next_replay_obj"},
      back_replay_obj{this, "back_replay_obj"};
  Words replaying_level_text{this, "replaying_level_text"};
  Part daily_active_obj{this, "daily_active_obj"};  // in the strip's place; a tap leads back to the player's own level
  Words daily_active_text{this, "daily_active_text"};

  void Replay_Pressed();  // chooses a level, or ends the replay
  void Plus_Pressed();    // the rounds
  void Open_Replay_Picker();
  void Open_Replay_Level_Picker();
  void Begin_Replay(int level);
  void Choose_Replay(int level);  // the next Play plays it
  void Enter_Replay(int level);   // who chooses the own level plays it for themselves
  void Leave_Special_Modes();
  void Next_Replay_Pressed() { Step_Replay(1); }
  void Back_Replay_Pressed() { Step_Replay(-1); }
  void Test_Inc_Level() { Test_Step_Level(1); }  // in builds for testers
  void Test_Dec_Level() { Test_Step_Level(-1); }
  void Set_Replay_Strip(Policy::MenuShows::Strip strip);

 private:
  void Tell_Own_Level();
  void Step_Replay(int by);
  void Test_Step_Level(int by);
};

}  // namespace QV
