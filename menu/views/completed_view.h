#pragma once
#include <functional>
#include <string_view>

#include "core/card_view.h"
#include "engine/interface.h"
#include "engine/text.h"

namespace QV {

class Card;

// All levels are passed.
class QVCompletedView final : public CardView {
 public:
  static Ref<engine::Object> Make();

  SceneRef<Card> card{this, "card"};
  SceneRef<engine::Text> descr{this, "descr"}, replay_level_label{this, "replay_level_label"};
  SceneRef<engine::Image> medal_image{this, "medal_image"};
  SceneRef<engine::Object> medal{this, "medal"}, replay_level_button{this, "replay_level_button"};

  struct Road {
    int last_level = 0;
    std::string_view medal_name = {};  // the last one held; none: without name and picture
    engine::PicturePtr medal_picture = {};
    int dots_landed = 0, first_try_passes = 0;
    int hardest_level = 0, hardest_tries = 0;  // 0: unknown
  };
  void Setup(const Road& road);
  void Replay_Pressed();
  void Replay_Level_Pressed();

 private:
  void Close_Then(std::function<void()> then);

  int hardest_level = 0;  // 0: none
  bool closing = false;
};

}  // namespace QV
