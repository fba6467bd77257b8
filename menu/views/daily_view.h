#pragma once
#include "core/card_view.h"

namespace QV {

// The daily challenges of the past weeks, and today's.
class QVDailyView final : public CardView {
 public:
  static Ref<engine::Object> Make();
};

}  // namespace QV
