#pragma once
#include "engine/engine.h"

namespace QV {

// Opens a card that the player asked for, one of a kind at a time: it comes to rest from so many screens above.
template <class View>
void Slide_In(float from, float seconds) {
  if (engine::FindAny<View>()) return;
  const engine::Ref<engine::Object> made = View::Make();
  const auto view = made ? made->template find_in_children<View>(true) : engine::Ref<View>();
  if (!view) return;
  engine::Object& card = *view->card_view;
  const float rest = card.position().y;
  card.set_y(from * engine::Screen::canvas().y);
  engine::Tween::MoveLocalY(card, rest, seconds).Ease(engine::Ease::OutCubic);
}
template <class View>
void Drop_In() {
  Slide_In<View>(2, 0.6f);
}
template <class View>
void Rise() {
  Slide_In<View>(-2, 0.4f);
}

}  // namespace QV
