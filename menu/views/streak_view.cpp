/*
 * Builds the card that tells the player about the streak, and carries out its buttons. Make lays
 * out the parts and ties them to the view, and OnEnable writes the main button's label. Title and
 * text stay empty until Set_Streak_Str fills them for the occasion, so whoever opens the card has
 * to call it. The button handlers act only when Tap_Counts allows it, and each then leaves the
 * card in its own way.
 */
#include "menu/views/streak_view.h"

#include "base/numbers.h"
#include "core/alert_view_manager.h"
#include "core/card.h"
#include "core/icons.h"
#include "core/preferences.h"
#include "engine/deferred.h"
#include "menu/menu_manager.h"
#include "menu/play.h"
#include "menu/rules/streak_texts.h"
#include "menu/views/streak_icon.h"
#include "platform/services.h"
#include "platform/share_sheet.h"
#include "remote/policy_bridge.h"
#include "social/own_promos.h"
#include "social/share_cards.h"
#include "social/share_manager.h"

namespace QV {
namespace {

using engine::Ease, engine::Tween;
using Ink = Widgets::Ink;

constexpr float kStreakRest = -40, kDisc = 340, kStreakDots = 327, kStreakNumber = 140;
constexpr float kBadgeWaits = 0.4f, kBadgeSeconds = 0.3f;

}  // namespace

Ref<engine::Object> QVStreakView::Make() {
  return Make_Card_View<QVStreakView>("Streak_View", kStreakRest, [](QVStreakView& view, Card& card) {
    view.card = card;
    view.title = card.Title("");
    engine::Object& badge = card.Picture("Badge", {kDisc, kDisc});
    view.streak_icon = badge;
    const Widgets on = card.on().Under(badge);
    on.Plate("Disc", {}, {kDisc, kDisc}, Ink::Ink);
    auto& icon = badge.add<SetStreakIcon>();
    icon.dots = on.Picture("Dots", nullptr, {}, {kStreakDots, kStreakDots}, Ink::Ground);
    auto& number = on.Words("Number", "", {}, Theme::Type::Button, Ink::Ground);
    number.style.size = kStreakNumber;
    number.style.weight = 700;
    number.style.spacing = 0;
    icon.number = number;
    view.streak_text = card.Words("");
    auto& play = card.Blue("Continue", "", [&view] { view.Continue(); });
    view.continue_label = play.object().find_in_children<engine::Text>();
    if (platform::Services::Get().share_sheet->Exists())
      card.Choice("Share", "Share", [&view] { view.Share_Streak(); }).costs = true;
    card.Choice("Calendar", "Calendar", [&view] { view.Open_Calendar(); });
  });
}

void QVStreakView::OnEnable() {
  Check_QVP();
  continue_label->set_text(MenuPlay::Promise(qvP));
}

void QVStreakView::Set_Streak_Str(std::string_view sort, bool skip) {
  const int days = qvP->play_streak;
  // Any sort other than "held" and "comeback" is treated as an ordinary day.
  const auto texts = sort == "held"       ? Policy::StreakTexts::Held(days, skip)
                     : sort == "comeback" ? Policy::StreakTexts::Comeback(skip)
                                          : Policy::StreakTexts::For(QVPolicyBridge::StreakFor(qvP), days,
                                                                     QVPromos::Unlocked("zoom"), skip);
  Write(*title, Theme::Type::Title, texts.Title);
  streak_text->set_text(texts.Words);
  card->Arrange();

  // Read after Arrange, so that it is the badge's place in the layout with the new texts. On a
  // canvas 1000 wide the badge starts 1200 to the right of it, waits 0.4 seconds and takes 0.3 to
  // arrive.
  const engine::Vec3 home = streak_icon->position();  // it rolls in once the card is there
  streak_icon->set_position(home + engine::Vec3{1.2f * engine::Screen::canvas().x, 0, 0});
  Tween::MoveLocal(streak_icon, home, kBadgeSeconds).Delay(kBadgeWaits).Ease(Ease::OutBack);
}

void QVStreakView::Continue() {
  if (!Tap_Counts()) return;
  Close_View();
  // Without a menu the tap only closes the card.
  if (const auto menu = engine::FindAny<MenuManager>()) menu->play->Play_Own_Level();
}

void QVStreakView::Share_Streak() {
  if (!Tap_Counts()) return;
  qvP->Menu_Tap();
  const auto& share = qvP->qv_share_manager;
  // If the streak's own card is not shared, the app is shared instead. Without a share manager the
  // card just closes.
  if (share && !share->Share_Card(QVShareCards::Streak_Moment(qvP), "streak_view")) share->Share_App();
  Close_View();
}

void QVStreakView::Open_Calendar() {
  if (!Tap_Counts()) return;
  qvP->Menu_Tap();
  // The function holds the manager and not this view, so it does not need the view when it runs.
  Give_Way_To([cards = qvP->qv_alert_view_manager] { cards->Show_Calendar_View(); });
}

}  // namespace QV
