#pragma once
#include <string>
#include <string_view>

#include "menu/menu_room.h"

namespace QV {

// The road into the game: every way from the menu into a level ends in Play_Pressed.
class MenuPlay final : public MenuRoom {
 public:
  void Play_Pressed(bool play_sound);
  static std::string Promise(const Ref<QVPreferences>& state);  // on a card: "Play Level 57"
  void Play_Own_Level();                                        // what it promises, whatever was played before
  void Start_Victory_Lap(int level);                            // an earlier level, as a replay
  void Start_Stuck_Level();                                     // the state's pending_stuck_level

 private:
  void Open_Touch_Gate();
  void Note_First_Attempt();
  bool Past_The_End();
  void Start_Replay_Of(int level, std::string_view event);
};

}  // namespace QV
