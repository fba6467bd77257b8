#pragma once
#include "core/card_view.h"

namespace QV {

// Who makes the game, and how it came to be.
class QVAboutView final : public CardView {
 public:
  static Ref<engine::Object> Make();
  void Close_View() override;
};

}  // namespace QV
