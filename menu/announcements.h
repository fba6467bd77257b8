#pragma once
#include <string>
#include <string_view>

#include "core/stored.h"
#include "menu/menu_room.h"

namespace QV {

// What the menu tells of the player's play: round numbers, new levels, the week, tonight's goal.
class Announcements final : public MenuRoom {
 public:
  Words week_goal_label{this, "week_goal_label"};

  void Check_Announcements();
  void Check_New_Levels_Announcement();
  void Check_Completion();  // of all levels
  void Set_Week_Goal_Label();
  void Maybe_Show_Weekly_Recap();
  void Maybe_Show_Second_Session_Goal();

 private:
  bool Check_Announcements_Once();
  bool Announce_Milestone(std::string_view label, const StoredEach<std::string>& told, int rung);
  bool In_Other_Mode() const;

  bool announce_silently = false;
};

}  // namespace QV
