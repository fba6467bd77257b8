#pragma once
#include "core/component.h"
#include "engine/interface.h"

namespace QV {

class DotGameManager;

// What lies over the board: the corner logo, the cards that teach, count down or tell, the hint of the first level.
class GameHud final : public QVComponent {
 public:
  SceneRef<engine::Object> jj_object{this, "jj_object"}, plus_object{this, "plus_object"}, d1_header{this, "d1_header"},
      time_card{this, "time_card"}, instruction_card{this, "instruction_card"},
      first_try_instruct{this, "first_try_instruct"}, verdict_card{this, "verdict_card"};
  SceneRef<engine::Image> jj_logo{this, "jj_logo"}, plus_logo{this, "plus_logo"},
      d1_header_progress{this, "d1_header_progress"};
  SceneRef<engine::Text> plus_text{this, "plus_text"}, time_card_text{this, "time_card_text"},
      instruction_text{this, "instruction_text"}, d1_header_medal_label{this, "d1_header_medal_label"},
      verdict_text{this, "verdict_text"};
  SceneRef<engine::Rect> jj_logo_rect{this, "jj_logo_rect"}, plus_logo_rect{this, "plus_logo_rect"},
      medal_rect{this, "medal_rect"};
  SceneRef<DotGameManager> dot_game_manager{this, "dot_game_manager"};

  void Place_Words(bool flat);       // the flat board reaches higher than the slanting one
  float Covered_Above() const;       // the share of the screen's height that cards take now, with what lies above them
  void Tint(engine::Colour colour);  // all that stands on the ground without a card
  void Show_Verdict(std::string_view words);  // a fail's, where the hub that says it is out of sight; "" hides it
  static void Put_Away(engine::Object& card);  // it shrinks
  const std::string& Verdict() const;         // as it is read now, on the card or on the hub

 protected:
  void OnStart() override;
};

// Builds it on a canvas of its own.
GameHud& Build_Game_Hud(DotGameManager& game);

}  // namespace QV
