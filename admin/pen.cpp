#include "admin/pen.h"

#include <algorithm>

namespace QV {
namespace {

using engine::Box2, engine::Colour, engine::Ref;
using Kind = PanelPage::Kind;

constexpr Box2 kCardInner{10, 8, 20, 18};  // margins: left, top, both sides, top and bottom
constexpr float kBetweenButtons = 4, kUnderReading = 3;
constexpr float kNameShare = 0.4f, kNameRoom = 70, kNameGap = 10;

class PressColour final : public engine::Touchable {
 public:
  PressColour(Ref<engine::Image> plate, Colour pressed) : plate(plate), resting(plate->colour), pressed(pressed) {}
  void OnPointerDown(const engine::PointerEvent&) override { plate->colour = pressed; }
  void OnPointerUp(const engine::PointerEvent&) override { plate->colour = resting; }
  void OnPointerExit(const engine::PointerEvent&) override { plate->colour = resting; }

 private:
  Ref<engine::Image> plate;
  Colour resting, pressed;
};

bool Is_Pressed(Kind kind) { return kind == Kind::Item || kind == Kind::Toggle || kind == Kind::Buttons; }

PanelStyle Style_Of(const PanelPage::Part& part) {
  using namespace panel_styles;
  if (part.kind == Kind::Section) return st_section;
  if (part.kind == Kind::Item) return st_item;
  if (part.kind == Kind::Toggle) return st_toggle;
  PanelStyle centred = st_item;
  centred.align = Centre;
  centred.margin = 4;
  centred.size = part.size;
  return centred;
}

}  // namespace

engine::Object& PanelPen::Box(std::string_view name, Box2 at) const {
  engine::Object& box = engine::Object::Make(name, on_);
  box.add<engine::Rect>().set_anchors({0, 1}, {0, 1});
  Place(box, at);
  return box;
}

void PanelPen::Place(engine::Object& box, Box2 at) const {
  const auto rect = box.find<engine::Rect>();
  rect->set_size(engine::Vec2{at.width, at.height} * unit_);
  rect->set_position(engine::Vec2{at.centre().x, -at.centre().y} * unit_);
}

engine::Image& PanelPen::Plate(std::string_view name, Box2 at, Colour colour, float corner) const {
  auto& plate = Box(name, at).add<engine::Image>();
  plate.colour = colour;
  plate.corner = corner * unit_;
  return plate;
}

engine::ScrollView& PanelPen::Window(std::string_view name, Box2 at, float content_height) const {
  auto& window = Box(name, at).add<engine::ScrollView>();
  engine::Object& content = engine::Object::Make("Content", window.object());
  auto& rect = content.add<engine::Rect>();
  rect.set_pivot({0.5f, 1});
  rect.set_size(engine::Vec2{at.width, content_height} * unit_);
  content.set_y(at.height * unit_ / 2);
  window.content = content;
  return window;
}

engine::Text& PanelPen::Words(std::string_view text, Box2 at, const PanelStyle& style) const {
  at.x += style.margin;
  at.width -= 2 * style.margin;
  engine::Object& box = Box("Words", at);
  auto& words = box.add<engine::Text>();
  words.style.size = style.size * unit_;
  words.style.weight = style.weight;
  words.style.line_height = style.line_height;
  words.style.align = style.align;
  words.colour = (*colours_).*style.text;
  words.set_text(text);
  if (at.height == 0) Place(box, {at.x, at.y, at.width, Points(words.PreferredHeight(text, at.width * unit_))});
  return words;
}

float PanelPen::Height(const engine::Text& words) const {
  return Points(words.object().find<engine::Rect>()->size().y);
}

engine::Image& PanelPen::Press(std::string_view name, Box2 at, Colour resting, Colour pressed,
                               std::function<void()> act, float corner) const {
  auto& plate = Plate(name, at, resting, corner);
  plate.object().add<PressColour>(plate, pressed);
  plate.object().add<engine::Button>().on_click = std::move(act);
  return plate;
}

engine::Image& PanelPen::Button(const PanelButton& button, Box2 at, const PanelStyle& style,
                                std::function<void()> act) const {
  const PanelPalette& c = *colours_;
  const Colour ground = !button.press ? c.C_TabOff : button.lit ? c.C_Live : c.*style.ground;
  auto& plate =
      button.press ? Press("Button", at, ground, c.*style.pressed, std::move(act)) : Plate("Greyed", at, ground);
  auto& label = On(plate.object()).Words(button.label, {0, 0, at.width, at.height}, style);
  if (!button.press) label.colour = c.C_Ink3;
  if (button.lit) label.colour = c.C_Warm;
  return plate;
}

// --- pages

float PanelPen::Page(const PanelPage& page, float width, const Pressed& pressed) const {
  const auto& parts = page.parts();
  float y = 0, card_top = 0;
  Ref<engine::Image> card;
  for (std::size_t i = 0; i < parts.size(); ++i) {
    const auto& part = parts[i];
    const bool first = part.card && (i == 0 || parts[i - 1].card != part.card);
    const bool last = part.card && (i + 1 == parts.size() || parts[i + 1].card != part.card);
    if (first) {
      card = Plate("Card", {}, colours_->C_Card);
      card_top = y;
      y += kCardInner.y;
    } else if (part.card && (Is_Pressed(part.kind) || Is_Pressed(parts[i - 1].kind))) {
      y += kBetweenButtons;
    }
    const Box2 at =
        part.card ? Box2{kCardInner.x, y, width - kCardInner.width, part.height} : Box2{0, y, width, part.height};
    y += Part(part, at, [=](std::size_t button) { pressed(i, button); });
    if (last) {
      y += kCardInner.height - kCardInner.y;
      Place(card->object(), {0, card_top, width, y - card_top});
    }
    y += part.below;
  }
  return y;
}

float PanelPen::Part(const PanelPage::Part& part, Box2 at, const std::function<void(std::size_t)>& pressed) const {
  using namespace panel_styles;
  switch (part.kind) {
    case Kind::Reading:
      return Reading(part, at);
    case Kind::Heading:
      return Height(Words(part.text, at, st_val)) + kUnderReading;
    case Kind::Note: {  // room above and below
      at.y += 4;
      return Height(Words(part.text, at, st_desc)) + 6;
    }
    default:
      return Buttons(part, at, pressed);
  }
}

float PanelPen::Reading(const PanelPage::Part& part, Box2 at) const {
  const float name = std::max(at.width * kNameShare, kNameRoom), value = std::max(at.width - name - kNameGap, 80.0f);
  const auto& left = Words(part.text, {at.x, at.y, name, 0}, panel_styles::st_key);
  const auto& right = Words(part.value, {at.x + name + kNameGap, at.y, value, 0}, panel_styles::st_val);
  return std::max(Height(left), Height(right)) + kUnderReading;
}

float PanelPen::Buttons(const PanelPage::Part& part, Box2 at, const std::function<void(std::size_t)>& pressed) const {
  const auto count = static_cast<float>(part.buttons.size());
  const float width = (at.width - kBetweenButtons * (count - 1)) / count;
  const PanelStyle style = Style_Of(part);
  for (std::size_t i = 0; i < part.buttons.size(); ++i)
    if (!part.buttons[i].label.empty())
      Button(part.buttons[i], {at.x + static_cast<float>(i) * (width + kBetweenButtons), at.y, width, at.height}, style,
             [=] { pressed(i); });
  return at.height;
}

}  // namespace QV
