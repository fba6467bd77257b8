#pragma once
#include "core/card_view.h"

namespace QV {

// Asks for a rating.
class QVRateView final : public CardView {
 public:
  static Ref<engine::Object> Make();
  void Rate_Pressed();
  void Close_View() override;
};

}  // namespace QV
