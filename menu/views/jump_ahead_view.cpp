#include "menu/views/jump_ahead_view.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/numbers.h"
#include "core/alert_view_manager.h"
#include "core/card.h"
#include "core/preferences.h"
#include "engine/deferred.h"
#include "menu/jump_ahead.h"
#include "menu/menu_manager.h"
#include "progress/phoenix.h"
#include "progress/rules/jump_ahead.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

using engine::Ease, engine::Tween, engine::Vec2;
using Ink = Widgets::Ink;
using Policy::JumpAhead, Policy::Text;
using Theme::Type;

constexpr float kFrom = 192, kTo = 300, kFromX = -312, kToX = 258, kStand = -42, kDot = 24, kDots = 7, kLeap = 150;
constexpr float kTry = 0.75f, kTryApart = 128, kTries = -226, kCaption = 44;  // its size: of what lies between two
constexpr Vec2 kRoom{956, 676};
constexpr float kInSeconds = 0.5f, kOutSeconds = 0.28f, kFirstDot = 0.55f, kEachDot = 0.12f;

engine::Object& Disc(const Widgets& on, int level, Vec2 at, float size, Ink ink) {
  engine::Object& disc = on.Plate("Disc", at, {size, size}, ink).object();
  auto& text =
      on.Under(disc).Words("Number", Text(level), {}, Type::HeroNumber, ink == Ink::Blue ? Ink::White : Ink::Ground);
  text.style.size = size / 2;
  on.Words("Caption", "LEVEL " + Text(level), {at.x, at.y - size / 2 - kCaption}, Type::Caption,
           ink == Ink::Blue ? Ink::Blue : Ink::Ink, ink == Ink::Blue ? 1 : Theme::kSecondText);
  return disc;
}

}  // namespace

Ref<engine::Object> QVJumpAheadView::Make() {
  return Make_Card_View<QVJumpAheadView>("Jump_Ahead_View", 0, [](QVJumpAheadView&, Card&) {});
}

void QVJumpAheadView::Show(Ref<QVPreferences> state, int from_level, int, int landing_level, int attempts) {
  qvP = state;
  Hold_Others_Back();
  const auto* core = QVPolicyBridge::CoreFor<Policy::JumpAheadCore>(qvP);
  Card& card = *card_view->find<Card>();
  auto& eyebrow = card.Caption("YOU'RE FLYING");
  eyebrow.colour = Theme::kActivated;
  card.Title(JumpAhead::Headline(QVPhoenix::Shown_Level(qvP, landing_level)));
  card.Words(JumpAhead::Sub(core));
  const Widgets on = card.on().Under(card.Picture("Leap", kRoom));
  const Vec2 from{kFromX, kStand + kFrom / 2}, to{kToX, kStand + kTo / 2};
  Disc(on, QVPhoenix::Shown_Level(qvP, from_level), from, kFrom, Ink::Ink);
  to_disc = Disc(on, QVPhoenix::Shown_Level(qvP, landing_level), to, kTo, Ink::Blue);
  for (int i = 1; i <= static_cast<int>(kDots); ++i) {
    const float t = static_cast<float>(i) / (kDots + 1);
    const Vec2 at{engine::Mix(from.x + kFrom / 2, to.x - kTo / 2, t),
                  engine::Mix(from.y, to.y, t) + kLeap * std::sin(t * 3.1415927f)};
    path_dots.emplace_back(on.Plate("Path", at, {kDot, kDot}, Ink::Ink, Theme::kSecondText));
  }
  const float apart = std::min(kTryApart, kRoom.x / static_cast<float>(attempts)), size = kTry * apart;
  for (int i = 0; i < attempts; ++i) {
    const float x = (static_cast<float>(i) - static_cast<float>(attempts - 1) / 2) * apart;
    engine::Object& ball = on.Plate("Try", {x, kTries}, {size, size}, Ink::Ink).object();
    auto& number = on.Under(ball).Words("Number", Text(attempts - i), {}, Type::Button, Ink::Ground);
    number.style.size *= apart / kTryApart;
  }
  on.Words("Tries", JumpAhead::TriesCaption(core), {0, kTries - size / 2 - kCaption}, Type::Caption, Ink::Ink,
           Theme::kSecondText);
  card.Blue("Take", "Take the Challenge", [this] { Take_Pressed(); }).costs = true;
  card.Choice("Not_Now", "Not now", [this] { Not_Now_Pressed(); });
  card.Arrange();
  Animate_In();
}

void QVJumpAheadView::Animate_In() {
  Slide_In(-1, kInSeconds, Ease::OutBack);
  for (std::size_t i = 0; i < path_dots.size(); ++i)
    After(kFirstDot + kEachDot * static_cast<float>(i), [dot = path_dots[i]] { dot->colour = Theme::kActivated; });
  Tween::Scale(to_disc, 1.1f, 0.18f).Delay(kFirstDot + kEachDot * kDots).Ease(Ease::OutQuad).Then([disc = to_disc] {
    Tween::Scale(disc, 1, 0.3f).Ease(Ease::OutBack);
  });
}

void QVJumpAheadView::Animate_Out() {
  qvP->Menu_Tap();
  engine::Cancel(card_view.ref());
  Tween::MoveLocalY(card_view, -1.5f * engine::Screen::canvas().y, kOutSeconds).Ease(Ease::InCubic).Then([this] {
    parent_view->Destroy();
  });
}

void QVJumpAheadView::Take_Pressed() {
  if (!Tap_Counts() || std::exchange(closing, true)) return;
  Animate_Out();
  if (const auto menu = engine::FindAny<MenuManager>()) menu->jump_ahead->Start_Jump_Ahead();
}

void QVJumpAheadView::Not_Now_Pressed() {
  if (Tap_Counts() && !std::exchange(closing, true)) Animate_Out();
}

}  // namespace QV
