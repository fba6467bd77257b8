#include "menu/views/card_view.h"

#include <utility>

#include "engine/deferred.h"
#include "engine/interface.h"

namespace QV {

bool CardView::Tap_Counts() {
  Check_QVP();
  return qvP->reload_game_after_view || (qvP->last_touch_scene != 2 && qvP->touch_up_ended);
}

void CardView::Close_View() {
  if (!Tap_Counts()) return;
  qvP->Menu_Tap();
  Slide_Out();
}

void CardView::Slide_Out() {
  const float below = -1.5f * static_cast<float>(engine::Screen::height());
  engine::Tween::MoveLocalY(card_view, below, 0.4f).Ease(engine::Ease::OutCubic).Then([this] {
    if (std::exchange(qvP->reload_game_after_view, false)) qvP->LoadNextSceneAsync("Game");
    parent_view->Destroy();
  });
}

}  // namespace QV
