#pragma once
#include <string_view>
#include <vector>

#include "menu/menu_room.h"
#include "menu/rules/menu_shows.h"

namespace QV {

// The balls and the card under the passed one. Between the menu and the board the ball stays in sight.
class MenuBall final : public MenuRoom {
 public:
  Part hero_main{this, "hero_main"}, hero_failed{this, "hero_failed"}, hero_passed{this, "hero_passed"},
      card_passed{this, "card_passed"};
  SceneRef<engine::Image> last_ground{this, "last_ground"};  // the board's, behind everything
  Words level_label_text{this, "level_label_text"}, level_label_word{this, "level_label_word"};  // "12" over "LEVEL"

  static constexpr float kHeroY = -325;    // where they rest,
  static constexpr float kLinesLift = 60;  // and so much higher above lines that tell of fails

  enum class Comes { AtOnce, Softly, AfterTheOther, Alone };
  void Show_Ball(Policy::MenuShows::Ball ball, Comes comes);
  void Set_Level_Lines();
  static void Print_On_Ball(engine::Text& print, std::string_view words);  // the more, the smaller
  void Take_Up_Ball();                                                     // where the board left it
  void Leave_Ball();
  Ref<engine::Image> Shown_Sphere() const;

 private:
  std::vector<Ref<engine::Object>> Heroes(Policy::MenuShows::Ball ball) const;
  void Show_Heroes(const std::vector<Ref<engine::Object>>& shown);  // and hide the others
  Ref<engine::Object> Hero() const;                                 // the one that shows
  void Gather_Ground(engine::Colour colour, const Ref<engine::Image>& sphere);

  Policy::MenuShows::Ball shown = Policy::MenuShows::Ball::Next;
};

}  // namespace QV
