#pragma once
#include <string_view>

#include "core/card_view.h"
#include "engine/draw.h"

namespace QV {

// The end of the last level.
class QVCompletedView final : public CardView {
 public:
  static Ref<engine::Object> Make();

  // No medal: an empty name and no picture. No hardest level: 0.
  void Setup(int last_level, std::string_view top_medal, engine::PicturePtr medal_sprite, int dots_landed,
             int first_try_passes, int hardest, int hardest_tries);
};

}  // namespace QV
