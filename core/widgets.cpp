/*
 * Builds a screen's plates, words and buttons as child objects of one parent. Box makes and places
 * the object; Plate and Words put an image or text on it and list it with the light and dark
 * controller when its ink follows the mode. The buttons combine these and end in Press, which adds
 * the click and the press animation. Under passes the same controller on with a new parent, so
 * that labels are placed inside their plates. Parent and controller are held by plain pointer and
 * must outlive the Widgets that use them.
 */
#include "core/widgets.h"

#include <algorithm>

#include "core/button_press.h"
#include "core/icons.h"
#include "core/preferences.h"

namespace QV {
namespace {

using engine::Vec2;

constexpr float kIconShare = 0.6f;     // of a disc
constexpr float kBigDisc = 160;        // from here on the icon keeps its own size
constexpr float kCaptionReach = 1.4f;  // of a disc
constexpr float kLabelMargins = 96, kSmallestLabel = 36;

// Looks at the letters A to Z only, and needs at least one: "OK 5" counts as capitals, "123" does
// not.
bool Capitals(std::string_view text) {
  const auto any = [&](char first, char last) {
    return std::any_of(text.begin(), text.end(), [=](char c) { return c >= first && c <= last; });
  };
  return any('A', 'Z') && !any('a', 'z');
}

// On one line, smaller when it is too long.
void Fit(engine::Text& label, Vec2 room) {
  label.object().find<engine::Rect>()->set_size(room);
  label.style.wraps = false;
  label.style.auto_size = true;
  // The style's size becomes the upper limit, so the style has to be set before Fit is called.
  label.style.max_size = label.style.size;
  label.style.min_size = kSmallestLabel;
}

}  // namespace

void Write(engine::Text& words, Theme::Type type, std::string_view text) {
  const float spacing = Theme::Style(type).spacing;
  const bool capitals = Capitals(text);
  // A title takes the style's spacing unless it is all capitals, a button's label only when it is.
  // Other types keep the spacing they have.
  if (type == Theme::Type::Title) words.style.spacing = capitals ? 0 : spacing;
  if (type == Theme::Type::Button) words.style.spacing = capitals ? spacing : 0;
  words.set_text(text);
}

float Balance(engine::Text& words) {
  const auto rect = words.object().find<engine::Rect>();
  // A search by halves between the full width and half of it. From 800, it tries 600: if the words
  // grow higher there, 600 becomes the lower bound, otherwise the new width. It ends once the two
  // are at most 4 apart.
  float wide = rect->size().x, narrow = wide / 2;
  const float height = words.PreferredHeight(words.text(), wide);
  if (words.style.align != engine::Align::Centre) return height;
  while (wide - narrow > 4) {
    const float between = (narrow + wide) / 2;
    (words.PreferredHeight(words.text(), between) > height ? narrow : wide) = between;
  }
  // The wide bound is the one known to keep the height; the narrow one may need another line.
  rect->set_size({wide, rect->size().y});
  return height;
}

Widgets Widgets::Below(engine::Object& parent) const {
  Widgets below = Under(parent);
  // Holds for this copy alone: Under makes a new Widgets, whose places count from the parent's
  // middle again.
  below.anchor_ = 1;
  return below;
}

float Squeeze() {
  constexpr float kUsualHeight = 2778;
  // A canvas 2222.4 high gives 0.8; anything of the usual height or more gives 1, so nothing is
  // enlarged.
  return std::min(1.0f, engine::Screen::canvas().y / kUsualHeight);
}

engine::Object& Widgets::Box(std::string_view name, Vec2 at, Vec2 size) const {
  engine::Object& box = engine::Object::Make(name, parent_);
  // Both anchors are the same point, so the size is absolute and does not stretch with the parent.
  box.add<engine::Rect>(at, size).set_anchors({0.5f, anchor_}, {0.5f, anchor_});
  return box;
}

engine::Object& Widgets::Hanging(std::string_view name, Vec2 size) const {
  engine::Object& box = Box(name, {}, size);
  auto& rect = *box.find<engine::Rect>();
  rect.set_anchors({0.5f, 1}, {0.5f, 1});
  // With the pivot on its upper edge, the box grows downwards when its height changes.
  rect.set_pivot({0.5f, 1});
  rect.set_position({});
  return box;
}

engine::Colour Widgets::ColourOf(Ink ink, float alpha) const {
  const auto state = FindPreferences();
  // Without preferences the light theme is used.
  const auto& theme = Theme::Of(state && state->dark_mode);
  switch (ink) {
    case Ink::Ink:
      return theme.ink.WithAlpha(alpha);
    case Ink::Ground:
      return theme.ground.WithAlpha(alpha);
    case Ink::Scrim:
      // The scrim has a transparency of its own, which alpha scales instead of replacing.
      return theme.scrim.WithAlpha(theme.scrim.a * alpha);
    case Ink::White:
      return Theme::kOnColour.WithAlpha(alpha);
    case Ink::Blue:
      return Theme::kActivated.WithAlpha(alpha);
    case Ink::Red:
      return Theme::kFailed.WithAlpha(alpha);
    case Ink::Green:
      return Theme::kPassed.WithAlpha(alpha);
  }
  return {};
}

// Only inks that differ between light and dark are listed. White, blue, red and green are the same
// in both, and repainting would not change them.
void Widgets::List(engine::Image& image, Ink ink) const {
  if (ink == Ink::Ink) look_->layer_2.emplace_back(image);
  if (ink == Ink::Ground) look_->layer_1.emplace_back(image);
  if (ink == Ink::Scrim) look_->scrims.emplace_back(image);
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
  // The style goes first, since Write then replaces its spacing for titles and buttons.
  words.style = Theme::Style(type);
  words.colour = ColourOf(ink, alpha);
  Write(words, type, text);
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
  // Leaves 48 free on each side: a plate 600 wide gives the label 504.
  Fit(Under(plate).Words("Label", text, {}, Theme::Type::Button, Ink::White), size - Vec2{kLabelMargins, 0});
  engine::Button& button = Press(plate, std::move(act));
  button.key = engine::Key::Space;  // blue is what goes on
  return button;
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
  // Both rules meet at 160, where 0.6 of the disc is 96, so the icon does not jump in size there.
  const float drawn = size < kBigDisc ? size * kIconShare : 96;
  // An icon that is not found leaves the disc bare but still pressable.
  if (const auto picture = Icon(icon)) inside.Picture("Icon", picture, {}, {drawn, drawn}, Ink::Ink);
  if (!caption.empty()) {
    // Puts the caption's upper edge on the disc's lower one: for a disc of 200 its middle lies 138
    // below the centre, and half of its height of 76 reaches back up to 100.
    auto& words = inside.Words("Caption", caption, {0, -(size + kCaptionHigh) / 2}, Theme::Type::Caption, Ink::Ink,
                               Theme::kSecondText);
    words.object().find<engine::Rect>()->set_size({size * kCaptionReach, kCaptionHigh});
    words.catches_touches = true;  // it is pressed as often as the disc
  }
  return Press(plate, std::move(act));
}

engine::Button& Widgets::Plain(std::string_view name, std::string_view text, Vec2 at, std::function<void()> act) const {
  // The box has no image; its 600 by 120 are the button's own size, whatever the length of the
  // words.
  engine::Object& box = Box(name, at, {600, 120});
  auto& words = Under(box).Words("Label", text, {}, Theme::Type::Text, Ink::Ink, Theme::kCardText);
  words.style.weight = 700;
  return Press(box, std::move(act));
}

}  // namespace QV
