#include "core/widgets.h"

#include "core/button_press.h"
#include "core/icons.h"

namespace QV {
namespace {

using engine::Vec2;

constexpr float kIconShare = 0.6f;  // of a disc
constexpr float kBigDisc = 160;     // from here on the icon keeps its own size
constexpr float kCaptionBelow = 38;
constexpr float kCloseDisc = 96, kCloseIn = 92;

}  // namespace

engine::Object& Widgets::Box(std::string_view name, Vec2 at, Vec2 size) const {
  engine::Object& box = engine::Object::Make(name, parent_);
  box.add<engine::Rect>(at, size);
  return box;
}

engine::Colour Widgets::ColourOf(Ink ink, float alpha) const {
  const auto state = FindPreferences();
  const auto& theme = Theme::Of(state && state->dark_mode);
  switch (ink) {
    case Ink::Ink: return theme.ink.WithAlpha(alpha);
    case Ink::Ground: return theme.ground.WithAlpha(alpha);
    case Ink::White: return Theme::kOnColour.WithAlpha(alpha);
    case Ink::Blue: return Theme::kActivated.WithAlpha(alpha);
    case Ink::Red: return Theme::kFailed.WithAlpha(alpha);
    case Ink::Green: return Theme::kPassed.WithAlpha(alpha);
  }
  return {};
}

void Widgets::List(engine::Image& image, Ink ink) const {
  if (ink == Ink::Ink) look_->layer_2.emplace_back(image);
  if (ink == Ink::Ground) look_->layer_1.emplace_back(image);
}

engine::Image& Widgets::Plate(std::string_view name, Vec2 at, Vec2 size, Ink ink, float alpha, float corner) const {
  auto& image = Box(name, at, size).add<engine::Image>();
  image.colour = ColourOf(ink, alpha);
  image.corner = corner;
  image.catches_touches = false;
  List(image, ink);
  return image;
}

engine::Image& Widgets::Outline(std::string_view name, Vec2 at, Vec2 size, Ink ink, float alpha) const {
  auto& image = Plate(name, at, size, ink, alpha);
  image.outline = Theme::kOutline;
  return image;
}

engine::Image& Widgets::Picture(std::string_view name, const engine::PicturePtr& picture, Vec2 at, Vec2 size,
                                Ink ink) const {
  auto& image = Plate(name, at, size, ink, 1, 0);
  image.picture = picture;
  return image;
}

engine::Text& Widgets::Words(std::string_view name, std::string_view text, Vec2 at, Theme::Type type, Ink ink,
                             float alpha, float width) const {
  auto& words = Box(name, at, {width, 0}).add<engine::Text>();
  words.style = Theme::Style(type);
  words.colour = ColourOf(ink, alpha);
  words.set_text(text);
  if (ink == Ink::Ink) look_->text_1.emplace_back(words);
  if (ink == Ink::Ground) look_->text_ground.emplace_back(words);
  return words;
}

engine::Button& Widgets::Press(engine::Object& object, std::function<void()> act) const {
  auto& button = object.add<engine::Button>();
  button.on_click = std::move(act);
  object.add<AnimateButtonPressStates>();
  return button;
}

engine::Button& Widgets::Blue(std::string_view name, std::string_view text, Vec2 at, Vec2 size,
                              std::function<void()> act) const {
  engine::Object& plate = Plate(name, at, size, Ink::Blue).object();
  Under(plate).Words("Label", text, {}, Theme::Type::Button, Ink::White);
  return Press(plate, std::move(act));
}

engine::Button& Widgets::Pill(std::string_view name, std::string_view text, Vec2 at, Vec2 size,
                              std::function<void()> act) const {
  engine::Object& plate = Outline(name, at, size, Ink::Ink).object();
  Under(plate).Words("Label", text, {}, Theme::Type::Button).style.size = 40;
  return Press(plate, std::move(act));
}

engine::Button& Widgets::Disc(std::string_view name, std::string_view icon, Vec2 at, float size,
                              std::function<void()> act, std::string_view caption) const {
  engine::Object& plate = Plate(name, at, {size, size}, Ink::Ink, Theme::kQuiet).object();
  const Widgets inside = Under(plate);
  const float drawn = size < kBigDisc ? size * kIconShare : 96;
  if (const auto picture = Icon(icon)) inside.Picture("Icon", picture, {}, {drawn, drawn}, Ink::Ink);
  if (!caption.empty())
    inside.Words("Caption", caption, {0, -size / 2 - kCaptionBelow}, Theme::Type::Caption, Ink::Ink, Theme::kSecondText);
  return Press(plate, std::move(act));
}

engine::Button& Widgets::Plain(std::string_view name, std::string_view text, Vec2 at, std::function<void()> act) const {
  engine::Object& box = Box(name, at, {600, 120});
  auto& words = Under(box).Words("Label", text, {}, Theme::Type::Text, Ink::Ink, Theme::kCardText);
  words.style.weight = 700;
  return Press(box, std::move(act));
}

Card Make_Card(const Widgets& widgets, std::string_view name, float height, std::function<void()> close) {
  const auto state = FindPreferences();
  Card card;
  card.height = height;
  engine::Object& root = widgets.Box(name, {}, {});
  root.find<engine::Rect>()->Fill();
  card.root = root;
  const Widgets all = widgets.Under(root);
  auto& scrim = all.Plate("Scrim", {}, {}, Widgets::Ink::White, 1, 0);
  scrim.object().find<engine::Rect>()->Fill();
  scrim.colour = Theme::Of(state && state->dark_mode).scrim;
  scrim.catches_touches = true;
  card.scrim = scrim;
  auto& panel = all.Plate("Panel", {}, {Theme::kContent, height}, Widgets::Ink::Ground, 1, Theme::kCardCorner);
  panel.shadow_offset = {30, -44};
  panel.shadow_blur = 110;
  panel.catches_touches = true;
  card.panel = panel.object();
  if (close)
    widgets.Under(panel.object())
        .Disc("Close", "close", {Theme::kContent / 2 - kCloseIn, height / 2 - kCloseIn}, kCloseDisc, std::move(close));
  return card;
}

}  // namespace QV
