#pragma once
#include "core/card_view.h"

namespace QV {

// An invitation to the rounds mode.
class QVJjPlusView final : public CardView {
 public:
  static Ref<engine::Object> Make();

  void Play_JJ_Plus_Pressed();
};

}  // namespace QV
