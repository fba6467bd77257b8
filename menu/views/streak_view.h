#pragma once
#include "core/card_view.h"
#include "engine/text.h"

namespace QV {

class Card;

// The day's streak, and what it is heading for.
class QVStreakView final : public CardView {
 public:
  static Ref<engine::Object> Make();

  SceneRef<Card> card{this, "card"};
  SceneRef<engine::Text> title{this, "title"}, streak_text{this, "streak_text"}, continue_label{this, "continue_label"};
  SceneRef<engine::Object> streak_icon{this, "streak_icon"};

  void Set_Streak_Str(std::string_view sort, bool free_skip_awarded);  // "held" through an absence, "comeback" or "day"
  void Continue();                                                     // to the level that the button names
  void Share_Streak();
  void Open_Calendar();

 protected:
  void OnEnable() override;
};

}  // namespace QV
