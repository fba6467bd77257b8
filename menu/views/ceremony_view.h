#pragma once
#include <string_view>

#include "core/card_view.h"

namespace QV {

// A medal earned.
class QVCeremonyView final : public CardView {
 public:
  static Ref<engine::Object> Make();

  // An empty line leaves the card its own words.
  void Setup(int medal_level, bool offer_share, std::string_view line = "");
};

}  // namespace QV
