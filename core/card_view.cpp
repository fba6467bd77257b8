/*
 * Moves a card in and out and ends it. A close goes from Close_View() through Slide_Out() to
 * End(), which destroys the root once the movement is over. Give_Way_To() is the other way out and
 * hands over to a callback instead.
 */
#include "core/card_view.h"

#include <utility>

#include "core/alert_view_manager.h"
#include "core/board_touch.h"
#include "core/preferences.h"
#include "engine/deferred.h"
#include "engine/interface.h"

namespace QV {

void CardView::Slide_In(float heights, float seconds, engine::Ease ease) {
  engine::ExemptFromCancelAll(parent_view.ref());  // else a collision under it would leave it half-way in
  // Read before the card is moved away, as the place it was built at is the goal.
  const float rest = card_view->position().y;
  card_view->set_y(heights * engine::Screen::canvas().y);
  engine::Tween::MoveLocalY(card_view, rest, seconds).Ease(ease);
}

void CardView::Hold_Others_Back() {
  Check_QVP();
  if (qvP->qv_alert_view_manager) qvP->qv_alert_view_manager->Note_Card_Opened(parent_view.ref());
}

bool CardView::Tap_Counts() {
  Check_QVP();
  return qvP->reload_game_after_view || qvP->Tap_Is_Of_Menu();
}

void CardView::Close_View() {
  if (!Tap_Counts()) return;
  qvP->Menu_Tap();
  Slide_Out();
}

void CardView::Slide_Out(float heights, float seconds) {
  // Set before the movement, so that Give_Way_To() and Open_Card_Once() already take the card as
  // closed.
  leaving = true;
  Let_Touches_Through(parent_view->add<engine::Group>());
  engine::Tween::MoveLocalY(card_view, heights * engine::Screen::canvas().y, seconds)
      .Ease(engine::Ease::OutCubic)
      .Then([this] { End(); });
}

void CardView::Give_Way_To(std::function<void()> next, float heights, float seconds) {
  if (leaving) return;  // the player has closed it
  engine::Tween::MoveLocalY(card_view, heights * engine::Screen::canvas().y, seconds)
      .Ease(engine::Ease::OutCubic)
      .Then([this, next = std::move(next)] {
        // End() is passed by, so a pending restart of the game stays noted. The view goes before
        // `next` runs, which must not rely on it.
        parent_view->Destroy();
        next();
      });
}

void CardView::End() {
  if (std::exchange(qvP->reload_game_after_view, false)) qvP->LoadNextSceneAsync("Game");
  parent_view->Destroy();
}

}  // namespace QV
