#include "menu/views/replay_view.h"

#include "core/card.h"
#include "core/icons.h"

namespace QV {

constexpr float kBadge = 340, kSign = 200;

Ref<engine::Object> QVReplayView::Make() {
  return Make_Card_View<QVReplayView>("Replay_View", 80, [](QVReplayView& view, Card& card) {
    card.Title("Play It Again");
    const Widgets on = card.on().Under(card.Picture("Badge", {kBadge, kBadge}));
    on.Plate("Disc", {}, {kBadge, kBadge}, Widgets::Ink::Ink);
    on.Picture("Sign", Icon("replay"), {}, {kSign, kSign}, Widgets::Ink::Ground);
    card.Words("Every level you have passed\nis yours to replay, from the settings.");
    card.Blue("Continue", "Continue", [&view] { view.Close_View(); });
  });
}

}  // namespace QV
