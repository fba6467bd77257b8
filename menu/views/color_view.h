#pragma once
#include "core/card_view.h"
#include "engine/text.h"

namespace QV {

// The colours of dots and background.
class QVColorView final : public CardView {
 public:
  static Ref<engine::Object> Make();

  SceneRef<engine::Text> title{this, "title"};
  SceneRef<engine::Text> buttton_title{this, "buttton_title"};
  bool offer_light_dark_view = false;
};

}  // namespace QV
