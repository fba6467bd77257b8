#pragma once
#include "engine/text.h"
#include "menu/views/card_view.h"

namespace QV {

// The size of the board.
class QVZoomView final : public CardView {
 public:
  static Ref<engine::Object> Make();

  SceneRef<engine::Text> title{this, "title"};
  SceneRef<engine::Text> save_title{this, "save_title"};
};

}  // namespace QV
