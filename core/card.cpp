/*
 * Builds a card from a scrim and a panel, and stacks the parts that are added to it. The adding
 * methods create a part without a place of its own and note it in parts_ in the order of the
 * calls. Arrange() later walks that list, measures what is shown, places it and fits the panel's
 * height to it. On late frames the scrim's strength follows the card's distance from its rest.
 */
#include "core/card.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <utility>

#include "core/alert_view_manager.h"
#include "core/icons.h"
#include "core/preferences.h"

namespace QV {
namespace {

using engine::Vec2;
using Theme::Type;

constexpr float kWide = 956;       // of texts and buttons
constexpr float kTitleWide = 780;  // beside the close disc
constexpr float kBlueHigh = 160, kPillHigh = 96, kPillTouch = 120;
constexpr float kCloseDisc = 96, kCloseIn = 92;
constexpr float kBadge = 340, kBadgeIcon = 200;
constexpr Vec2 kShadow{30, -44};
constexpr float kShadowBlur = 110;

}  // namespace

engine::Image& Card_Panel(const Widgets& widgets, Vec2 at, float height) {
  auto& panel = widgets.Plate("Panel", at, {Theme::kContent, height}, Widgets::Ink::Ground, 1, Theme::kCardCorner);
  panel.shadow_offset = kShadow;
  panel.shadow_blur = kShadowBlur;
  panel.catches_touches = true;
  return panel;
}

// Made without a size, as it is then stretched over its parent. It catches touches as the panel
// does, so a tap beside the card stops here.
engine::Image& Card_Scrim(const Widgets& widgets) {
  auto& scrim = widgets.Plate("Scrim", {}, {}, Widgets::Ink::Scrim, 1, 0);
  scrim.object().find<engine::Rect>()->Fill();
  scrim.catches_touches = true;
  return scrim;
}

// Its middle lies 92 in from the panel's right edge and 92 below the upper one; at 96 across, that
// leaves 44 of panel beside and above it.
engine::Button& Close_Disc(const Widgets& below_panel, std::function<void()> close) {
  engine::Button& disc =
      below_panel.Disc("Close", "close", {Theme::kContent / 2 - kCloseIn, -kCloseIn}, kCloseDisc, std::move(close));
  disc.key = engine::Key::Back;
  return disc;
}

Card& Card::Make(const Widgets& widgets, float rest, std::function<void()> close) {
  auto& scrim = Card_Scrim(widgets);
  engine::Object& panel = Card_Panel(widgets, {0, rest}, 0).object();
  Card& card = panel.add<Card>();
  card.scrim = scrim;
  card.rest_ = rest;
  // Must be set before the disc is made and before a part is added, since on() reads it without
  // asking whether it is there.
  card.on_ = widgets.Below(panel);
  if (close) Close_Disc(card.on(), std::move(close));
  return card;
}

// --- its parts

template <class T>
T& Card::Add(Kind kind, T& part) {
  // The width at this moment is kept as the widest the part may be; Height() returns to it before
  // it measures a text.
  Part added{kind, part.object(), {}, part.object().template find<engine::Rect>()->size().x};
  if constexpr (std::is_same_v<T, engine::Text>) added.text = part;
  parts_.push_back(added);
  return part;
}

engine::Text& Card::Title(std::string_view text) {
  return Add(Kind::Title, on().Words("Title", text, {}, Type::Title, Widgets::Ink::Ink, 1, kTitleWide));
}

engine::Text& Card::Caption(std::string_view text) {
  return Add(Kind::Caption, on().Words("Caption", text, {}, Type::Caption, Widgets::Ink::Ink, Theme::kSecondText));
}

engine::Text& Card::Small_Caption(std::string_view text) {
  auto& caption = Caption(text);
  // Replaces the whole style, so the line height has to be set after it. The part stays a Caption
  // and keeps that kind's distances.
  caption.style = Theme::Style(Type::SmallCapitals);
  caption.style.line_height = 2.2f;  // clear of the title's letters that reach down
  return caption;
}

engine::Object& Card::Picture(std::string_view name, Vec2 size) {
  engine::Object& box = on().Box(name, {}, size);
  parts_.push_back({Kind::Picture, box, {}, size.x});
  return box;
}

void Card::Badge(std::string_view icon) {
  const Widgets badge = on().Under(Picture("Badge", {kBadge, kBadge}));
  badge.Plate("Disc", {}, {kBadge, kBadge}, Widgets::Ink::Ink);
  badge.Picture("Icon", Icon(icon), {}, {kBadgeIcon, kBadgeIcon}, Widgets::Ink::Ground);
}

engine::Text& Card::Words(std::string_view text) {
  return Add(Kind::Words, on().Words("Words", text, {}, Type::Text, Widgets::Ink::Ink, Theme::kCardText, kWide));
}

// Its touch area is higher than what is drawn.
engine::Button& Card::Pill(std::string_view name, std::string_view text, std::function<void()> act, float width) {
  // The area, 120 high, is what gets stacked, not the plate of 96; the distances above and below a
  // pill therefore look larger than Gap() says.
  engine::Object& area = on().Box(name, {}, {width, kPillTouch});
  auto& plate = on().Under(area).Outline("Plate", {}, {width, kPillHigh}, Widgets::Ink::Ink);
  on().Under(plate.object()).Words("Label", text, {}, Type::Button).style.size = 40;
  return Add(Kind::Pill, on().Press(area, std::move(act)));
}

engine::Button& Card::Blue(std::string_view name, std::string_view text, std::function<void()> act) {
  return Add(Kind::Blue, on().Blue(name, text, {}, {kWide, kBlueHigh}, std::move(act)));
}

engine::Button& Card::Choice(std::string_view name, std::string_view text, std::function<void()> act) {
  return Add(Kind::Choice, on().Plain(name, text, {}, std::move(act)));
}

// --- its layout

// From the lower end of one part to the upper end of the next. Words are as high as their lines, buttons as their touch
// areas.
float Card::Gap(Kind above, Kind below) {
  constexpr float kInner = Theme::kCardInner;
  const bool first = above == Kind::Edge, under_title = above == Kind::Title;
  // The lower part chooses the case, the upper one the variant. Title, Words and Blue give 48, 14
  // and 64, and then kCardInner down to the panel's edge.
  switch (below) {
    case Kind::Title:
      return first ? 48 : 18;
    case Kind::Caption:
      return under_title ? 4 : first ? 70 : 24;
    case Kind::Picture:
      return under_title ? 56 : first ? kInner : above == Kind::Caption ? 28 : 44;
    case Kind::Words:
      return under_title ? 14 : first ? kInner : 44;
    case Kind::Pill:
      return 56;
    case Kind::Blue:
      return above == Kind::Pill ? 24 : 64;
    case Kind::Choice:
      return 34;
    case Kind::Edge:
      return above == Kind::Choice ? 46 : kInner;
  }
  return 0;
}

float Card::Height(const Part& part) {
  const auto rect = part.object->find<engine::Rect>();
  if (!part.text) return rect->size().y;
  // Back to the full width first, so that a text changed since the last arrangement is not
  // measured in a width left over from it.
  rect->set_size({part.wide, rect->size().y});
  return Balance(*part.text);
}

void Card::Arrange() {
  std::vector<Part> shown;
  std::copy_if(parts_.begin(), parts_.end(), std::back_inserter(shown),
               [](const Part& part) { return part.object && part.object->active_self(); });
  float down = lowest;
  // An own part above the stack counts as a picture: a title under it keeps 18, not the 48 it
  // would have from the panel's edge.
  Kind above = lowest > 0 ? Kind::Picture : Kind::Edge;
  for (std::size_t i = 0, row = 1; i < shown.size(); i += row) {
    const Part& part = shown[i];
    const float height = Height(part);
    down += Gap(std::exchange(above, part.kind), part.kind);
    // From the first choice on, all that is left goes into one row, so a part of another kind
    // added after a choice would land beside it. The row is as high as its first choice.
    row = part.kind == Kind::Choice ? shown.size() - i : 1;  // choices come last, side by side
    const float apart = kWide / static_cast<float>(row);
    for (std::size_t k = 0; k < row; ++k)
      shown[i + k].object->find<engine::Rect>()->set_position(
          {(apart - kWide) / 2 + apart * static_cast<float>(k), -down - height / 2});
    down += height;
  }
  const float high = down + Gap(above, Kind::Edge);
  const auto panel = object().find<engine::Rect>();
  panel->set_size({Theme::kContent, high});
  // Keeps the upper edge where it was when the height changes. A card that came 1000 high and is
  // now 1250 gets the pivot 0.6, which leaves 0.4 of 1250, the same 500 as before, above its
  // position.
  if (came_with_ > 0) panel->set_pivot({0.5f, 1 - came_with_ / high / 2});  // no key moves away from under a thumb
}

void Card::OnStart() {
  // The height is noted only after this arrangement, so up to here the pivot is left alone and the
  // card grows around its middle.
  Arrange();
  came_with_ = height();
}

void Card::OnLateFrame() {
  const float away = std::fabs(object().position().y - rest_) / engine::Screen::canvas().y;
  Check_QVP();
  const float alert = qvP && qvP->qv_alert_view_manager ? qvP->qv_alert_view_manager->Card_Scrim() : 0;
  // Full strength up to a tenth of a screen from rest, half at 0.6 and none from 1.1 screens on.
  // The alert's own scrim takes its share away, so that two do not add up to a darker one.
  scrim->tint.a = std::clamp(1.1f - away, 0.0f, 1.0f) * (1 - alert);
}

}  // namespace QV
