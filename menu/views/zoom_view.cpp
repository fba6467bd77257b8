/*
 * Lets the player step the zoom level up and down and see its effect on a ball. Minus, plus and
 * reset all go through Change_Zoom, which limits and keeps the level and then has Set_Zoom_Level
 * bring the card in line with it. Nothing waits for the Save button: it only closes the card,
 * after the menu has checked its states.
 */
#include "menu/views/zoom_view.h"

#include <algorithm>

#include "base/numbers.h"
#include "core/card.h"
#include "core/preferences.h"
#include "menu/menu_manager.h"

namespace QV {
namespace {

using engine::Vec2;
using Ink = Widgets::Ink;

constexpr float kZoomRest = 18, kZoomBall = 240, kStepButton = 132, kStepButtonX = 318, kZoomDigits = 120,
                kBallAndSteps = 48;
constexpr int kLeast = -1, kMost = 4;
constexpr Vec2 kZoomRoom{956, kZoomBall + kBallAndSteps + kStepButton};

}  // namespace

Ref<engine::Object> QVZoomView::Make() {
  return Make_Card_View<QVZoomView>("Zoom_View", kZoomRest, [](QVZoomView& view, Card& card) {
    view.Check_QVP();
    view.title = card.Title("Zoom");
    const Widgets on = card.on().Under(card.Picture("Preview", kZoomRoom));
    // Offsets from the middle of a room 240 + 48 + 132 = 420 high: the ball lies at (420 - 240) /
    // 2 = 90 and the buttons at (132 - 420) / 2 = -144, which leaves the 48 free between them.
    constexpr float ball = (kZoomRoom.y - kZoomBall) / 2, steps = (kStepButton - kZoomRoom.y) / 2;
    view.dot_preview = on.Plate("Ball", {0, ball}, {kZoomBall, kZoomBall}, Ink::Ink).object();
    view.minus_button =
        on.Disc("Minus", "back", {-kStepButtonX, steps}, kStepButton, [&view] { view.Change_Zoom(-1); }).object();
    view.plus_button =
        on.Disc("Plus", "next", {kStepButtonX, steps}, kStepButton, [&view] { view.Change_Zoom(1); }).object();
    auto& digits = on.Words("Percent", "", {0, steps}, Theme::Type::HeroNumber);
    digits.style.size = kZoomDigits;
    view.zoom_label = digits;
    auto& save = card.Blue("Save", "Save Zoom", [&view] { view.Close_View(); });
    view.save_title = save.object().find_in_children<engine::Text>();
    // Stepping by the negated level ends at 0 from anywhere: -1 + 1, or 4 - 4.
    view.reset_view = card.Choice("Reset", "", [&view] { view.Change_Zoom(-view.qvP->zoom_level); });
    view.Set_Zoom_Level();
  });
}

void QVZoomView::Set_Zoom_Level() {
  const int level = qvP->zoom_level;
  zoom_label->set_text(Policy::Text(25 * level) + "%");
  // Level 4 reads 100% and shows the ball at 0.6 of its size, level -1 reads -25% and shows it at
  // 1.1.
  dot_preview->set_scale(1 - 0.1f * static_cast<float>(level));
  minus_button->set_active(level > kLeast);
  plus_button->set_active(level < kMost);
  reset_view->interactable = level != 0;
  reset_view->object().find_in_children<engine::Text>()->set_text(level != 0 ? "Reset" : "The usual size");
}

void QVZoomView::Change_Zoom(int by) {
  if (!Tap_Counts()) return;
  qvP->Menu_Tap();
  qvP->zoom_level = std::clamp(qvP->zoom_level + by, kLeast, kMost);
  qvP->Keep(&QVPreferences::zoom_level);
  save_title->set_text("Save Zoom");
  Set_Zoom_Level();
}

void QVZoomView::Close_View() {
  if (qvP->menu_manager) qvP->menu_manager->Check_Activated_States();
  CardView::Close_View();
}

}  // namespace QV
