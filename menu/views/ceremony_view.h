#pragma once
#include <string_view>

#include "core/card_view.h"
#include "engine/interface.h"
#include "engine/text.h"

namespace QV {

class Card;

// A medal earned.
class QVCeremonyView final : public CardView {
 public:
  static Ref<engine::Object> Make();

  SceneRef<Card> card{this, "card"};
  SceneRef<engine::Text> title{this, "title"}, descr{this, "descr"}, continue_label{this, "continue_label"};
  SceneRef<engine::Image> medal_image{this, "medal_image"};
  SceneRef<engine::Object> share_button{this, "share_button"};

  // An empty line leaves the card its own words.
  void Setup(int medal_level, bool offer_share, std::string_view line = "");
  void Continue();
  void Share_Pressed();

 private:
  bool share_tap_counted = false;
};

}  // namespace QV
