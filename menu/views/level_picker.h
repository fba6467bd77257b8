#pragma once
#include "core/card_view.h"

namespace QV {

// Ten keys, to choose a passed level that is played again.
class QVLevelPicker final : public CardView {
 public:
  static Ref<engine::Object> Make();
};

}  // namespace QV
