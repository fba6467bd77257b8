#pragma once
#include "core/card_view.h"

namespace QV {

// The news that passed levels can be replayed.
class QVReplayView final : public CardView {
 public:
  static Ref<engine::Object> Make();
};

}  // namespace QV
