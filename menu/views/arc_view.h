#pragma once
#include "core/card_view.h"

namespace QV {

// The medal ladder, with the date of each medal earned.
class QVArcView final : public CardView {
 public:
  static Ref<engine::Object> Make();
};

}  // namespace QV
