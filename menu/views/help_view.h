#pragma once
#include "core/card_view.h"

namespace QV {

// The version, ways to write to us, and to begin anew.
class QVHelpView final : public CardView {
 public:
  static Ref<engine::Object> Make();
};

}  // namespace QV
