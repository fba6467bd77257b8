#include "menu/views/color_view.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "core/card.h"
#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "engine/device.h"
#include "engine/time.h"
#include "game/outcome/dot_light_dark_manager.h"
#include "menu/menu_manager.h"
#include "menu/views/medal_progress.h"
#include "progress/phoenix.h"
#include "remote/firebase_manager.h"

namespace QV {
namespace {

using engine::Colour, engine::Vec2;
using Ink = Widgets::Ink;

constexpr float kColorsRest = 50, kColorsWide = 956, kBoard = 480, kBoardCorner = 66, kHub = 272, kStick = 7,
                kBoardDot = 76, kReach = 356;
constexpr float kPair = 132, kPairBall = 56, kRing = 156, kPairsApart = 164, kSwatch = 72, kEdge = 3, kHubNumber = 110;
constexpr Vec2 kToggle{462, 132};
constexpr float kHeld = 248, kPalette = 1100;

// Light and dark are the game's own; the others are stored.
constexpr struct {
  const char *dots, *background;
} kPairs[] = {{"161F29", "EDEBDE"}, {"EDEBDE", "161F29"}, {"AA77FF", "D0F4F4"},
              {"35358C", "FFE3ED"}, {"6A4646", "F2FFE6"}, {"267D7D", "C8FFC4"}};
constexpr std::size_t kPresetsFrom = 2;

std::string Digits(Colour colour) {
  const auto part = [](float v) { return static_cast<unsigned>(std::lround(v * 255)); };
  char text[8];
  std::snprintf(text, sizeof text, "%02X%02X%02X", part(colour.r), part(colour.g), part(colour.b));
  return text;
}

// hue 0 … 1, red first
Colour From_Hsv(float hue, float saturation, float value) {
  const auto part = [&](float offset) {
    const float k = std::fmod(offset + hue * 6, 6.0f);
    return value * (1 - saturation * std::clamp(std::min(k, 4 - k), 0.0f, 1.0f));
  };
  return {part(5), part(3), part(1)};
}

Colour Dots(const QVPreferences& state) {
  return state.custom_dot_color.empty() ? BoardColours::Of(state).ink : Parse_Colour(state.custom_dot_color);
}
Colour Background(const QVPreferences& state) {
  return state.custom_background_color.empty() ? Theme::Ground(state.dark_mode)
                                               : Parse_Colour(state.custom_background_color);
}

// Without it a colour like the card's own would not be seen.
void Add_Edge(const Widgets& on, Vec2 at, float size) {
  on.Outline("Edge", at, {size, size}, Ink::Ink, Theme::kTrack).outline = kEdge;
}

void Add_Preview(QVColorView& view, const Widgets& on) {
  auto& board = on.Plate("Board", {}, {kColorsWide, kBoard}, Ink::White, 1, kBoardCorner);
  view.background_card = board;
  const Widgets in = on.Under(board.object());
  for (const float angle : {20.0f, 62.0f, 118.0f, 160.0f, 200.0f, 242.0f, 298.0f, 340.0f}) {
    const float turn = angle * engine::kDegrees;
    const Vec2 way{std::cos(turn), std::sin(turn) * 0.62f};  // as far as the board has room
    auto& stick = in.Plate("Stick", way * (kReach / 2), {kReach * engine::Length(way), kStick}, Ink::White, 1, 0);
    stick.object().set_angle(std::atan2(way.y, way.x) / engine::kDegrees);
    view.ink_parts.emplace_back(stick);
    view.ink_parts.emplace_back(in.Plate("Dot", way * kReach, {kBoardDot, kBoardDot}, Ink::White));
  }
  view.ink_parts.emplace_back(in.Plate("Hub", {}, {kHub, kHub}, Ink::White));
  auto& number =
      in.Words("Number", Policy::Text(QVPhoenix::Shown_Own_Level(view.qvP)), {}, Theme::Type::HeroNumber, Ink::White);
  number.style.size = kHubNumber;
  view.hub_number = number;
}

void Add_Pairs(QVColorView& view, const Widgets& on) {
  for (std::size_t i = 0; i < std::size(kPairs); ++i) {
    engine::Object& pair = on.Box("Pair", {(static_cast<float>(i) - 2.5f) * kPairsApart, 0}, {kPair, kPair});
    const Widgets in = on.Under(pair);
    view.choice_rings.emplace_back(in.Outline("Ring", {}, {kRing, kRing}, Ink::Blue).object());
    in.Plate("Background", {}, {kPair, kPair}, Ink::White).colour = Parse_Colour(kPairs[i].background);
    Add_Edge(in, {}, kPair);
    in.Plate("Dot", {}, {kPairBall, kPairBall}, Ink::White).colour = Parse_Colour(kPairs[i].dots);
    on.Press(pair, [&view, i] { view.Choose_Pair(i); });
  }
}

engine::Image& Add_Own(QVColorView& view, const Widgets& on, std::string_view name, float x, bool dots) {
  engine::Object& pill = on.Outline(name, {x, 0}, kToggle, Ink::Ink).object();
  const Widgets in = on.Under(pill);
  in.Words("Label", name, {130 - kToggle.x / 2, 0}, Theme::Type::Row).style.align = engine::Align::Left;
  on.Press(pill, [&view, dots] { view.Pick(dots); });
  const Vec2 at{76 - kToggle.x / 2, 0};
  auto& swatch = in.Plate("Swatch", at, {kSwatch, kSwatch}, Ink::White);
  Add_Edge(in, at, kSwatch);
  return swatch;
}

}  // namespace

Ref<engine::Object> QVColorView::Make() {
  return Make_Card_View<QVColorView>("Color_View", kColorsRest, [](QVColorView& view, Card& card) {
    view.Check_QVP();
    view.title = card.Title("Colors");
    Add_Preview(view, card.on().Under(card.Picture("Preview", {kColorsWide, kBoard})));
    Add_Pairs(view, card.on().Under(card.Picture("Pairs", {kColorsWide, kRing})));
    const Widgets own = card.on().Under(card.Picture("Own", {kColorsWide, kToggle.y}));
    const float x = (kColorsWide - kToggle.x) / 2;
    view.dot_color_image = Add_Own(view, own, "Dots", -x, true);
    view.background_color_image = Add_Own(view, own, "Background", x, false);
    auto& save = card.Blue("Save", "Save Colors", [&view] { view.Save_Color_Selection(); });
    view.buttton_title = save.object().find_in_children<engine::Text>();
    card.Choice("Reset", "Reset", [&view] { view.Reset_Color_Selection(); });
    view.Set_Color_Selection();
  });
}

void QVColorView::Set_Color_Selection() {
  const Colour dots = Dots(*qvP), background = Background(*qvP);
  const BoardColours board = BoardColours::Of(*qvP);
  background_card->colour = background_color_image->colour = background;
  hub_number->colour = board.print;
  dot_color_image->colour = dots;
  for (const auto& part : ink_parts) part->colour = board.ink;
  for (std::size_t i = 0; i < choice_rings.size(); ++i)
    choice_rings[i]->set_active(Digits(dots) == kPairs[i].dots && Digits(background) == kPairs[i].background);
}

void QVColorView::Store(const std::string& dots, const std::string& background) {
  qvP->Keep(&QVPreferences::custom_dot_color, dots);
  qvP->Keep(&QVPreferences::custom_background_color, background);
  if (qvP->menu_manager) qvP->menu_manager->Check_Activated_States();
  Set_Color_Selection();
}

void QVColorView::Choose_Pair(std::size_t pair) {
  qvP->Menu_Tap();
  if (pair >= kPresetsFrom) return Store(kPairs[pair].dots, kPairs[pair].background);
  QVLightDarkModeController::Change_Mode(qvP, pair == 1);
  if (qvP->qv_firebase_manager)
    qvP->qv_firebase_manager->LogFirebaseAnalyticsEvent("light_dark_pressed", "light_dark_pressed");
  if (const auto ring = engine::FindAny<SetMedalProgress>()) ring->Set_Progress_Back();
  Store("", "");
}

void QVColorView::Choose(bool dots, Colour colour) {
  Store(dots ? Digits(colour) : qvP->custom_dot_color, dots ? qvP->custom_background_color : Digits(colour));
}

void QVColorView::Pick(bool dots) {
  if (!Tap_Counts()) return;
  qvP->Menu_Tap();
  buttton_title->set_text("Save Colors");
  const auto palette = QVColorPickerView::Make()->find_in_children<QVColorPickerView>(true);
  palette->dots = dots;
  palette->qv_color_view = this;
  palette->title_text->set_text(dots ? "Set Dot Color" : "Set Background Color");
  palette->held->colour = dots ? Dots(*qvP) : Background(*qvP);
  parent_view->set_active(false);  // one card, one scrim
}

void QVColorView::Reset_Color_Selection() {
  if (!Tap_Counts()) return;
  qvP->Menu_Tap();
  Store("", "");
}

void QVColorView::Save_Color_Selection() {
  if (!Tap_Counts()) return;
  if (qvP->qv_firebase_manager)
    qvP->qv_firebase_manager->LogFirebaseAnalyticsEvent("save_colors_pressed", "save_colors_pressed");
  Close_View();
}

// --- the palette

Ref<engine::Object> QVColorPickerView::Make() {
  return Make_Card_View<QVColorPickerView>("Color_Picker", 0, [](QVColorPickerView& view, Card& card) {
    view.Check_QVP();
    view.title_text = card.Title("");
    const Widgets on = card.on().Under(card.Picture("Palette", {kPalette, kPalette - 100}));
    view.held = on.Plate("Held", {}, {kHeld, kHeld}, Ink::White);
    constexpr struct {
      float radius, away, saturation, value, turned;
    } kCircles[] = {{42, 196, 0.26f, 1, 0}, {55, 304, 0.68f, 0.92f, 15}, {68, 424, 0.6f, 0.46f, 0}};
    for (const auto& circle : kCircles)
      for (int i = 0; i < 12; ++i) {
        const float hue = (30.0f * static_cast<float>(i) + circle.turned) / 360,
                    turn = (0.25f - hue) * 360 * engine::kDegrees;
        const Colour colour = From_Hsv(hue, circle.saturation, circle.value);
        auto& ball = on.Plate("Colour", Vec2{std::cos(turn), std::sin(turn)} * circle.away,
                              {2 * circle.radius, 2 * circle.radius}, Ink::White);
        ball.colour = colour;
        on.Press(ball.object(), [&view, colour] { view.Color_Selected(colour); });
      }
    card.Choice("Random", "Random", [&view] { view.Random_Color(); });
  });
}

void QVColorPickerView::Color_Selected(Colour colour) {
  if (qv_color_view) qv_color_view->Choose(dots, colour);
  Close_View();
}

// Tried on at once; the palette stays for another.
void QVColorPickerView::Random_Color() {
  qvP->Menu_Tap();
  held->colour = From_Hsv(engine::Random::Unit(), engine::Random::Unit(), engine::Random::Unit());
  if (qv_color_view) qv_color_view->Choose(dots, held->colour);
}

void QVColorPickerView::Close_View() {
  qvP->Menu_Tap();
  if (qv_color_view) qv_color_view->parent_view->set_active(true);
  parent_view->Destroy();
}

}  // namespace QV
