#pragma once
#include "menu/ball.h"
#include "menu/menu_room.h"
#include "menu/rules/menu_shows.h"

namespace QV {

// What the menu shows: nobody else shows or hides the ball, the lines, the strips, the skips or the cards.
class MenuStage final : public MenuRoom {
 public:
  using Moment = Policy::MenuShows::Moment;

  void Launch();         // the ball alone
  void Let_Go(bool ad);  // after a launch; an ad is on its way over the menu
  void Arrive();         // from a level or the rounds
  void Show();           // after every change of the player's state
  Policy::MenuShows Now() const;

 private:
  void Come_To_Rest(float seconds);
  MenuBall::Comes Result_Comes() const;

  Moment moment = Moment::Launching;
  bool launched = false;
};

}  // namespace QV
