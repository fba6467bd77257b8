/*
 * Builds a card that tells the player about replaying levels, with one button that closes it
 * through CardView's own Close_View.
 */
#include "menu/views/replay_view.h"

#include "core/card.h"

namespace QV {

Ref<engine::Object> QVReplayView::Make() {
  return Make_Card_View<QVReplayView>("Replay_View", 80, [](QVReplayView& view, Card& card) {
    card.Title("Play It Again");
    card.Badge("replay");
    card.Words("Every level you have passed\nis yours to replay, from the settings.");
    card.Blue("Continue", "Continue", [&view] { view.Close_View(); });
  });
}

}  // namespace QV
