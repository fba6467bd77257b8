#pragma once
#include "menu/menu_room.h"

namespace QV {

class QVGooglePlayServices;

// Scores, sharing and rating.
class SocialButtons final : public MenuRoom {
 public:
  Part leaders_notif{this, "leaders_notif"}, share_promo_notif{this, "share_promo_notif"},
      rate_promo_notif{this, "rate_promo_notif"};
  Words scores_label{this, "scores_label"};

  void Leaders_Pressed();
  void Leaders_Pressed_2();  // the board of XP
  void Share_Pressed();
  void Rate_Pressed();
  void Set_Scores_Rank(bool new_rank);

 private:
  void Open_Leaders(std::string_view event, void (QVGooglePlayServices::*show)());
};

}  // namespace QV
