#pragma once
#include "core/card_view.h"
#include "core/passing_words.h"
#include "engine/text.h"

namespace QV {

// A few words that pop up for some seconds.
class QV_Announce_View final : public CardView {
 public:
  static Ref<engine::Object> Make();

  void Say(std::string_view words);
  SceneRef<engine::Text> announceText{this, "announceText"};
  SceneRef<PassingWords> place{this, "place"};
};

}  // namespace QV
