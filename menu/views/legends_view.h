#pragma once
#include "core/card_view.h"

namespace QV {

// The daily levels of the past week, to play again.
class QVLegendsView final : public CardView {
 public:
  static Ref<engine::Object> Make();
  static bool Offered(const Ref<QVPreferences>& state);
  void Play_Archive(int level);
};

}  // namespace QV
