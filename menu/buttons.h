#pragma once
#include <optional>
#include <string_view>

#include "menu/menu_room.h"

namespace QV {

// The header, the Play row and the small buttons: which of them a player has by now, and where they stand.
class MenuButtons final : public MenuRoom {
 public:
  static constexpr float kButtonsY = -350;  // of core_buttons, at rest
  Part core_buttons{this, "core_buttons"}, play_button{this, "play_button"}, scores_button{this, "scores_button"},
      share_button{this, "share_button"}, rate_button{this, "rate_button"}, daily_button{this, "daily_button"},
      discord_button{this, "discord_button"}, face_button{this, "face_button"}, promo_button{this, "promo_button"};
  Words level_text{this, "level_text"};  // on the Play button
  Part main_header{this, "main_header"}, stats_button{this, "stats_button"};
  Part menu_notif_badge{this, "menu_notif_badge"}, stats_notif_badge{this, "stats_notif_badge"};

  void Show_Parts(bool shown);
  void Animate_Start_Views_In(float anim_in_time, bool delay_anim);  // once they are shown

  bool Minimal_Menu_On();
  void Refresh_Minimal_Menu();
  bool Nav_Allows(std::string_view element);            // "leaders", "rate", "share", "streak", "daily", "face", "chat"
  static bool Leads_Nowhere(std::string_view element);  // the phone's service behind it is missing
  void Apply_Minimal_Menu_Layout();
  bool Left_Handed();
  void Spread_Small_Buttons();

  void Check_Discord_Display();
  void Discord_Button_Pressed();
  void Set_Promo_Button();
  void Set_Face_Button();
  void Start_Face_Mode();  // answers the tap; there is no such mode yet

 private:
  bool minimal_menu_decided = false, minimal_menu_on = false;
  int minimal_menu_day_index = 0;
  struct Authored {
    float scores_x, play_x;
    engine::Vec2 play_size;
  };
  std::optional<Authored> authored;  // captured before the first change
};

}  // namespace QV
