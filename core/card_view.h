#pragma once
#include <functional>

#include "core/component.h"

namespace QV {

// What every card that slides into the menu, or over the game, has. Each kind has a function Make() that builds one at
// the root of the scene; an empty answer means that there is nothing to show. Who makes a card slides it in.
class CardView : public QVComponent {
 public:
  SceneRef<engine::Object> parent_view{this, "parent_view"};  // the root; destroyed when the card has slid out
  SceneRef<engine::Object> card_view{this, "card_view"};      // the part that slides
  virtual void Close_View();

 protected:
  // A touch that began in the game, or is not released yet, is no tap on a card; over the game every tap is.
  bool Tap_Counts();
  void Slide_Out(float heights = -1.5f, float seconds = 0.4f);  // by so many screens, and ends
  void Give_Way_To(std::function<void()> next, float heights = -1.5f, float seconds = 0.3f);  // once it has slid out
  void End();  // is gone; the game starts again when the card stood over it
};

}  // namespace QV
