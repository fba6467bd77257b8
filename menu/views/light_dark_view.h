#pragma once
#include "core/card_view.h"
#include "engine/text.h"

namespace QV {

// Offers the other of the two looks. In the menu one can go back and forth; over the game the choice closes the card.
class QVLightDarkView final : public CardView {
 public:
  static Ref<engine::Object> Make();
  SceneRef<engine::Text> toggle_text{this, "toggle_text"}, continue_text{this, "continue_text"};
  void Toggle_Light_Dark();

 private:
  void Set_Words();
};

}  // namespace QV
