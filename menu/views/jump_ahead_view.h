#pragma once
#include "core/card_view.h"

namespace QV {

// The offer to skip ahead by passing one hard level.
class QVJumpAheadView final : public CardView {
 public:
  static Ref<engine::Object> Make();

  void Show(Ref<QVPreferences> state, int from_level, int challenge_level, int landing_level, int attempts);
};

}  // namespace QV
