#pragma once
#include "core/card_view.h"

namespace QV {

// An invitation to the players' chat.
class QVDiscordView final : public CardView {
 public:
  static Ref<engine::Object> Make();
};

}  // namespace QV
