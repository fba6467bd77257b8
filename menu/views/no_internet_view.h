#pragma once
#include "core/card_view.h"

namespace QV {

// For what needs a connection; nothing in play does.
class QVNoInternetView final : public CardView {
 public:
  static Ref<engine::Object> Make();
  void Retry_Connection();  // closes the card when there is one again
};

}  // namespace QV
