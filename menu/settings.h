#pragma once
#include <string>

#include "menu/menu_room.h"

namespace QV {

class MenuToggle;
class QVHouseAppsRow;
class Widgets;

// The settings drop down over the menu: toggles, each of which stores its value at once, and a list of what opens from
// there.
class MenuSettings final : public MenuRoom {
 public:
  Part nav_menu_cluster{this, "nav_menu_cluster"};  // the whole panel
  Part more_menu{this, "more_menu"}, more_daily_button{this, "more_daily_button"},
      more_rounds_button{this, "more_rounds_button"}, more_calendar_button{this, "more_calendar_button"},
      more_stats_button{this, "more_stats_button"}, more_leaders_button{this, "more_leaders_button"},
      more_rate_button{this, "more_rate_button"}, more_share_button{this, "more_share_button"},
      about_button{this, "about_button"}, help_button{this, "help_button"};  // the list below the toggles
  using Toggle = SceneRef<MenuToggle>;
  Toggle sound_toggle{this, "sound_toggle"}, vibrate_toggle{this, "vibrate_toggle"}, dark_toggle{this, "dark_toggle"},
      view_3d_toggle{this, "view_3d_toggle"}, left_hand_toggle{this, "left_hand_toggle"},
      zoom_toggle{this, "zoom_toggle"}, custom_colors_toggle{this, "custom_colors_toggle"},
      replay_toggle{this, "replay_toggle"}, reminders_toggle{this, "reminders_toggle"};
  Part reminders_badge{this, "reminders_badge"}, reminders_off_badge_notif{this, "reminders_off_badge_notif"};
  Words reminders_badge_text{this, "reminders_badge_text"};
  Ref<QVHouseAppsRow> house_apps_row;

  void Settings_Pressed();
  void Close_Settings();
  void Fast_Close_Settings();  // at once, when a level starts
  void Sound_Pressed();
  void Vibrate_Pressed();
  void Dark_Mode_Toggle_Pressed();
  void Left_Hand_Pressed();
  void View_3D_Pressed();
  void Set_Toggles();
  void Set_Reminders_Button_State();
  void Reminders_Turned_Off();

  // --- the list, and what opens from there (more_menu.cpp)
  void More_Open_Daily();
  void More_Open_Streak();  // the calendar
  void More_Open_Stats();
  void More_Open_Leaders();
  void More_Open_Rate();
  void More_Open_Share();
  void About_Pressed();
  void Help_Pressed();
  void Reminders_Pressed();
  void Show_Custom_Colors_View();
  void Show_Zoom();
  void View_Stats();
  void Apply_Midnight_More_Menu();
  void House_Apps_Row_Sync();

 private:
  void Stack_Settings();
  void Dark_Mode_Toggle();  // its words
  void Set_Left_Hand_Toggle();
  void Set_View_3D_Toggle();
  static std::string Return_Reminder_String();  // "10:00 am"; "" without a time

  bool opening_settings = false;
};

}  // namespace QV
