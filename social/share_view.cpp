#include "social/share_view.h"

#include <utility>

#include "base/numbers.h"
#include "core/card.h"
#include "core/confetti.h"
#include "core/icons.h"
#include "core/preferences.h"
#include "engine/deferred.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "journal/journey_funnel.h"
#include "policy/rules/retention_policies.h"
#include "progress/rules/medals.h"
#include "progress/rules/share_asks.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"
#include "social/copy_arms.h"
#include "social/rules/copy_rotation.h"
#include "social/share_cards.h"
#include "social/share_manager.h"

namespace QV {
namespace {

using engine::Ease, engine::Guard, engine::Tween, engine::Vec2;
using Ink = Widgets::Ink;
using Policy::CopyRotation;

constexpr float kHeroFrom = 72, kCardHigh = 340, kIcon = 200;
constexpr float kUpperBall = 30, kLowerBall = 68, kBubbleFrom = 94;  // under the picture
constexpr float kWide = 956, kMargin = 40, kCardCorner = 66;
constexpr Vec2 kChip{264, 132};
constexpr float kChipsApart = 24;
constexpr float kPopFrom = 0.6f, kPopAfter = 0.3f, kPopSeconds = 0.4f, kParticlesAfter = 0.6f;

// Without a medal the sign for sharing stands there.
void Add_Hero(QVShareView& view, const Widgets& on) {
  engine::Object& hero = on.Box("Hero", {0, -kHeroFrom - kCardHigh / 2}, {kCardHigh, kCardHigh});
  const auto picture = view.qvP->Medal_Image(Policy::MedalArc::ArcIndexFor(view.qvP->current_level));
  const Widgets in = on.Under(hero);
  if (!picture) in.Plate("Disc", {}, {kCardHigh, kCardHigh}, Ink::Ink);
  view.hero_image = picture ? in.Picture("Medal", picture, {}, {kCardHigh, kCardHigh}, Ink::White)
                            : in.Picture("Icon", Icon("share"), {}, {kIcon, kIcon}, Ink::Ground);
  hero.set_scale(kPopFrom);
  Tween::Scale(hero, 1, kPopSeconds).Delay(kPopAfter).Ease(Ease::OutBack);
}

// The words as the player's own, in a bubble as high as they are.
void Add_Bubble(QVShareView& view, Card& card, const std::string& words) {
  const Widgets& on = card.on();
  const float under_hero = kHeroFrom + kCardHigh;
  on.Plate("Ball", {0, -under_hero - kUpperBall}, {36, 36}, Ink::Ink, Theme::kQuiet);
  on.Plate("Ball", {0, -under_hero - kLowerBall}, {22, 22}, Ink::Ink, Theme::kQuiet);
  auto& bubble = on.Plate("Bubble", {}, {}, Ink::Ink, Theme::kQuiet, kCardCorner);
  auto& title = on.Words("Title", words, {}, Theme::Type::Text, Ink::Ink, 1, kWide - 2 * kMargin);
  const float one_line = title.PreferredHeight("Ag", kWide), top = under_hero + kBubbleFrom;
  const float height = Policy::ShareCard::BubbleHeightFor(Balance(title), one_line);
  for (engine::Object* part : {&bubble.object(), &title.object()})
    part->find<engine::Rect>()->set_position({0, -top - height / 2});
  bubble.object().find<engine::Rect>()->set_size({kWide, height});
  card.lowest = top + height;
  view.bubble = bubble;
  view.title = title;
}

bool Chips_Asked_For(const Ref<QVPreferences>& state) {
  const auto* share = QVPolicyBridge::ShareFor(state);
  return share && share->share_strip_enabled;
}

// Ways to share without the phone's sheet, in a row on the card; remote settings may ask for them.
void Add_Chips(QVShareView& view, Card& card) {
  constexpr struct {
    std::string_view name, above, words;
  } kChips[] = {{"messages", "SEND BY", "Messages"}, {"whatsapp", "SEND BY", "WhatsApp"}, {"copy", "COPY", "Link"}};
  if (!Chips_Asked_For(view.qvP)) return;
  const Widgets on = card.on().Under(card.Picture("Ways", {kWide, kChip.y}));
  float x = -kChip.x - kChipsApart;
  for (const auto& chip : kChips) {
    engine::Object& box = on.Plate(chip.name, {x, 0}, kChip, Ink::Blue, 1, kCardCorner).object();
    const Widgets in = on.Under(box);
    in.Words("Above", chip.above, {0, 26}, Theme::Type::SmallCapitals, Ink::White);
    in.Words("Words", chip.words, {0, -18}, Theme::Type::Row, Ink::White);
    on.Press(box, [&view, name = chip.name] { view.Chip_Pressed(name); }).costs = true;
    x += kChip.x + kChipsApart;
  }
}

}  // namespace

Ref<engine::Object> QVShareView::Make() {
  return Make_Card_View<QVShareView>("Share_View", 0, [](QVShareView& view, Card& card) {
    view.Check_QVP();
    view.surface = Next_Surface;
    view.moment = *Next_Moment;
    view.opener = *Next_Opener;
    const auto arm = static_cast<std::size_t>(QVCopyArms::Share_Card(view.qvP));
    Add_Hero(view, card.on());
    Add_Bubble(view, card, Policy::ShareCard::PreviewFor(view.Composed_Text()));
    card.Blue("Share", CopyRotation::SharePrimary[arm], [&view] { view.Share_Pressed(); }).costs = true;
    Add_Chips(view, card);
    card.Choice("Later", CopyRotation::ShareLater[arm], [&view] { view.Close_View(); });
    view.Open(card);
  });
}

void QVShareView::Open(Card& panel) {
  card = panel;
  engine::Object& rain = engine::Object::Make("Particles", parent_view.ref());
  rain.add<engine::Rect>().Fill();
  particles = rain.add<Confetti>();
  panel.object().ToFront();
  After(kParticlesAfter, [this] { particles->Restart(); });
  card_opened_at = engine::Time::real_now();
  Log_Card("card_open");
}

std::string QVShareView::Composed_Text() {
  return Guard("QVShareView.Build_Card.compose", std::string(), [this]() -> std::string {
    const auto& share = qvP->qv_share_manager;
    if (!share) return "";
    if (moment) return share->Compose_Moment_Preview(opener);
    const int claimed = share->Latest_Card_Claim_Level();
    return share->Compose_Share_Text(claimed > 0, false, claimed);
  });
}

void QVShareView::Log_Card(std::string_view stage, const std::string& detail) {
  if (!qvP->qv_share_manager) return;
  using Policy::Text;
  const auto height = [](const auto& part) {
    return Policy::Fixed(part->object().template find<engine::Rect>()->size().y, 0);
  };
  const auto arm = static_cast<std::size_t>(QVCopyArms::Share_Card(qvP));
  const bool chips = Chips_Asked_For(qvP);
  qvP->qv_share_manager->Log_Share_Event(
      stage,
      "bubble='" + title->text() + "' hero=" + hero_image->object().name() + " primary='" +
          std::string(CopyRotation::SharePrimary[arm]) + "' later='" + std::string(CopyRotation::ShareLater[arm]) +
          "' card_h=" + height(card) + " bubble_h=" + height(bubble) + " row_active=" + Text(chips) +
          " copy_active=" + Text(chips) + " open_for=" + Policy::Fixed(engine::Time::real_now() - card_opened_at, 2) +
          "s reload_game_after_view=" + Text(qvP->reload_game_after_view) + (detail.empty() ? "" : " " + detail));
}

bool QVShareView::Take_Tap() {
  if (!Tap_Counts()) return false;
  qvP->Menu_Tap();
  if (!std::exchange(tap_counted, true)) QVJourneyFunnel::Share_Ask_Tapped(surface);
  return static_cast<bool>(qvP->qv_share_manager);
}

void QVShareView::Log_Path(std::string_view path) {
  if (qvP->qv_firebase_manager) qvP->qv_firebase_manager->LogFirebaseAnalyticsEventParam("share_pressed", "path", path);
}

void QVShareView::Share_Pressed() {
  if (!Take_Tap()) return;
  Log_Card("card_share_tap", "surface=" + std::string(Policy::ShareAsk::Key(surface)));
  QVShareManager& share = *qvP->qv_share_manager;
  if (moment) {
    share.Share_Moment_Card(*moment, "share_view", opener);
  } else if (!share.Share_Latest_Card("share_view")) {
    share.Share_App();
    Log_Path("direct");
  }
  Leave();
}

void QVShareView::Chip_Pressed(std::string_view chip) {
  if (!Take_Tap()) return;
  chip == "copy" ? qvP->qv_share_manager->Copy_Share_To_Clipboard() : qvP->qv_share_manager->Share_Via_Chip(chip);
  Log_Path(chip);
  Leave();
}

void QVShareView::Close_View() {
  if (!Tap_Counts()) return;
  if (qvP->qv_firebase_manager)
    qvP->qv_firebase_manager->LogFirebaseAnalyticsEvent("share_not_pressed", "share_not_pressed");
  qvP->Menu_Tap();
  Log_Card("card_not_now");
  Leave();
}

void QVShareView::Leave() {
  particles->object().set_active(false);
  Slide_Out();
}

}  // namespace QV
