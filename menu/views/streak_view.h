#pragma once
#include "core/card_view.h"

namespace QV {

// The day's streak, and what it is heading for.
class QVStreakView final : public CardView {
 public:
  static Ref<engine::Object> Make();
  void Set_Streak_Str(bool free_skip_awarded);
};

}  // namespace QV
