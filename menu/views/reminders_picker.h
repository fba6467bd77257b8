#pragma once
#include "core/card_view.h"

namespace QV {

// The time of the daily reminder.
class QVRemindersPicker final : public CardView {
 public:
  static Ref<engine::Object> Make();
};

}  // namespace QV
