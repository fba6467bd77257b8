#include "menu/views/ceremony_view.h"

#include <utility>

#include "base/numbers.h"
#include "core/card.h"
#include "core/preferences.h"
#include "engine/deferred.h"
#include "journal/journey_funnel.h"
#include "menu/menu_manager.h"
#include "menu/play.h"
#include "progress/phoenix.h"
#include "progress/rules/medals.h"
#include "social/share_cards.h"
#include "social/share_manager.h"

namespace QV {
namespace {

constexpr float kMedalWon = 400, kShareDelay = 0.45f;
constexpr int kCeremonyAsk = 3;

}  // namespace

Ref<engine::Object> QVCeremonyView::Make() {
  return Make_Card_View<QVCeremonyView>("Ceremony_View", 0, [](QVCeremonyView& view, Card& card) {
    view.card = card;
    view.title = card.Title("");
    engine::Object& picture = card.Picture("Medal", {kMedalWon, kMedalWon});
    view.medal_image =
        card.on().Under(picture).Picture("Picture", nullptr, {}, {kMedalWon, kMedalWon}, Widgets::Ink::White);
    view.descr = card.Words("");
    auto& share = card.Pill("Share", "Share", [&view] { view.Share_Pressed(); });
    share.costs = true;
    view.share_button = share.object();
    auto& play = card.Blue("Continue", "", [&view] { view.Continue(); });
    view.continue_label = play.object().find_in_children<engine::Text>();
  });
}

void QVCeremonyView::Setup(int medal_level, bool offer_share, std::string_view line) {
  Check_QVP();
  using Policy::MedalArc, Policy::Text;
  const std::string name(MedalArc::NameFor(medal_level));
  const std::string level = "Level " + Text(QVPhoenix::Shown_Level(qvP, medal_level)) + ". ";
  Write(*title, Theme::Type::Title, Policy::MedalLabel::Earned(medal_level));
  descr->set_text(!line.empty()  ? std::string(line)
                  : name.empty() ? level + "Your first medal."
                                 : level + name + " is yours.");
  continue_label->set_text(MenuPlay::Promise(qvP));
  medal_image->picture = qvP->Medal_Image(MedalArc::ArcIndexFor(medal_level));
  share_button->set_active(offer_share);
  card->Arrange();
}

void QVCeremonyView::Continue() {
  if (!Tap_Counts()) return;
  Close_View();
  if (const auto menu = engine::FindAny<MenuManager>()) menu->play->Play_Own_Level();
}

void QVCeremonyView::Share_Pressed() {
  if (!Tap_Counts()) return;
  qvP->Menu_Tap();
  if (!std::exchange(share_tap_counted, true)) QVJourneyFunnel::Share_Ask_Tapped(kCeremonyAsk);
  if (const auto& share = qvP->qv_share_manager)
    share->Share_Card_After(QVShareCards::Medal_Moment(qvP), kShareDelay, "ceremony",
                            [share = share] { share->Share_Medal(0); });
  Slide_Out();
}

}  // namespace QV
