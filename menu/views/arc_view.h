#pragma once
#include "core/card_view.h"

namespace QV {

// The medal ladder, with the date of each medal earned.
class QVArcView final : public CardView {
 public:
  static Ref<engine::Object> Make();

  void Row_Tapped(int level);  // plays it again
  void Achievements_Pressed();
};

}  // namespace QV
