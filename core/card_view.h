#pragma once
#include <functional>

#include "core/component.h"
#include "engine/deferred.h"

namespace QV {

// What every card that slides into the menu, or over the game, has. Each kind has a function Make() that builds one at
// the root of the scene; Open_Card opens it.
class CardView : public QVComponent {
 public:
  static constexpr float kSeen = 0.35f;  // seconds after which it counts as seen: no press closes it earlier

  SceneRef<engine::Object> parent_view{this, "parent_view"};  // the root; destroyed when the card has slid out
  SceneRef<engine::Object> card_view{this, "card_view"};      // the part that slides
  virtual void Close_View();

  void Slide_In(float heights = 2, float seconds = 0.6f, engine::Ease ease = engine::Ease::OutCubic);
  void Hold_Others_Back();  // until it is gone: it counts as open (core/alert_view_manager.h)
  bool leaves() const { return leaving; }

 protected:
  // A touch that began in the game, or is not released yet, is no tap on a card; over the game every tap is.
  bool Tap_Counts();
  void Slide_Out(float heights = -1.5f, float seconds = 0.4f);  // by so many screens, and ends
  void Give_Way_To(std::function<void()> next, float heights = -1.5f, float seconds = 0.3f);  // once it has slid out
  void End();  // is gone; the game starts again when the card stood over it

 private:
  bool leaving = false;
};

// The way to open a card: it comes to where it was built to rest.
template <class View>
Ref<View> Open_Card(float heights = 2, float seconds = 0.6f) {
  const Ref<View> view = View::Make()->template find<View>();
  view->Slide_In(heights, seconds);
  return view;
}

// One that the player may ask for again while it stands there.
template <class View>
void Open_Card_Once(bool from_below = false) {
  if (const auto view = engine::FindAny<View>(); view && !view->leaves()) return;
  from_below ? Open_Card<View>(-2, 0.4f) : Open_Card<View>();
}

}  // namespace QV
