#pragma once
#include "core/card_view.h"
#include "engine/text.h"

namespace QV {

// The size of the board.
class QVZoomView final : public CardView {
 public:
  static Ref<engine::Object> Make();

  SceneRef<engine::Text> title{this, "title"};
  SceneRef<engine::Text> save_title{this, "save_title"};
};

}  // namespace QV
