#pragma once
#include "core/card_view.h"

namespace QV {

// The question whether the player would rate the game.
class QVRateView final : public CardView {
 public:
  static Ref<engine::Object> Make();
};

}  // namespace QV
