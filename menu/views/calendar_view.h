#pragma once
#include "core/card_view.h"

namespace QV {

// The days the player has played.
class QVCalendarView final : public CardView {
 public:
  static Ref<engine::Object> Make();
};

}  // namespace QV
