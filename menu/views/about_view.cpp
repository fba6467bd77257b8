#include "menu/views/about_view.h"

#include "core/card.h"
#include "core/icons.h"
#include "core/preferences.h"
#include "engine/time.h"
#include "progress/rules/engagement.h"

namespace QV {
namespace {

constexpr engine::Vec2 kMark{300, 206};
constexpr const char* kStory =
    "Created by a small team.\nOne ring, one tap, one more try.\njj 2 keeps that and goes on from there,\nwith ten "
    "ways to "
    "play it.";

}  // namespace

Ref<engine::Object> QVAboutView::Make() {
  return Make_Card_View<QVAboutView>("About_View", 0, [](QVAboutView& view, Card& card) {
    view.Check_QVP();
    card.Title("About");
    card.on().Under(card.Picture("Mark", kMark)).Picture("Picture", Launch_Mark(), {}, kMark, Widgets::Ink::Ink);
    card.Words(Policy::StoryAge::WithOpening(kStory, Policy::StoryAge::MonthsSinceRelease(engine::Clock::Local())));
  });
}

void QVAboutView::Close_View() {
  qvP->Menu_Tap();
  Slide_Out(-2, 0.5f);
}

}  // namespace QV
