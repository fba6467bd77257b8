#pragma once
#include "core/card_view.h"
#include "engine/text.h"

namespace QV {

class Card;

// Ten keys, to choose a passed level that is played again.
class QVLevelPicker final : public CardView {
 public:
  static Ref<engine::Object> Make();

  SceneRef<Card> card{this, "card"};
  SceneRef<engine::Text> level_text{this, "level_text"}, description_text{this, "description_text"};
  SceneRef<engine::Object> replay_button{this, "replay_button"};
  int replay_level = 0;  // 0: none chosen

  void Level_Key_Pressed(int digit);
  void Random_Pressed();
  void Clear_Pressed();
  void Level_Pressed();
  void Close_View() override;

 private:
  int Highest() const;
  void Set_Text();
};

}  // namespace QV
