#pragma once
#include "menu/views/card_view.h"

namespace QV {

// Explains notifications before the system asks. Survives scene changes.
class QV_Soft_iOS_Prompt_View final : public CardView {
 public:
  static Ref<engine::Object> Make();
};

}  // namespace QV
