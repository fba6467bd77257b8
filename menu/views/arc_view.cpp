#include "menu/views/arc_view.h"

#include <algorithm>

#include "base/numbers.h"
#include "core/card.h"
#include "core/icons.h"
#include "core/medal_pictures.h"
#include "core/preferences.h"
#include "engine/deferred.h"
#include "journal/journey_funnel.h"
#include "menu/medals.h"
#include "menu/menu_manager.h"
#include "menu/play.h"
#include "platform/games.h"
#include "platform/services.h"
#include "progress/phoenix.h"
#include "progress/rules/medals.h"

namespace QV {
namespace {

using engine::Align, engine::Vec2;
using Ink = Widgets::Ink;
using Policy::ArcScreen, Policy::MedalArc, Policy::Text;
using Theme::Type;

constexpr float kRow = 96, kWindow = 1296, kFade = 144, kWide = 956, kMedal = 76, kNameIn = 112, kDateDown = 20;
constexpr float kLocked = 0.35f, kLockedName = 0.66f;

void Add_Row(QVArcView& view, const Widgets& list, int medal, std::string_view date) {
  const auto& state = view.qvP;
  const int boundary = MedalArc::Boundaries[medal];
  const bool locked = ArcScreen::RowStateFor(medal, state->current_level) == "locked";
  engine::Object& row = list.Box("Arc_" + Text(medal), {}, {kWide, kRow});
  const Widgets on = list.Under(row);
  auto& picture = on.Picture("Icon", locked ? Draw_Locked_Medal(medal) : state->Medal_Image(medal),
                             {(kMedal - kWide) / 2, 0}, {kMedal, kMedal}, locked ? Ink::Ink : Ink::White);
  picture.tint.a = locked ? kLocked : 1;
  auto& name =
      on.Words("Name", MedalArc::Names[medal], {kNameIn - kWide / 2, 0}, Type::Row, Ink::Ink, locked ? kLockedName : 1);
  name.style.align = Align::Left;
  const auto at_right = [&](std::string_view what, std::string_view words, float y, float size, Ink ink, float alpha) {
    auto& text = on.Words(what, words, {kWide / 2, y}, Type::Row, ink, alpha);
    text.style.size = size;
    text.style.align = Align::Right;
  };
  at_right("Level", "Level " + Text(QVPhoenix::Shown_Level(state, boundary)), date.empty() ? 0 : kDateDown, 40,
           locked ? Ink::Ink : Ink::Blue, locked ? kLocked : 1);
  if (!date.empty()) at_right("Date", date, -kDateDown, 24, Ink::Ink, Theme::kSecondText);
  if (!locked) on.Press(row, [&view, boundary] { view.Row_Tapped(boundary); });
}

std::string Summary(const Ref<QVPreferences>& state, int medals) {
  if (medals < 1)
    return "Reach level " + Text(QVPhoenix::Shown_Level(state, MedalArc::Boundaries[0])) + " for your first medal.";
  return Text(medals) + (medals == 1 ? " medal earned." : " medals earned.");
}

}  // namespace

Ref<engine::Object> QVArcView::Make() {
  return Make_Card_View<QVArcView>("Arc_View", 0, [](QVArcView& view, Card& card) {
    view.Check_QVP();
    const int level = view.qvP->current_level;
    card.Title("Medals");
    card.Caption(Summary(view.qvP, MedalArc::EarnedCount(level)));
    engine::Object& window = card.Picture("Medals", {kWide, kWindow});
    engine::Object& list = card.on().Under(window).Hanging("List", {kWide, kRow});
    list.add<engine::List>().bottom = kFade;
    auto& scroll = window.add<engine::ScrollView>();
    scroll.content = list;
    scroll.fade = kFade;
    const auto dates = QVJourneyFunnel::Medal_Dates(view.qvP);
    for (int medal = 0; medal < MedalArc::ReachableCount(); ++medal) {
      const int boundary = MedalArc::Boundaries[medal];
      const auto reached = level >= boundary ? dates.find(boundary) : dates.end();
      Add_Row(view, card.on().Under(list), medal,
              reached == dates.end() ? "" : Policy::MedalDates::DisplayFor(reached->second));
    }
    card.Blue("Continue", "Continue", [&view] { view.Close_View(); });
    if (platform::Services::Get().games->Exists())
      card.Choice("Achievements", "Achievements", [&view] { view.Achievements_Pressed(); }).costs = true;
  });
}

void QVArcView::Row_Tapped(int level) {
  const auto menu = engine::FindAny<MenuManager>();
  if (!Tap_Counts() || !menu || !ArcScreen::MayOpenLevel(level, qvP->current_level, qvP->last_level)) return;
  qvP->Menu_Tap();
  Give_Way_To([menu, level] { menu->play->Start_Victory_Lap(level); });
}

void QVArcView::Achievements_Pressed() {
  if (const auto menu = engine::FindAny<MenuManager>(); menu && Tap_Counts()) menu->medals->Achievements_Pressed();
}

}  // namespace QV
