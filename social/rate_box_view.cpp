#include "social/rate_box_view.h"

#include <utility>

#include "core/board_touch.h"
#include "core/icons.h"
#include "engine/deferred.h"

namespace RX {
namespace {

using QV::Card, QV::Widgets;
namespace Theme = QV::Theme;

constexpr int kOrder = 100;  // over other cards
constexpr int kStars = 5;
constexpr float kStar = 150, kApart = 180, kLow = -560;
constexpr engine::Colour kFilled = Theme::kActivated, kEmpty = Theme::kActivated.WithAlpha(0.25f);

void Label(const engine::Ref<engine::Button>& button, Theme::Type type, std::string_view text) {
  QV::Write(*button->object().find_in_children<engine::Text>(true), type, text);
  button->object().set_active(!text.empty());
}

}  // namespace

RateBoxUI& RateBoxUI::Make(RateBoxes style) {
  constexpr const char* kNames[] = {"RateBoxUI01", "RateBoxUI02", "RateBoxUI03"};
  engine::Object& root = engine::Object::Build(kNames[static_cast<int>(style)], {}, [&](engine::Object& box) {
    box.add<engine::Canvas>(engine::Stack::Views, kOrder);
    auto& look = box.add<QV::QVLightDarkModeController>();
    auto& view = box.add<RateBoxUI>();
    Card& card = Card::Make(Widgets(box, look), style == RateBoxes::RateBoxUI03 ? kLow : 0, {});
    view.card = card;
    view.title = card.Title("");
    if (style == RateBoxes::RateBoxUI02) card.Badge("face");
    view.message = card.Words("");
    const Widgets row = card.on().Under(card.Picture("Stars", {kStars * kApart, kStar}));
    for (int n = 1; n <= kStars; ++n) {
      auto& star = row.Picture("Star", QV::Icon("star"), {kApart * static_cast<float>(n - 3), 0}, {kStar, kStar},
                               Widgets::Ink::Blue);
      row.Press(star.object(), [&view, n] { view.Stars(n); });
      view.stars.emplace_back(star);
    }
    view.rate_button = card.Blue("Rate", "", [&view] { view.Rate(); });
    view.rate_button->target = view.rate_button->object().find<engine::Image>();  // paler without stars
    view.later_button = card.Choice("Later", "", [&view] { view.Later(); });
    view.later_button->key = engine::Key::Back;
    view.opt_out_button = card.Choice("OptOut", "", [&view] { view.OptOut(); });
    view.rate_button->costs = view.opt_out_button->costs = true;
  });
  return *root.find<RateBoxUI>();
}

void RateBoxUI::SetUIText(std::string_view title_text, std::string_view message_text, std::string_view opt_out,
                          std::string_view later, std::string_view rate) {
  QV::Write(*title, Theme::Type::Title, title_text);
  message->set_text(message_text);
  Label(opt_out_button, Theme::Type::Text, opt_out);
  Label(later_button, Theme::Type::Text, later);
  Label(rate_button, Theme::Type::Button, rate);
  Stars(0);
  card->Arrange();
}

void RateBoxUI::Stars(int n) {
  rating = n;
  rate_button->interactable = n > 0;
  for (int i = 0; i < kStars; ++i) stars[static_cast<std::size_t>(i)]->colour = i < n ? kFilled : kEmpty;
}

bool RateBoxUI::Hide() {
  if (std::exchange(hidden, true)) return false;
  QV::Let_Touches_Through(object().add<engine::Group>());
  engine::Tween::MoveLocalY(card->object(), -1.5f * engine::Screen::canvas().y, 0.4f)
      .Ease(engine::Ease::OutCubic)
      .Then([this] { Die(); });
  return true;
}

void RateBoxUI::Rate() {
  if (Hide()) RateBox::Rate(rating);
}

void RateBoxUI::Later() {
  if (Hide()) RateBox::Later();
}

void RateBoxUI::OptOut() {
  if (Hide()) RateBox::OptOut();
}

}  // namespace RX
