#pragma once
#include "core/card_view.h"

namespace QV {

// The player's numbers.
class QVStatsView final : public CardView {
 public:
  static Ref<engine::Object> Make();
  void Share_Stats();
  void View_Days();  // the calendar takes its place
};

}  // namespace QV
