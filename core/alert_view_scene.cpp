// How alerts look.
#include "core/alert_view.h"
#include "core/card.h"
#include "core/icons.h"
#include "core/passing_words.h"
#include "core/preferences.h"
#include "core/progress_sweep.h"
#include "engine/deferred.h"

namespace QV {
namespace {

using engine::Vec2;
using Ink = Widgets::Ink;
using Theme::Type;

constexpr Vec2 kHero{300, 206}, kButton{956, 160};
constexpr float kWords = 956;
constexpr float kToastCorner = 86;  // round ends up to two lines
constexpr Vec2 kPill{620, 196}, kBar{420, 8};
// Both are distances from the pill's middle, on opposite sides of it. Of the 98 units on each
// side, the bar, 8 high, reaches to 44 + 4 = 48.
constexpr float kPillWords = 26, kBarDown = 44;

// Card and InfoCard share the default, so a new kind without a case of its own would stand among
// the cards.
engine::Stack Place_Of(AlertKind kind) {
  switch (kind) {
    case AlertKind::Toast:
      return engine::Stack::Toast;
    case AlertKind::ProgressHud:
      return engine::Stack::Overlay;
    default:
      return engine::Stack::AlertCard;
  }
}

// The object must already have a Rect; the result of find is used unchecked.
void Fill(engine::Object& object) { object.find<engine::Rect>()->Fill(); }

// Builds the card with empty texts; Create_Alert_View hands the words to Enter_Card once Make has
// returned. The button callbacks keep a reference to the view, which sits on the root object above
// these buttons.
void Build_Card(QVAlertView& view, const Widgets& all) {
  engine::Object& scrim = Card_Scrim(all).object();
  view.background = scrim;
  view.scrim_group = scrim.add<engine::Group>();
  // This button fills the whole scrim and is made before the card, so the card lies over it and
  // only a touch beside the card closes the alert. The close disc and the secondary button end in
  // Close_View too; the primary one alone goes to Action_Pressed.
  engine::Object& outside = all.Under(scrim).Box("Dismiss", {}, {});
  Fill(outside);
  outside.add<engine::Button>().on_click = [&view] { view.Close_View(); };
  view.dismiss_button = outside;

  engine::Object& moving = all.Box("Card", {}, {});
  engine::Object& panel = Card_Panel(all.Under(moving), {}, 0).object();
  const Widgets on = all.Below(panel);
  view.alert_view_card = moving;
  view.card = panel;
  view.close_button = Close_Disc(on, [&view] { view.Close_View(); }).object();
  view.hero_image = on.Picture("Hero", Launch_Mark(), {}, kHero, Ink::Ink).object();
  view.title = on.Words("Title", "", {}, Type::Title, Ink::Ink, 1, kWords);
  view.description = on.Words("Description", "", {}, Type::Text, Ink::Ink, Theme::kCardText, kWords);
  view.primary_button = on.Blue("Primary", "", {}, kButton, [&view] { view.Action_Pressed(); }).object();
  // The label is looked up among the button's children, so it has to be fetched after Blue has
  // built the button. The secondary label is found in the same way.
  view.close_text = view.primary_button->find_in_children<engine::Text>();
  view.secondary_button = on.Plain("Secondary", "", {}, [&view] { view.Close_View(); }).object();
  view.secondary_label = view.secondary_button->find_in_children<engine::Text>();
}

// Nests the toast: the scrim fills the screen, toast_place stands in it, and the body with its
// text stands in toast_place. The inks given to the plates are replaced by theme colours right
// after.
void Build_Toast(QVAlertView& view, const Widgets& all) {
  auto& scrim = all.Plate("Toast", {}, {}, Ink::White, 1, 0);
  Fill(scrim.object());
  scrim.colour = Theme::kToastScrim;
  view.in_game_hud_view = scrim;
  view.toast_place = PassingWords::Make(all.Below(scrim.object()));
  const Widgets on = all.Under(view.toast_place->object());
  auto& body = on.Plate("Toast_Body", {}, {}, Ink::White, 1, kToastCorner);
  body.colour = Theme::kToast;
  view.in_game_hud = body.object();
  // The group is on the body, not on the scrim around it, so it acts on the toast and its text
  // alone.
  view.in_game_hud_group = body.object().add<engine::Group>();
  view.in_game_hud_label = on.Under(body.object()).Words("Toast_Text", "", {}, Type::Row, Ink::White);
}

// Builds the waiting overlay. Unlike the toast, its pill and text take their colours from the
// theme that dark selects.
void Build_Progress(QVAlertView& view, const Widgets& all, bool dark) {
  const auto& theme = Theme::Of(dark);
  engine::Object& overlay = all.Box("Progress", {}, {});
  Fill(overlay);
  view.progress_HUD = overlay;
  auto& scrim = all.Under(overlay).Plate("Progress_Scrim", {}, {}, Ink::White, 1, 0);
  Fill(scrim.object());
  // Touches end here, so that nothing under the overlay can be pressed while it stands.
  scrim.catches_touches = true;
  scrim.object().add<PopBackgroundSet>();
  view.progress_scrim = scrim;

  auto& pill = all.Under(overlay).Plate("Progress_Pill", {}, kPill, Ink::White);
  pill.colour = theme.pill;
  view.progress_HUD_View = pill.object();
  const Widgets on = all.Under(pill.object());
  auto& words = on.Words("Progress_Text", "", {0, kPillWords}, Type::Row, Ink::White);
  words.colour = theme.pill_text;
  view.progress_label = words;
  // The track has the same place and size as the bar and is made first, so the bar is drawn over
  // it. It is the text colour at the lower alpha kTrack.
  on.Plate("Track", {0, -kBarDown}, kBar, Ink::White).colour = theme.pill_text.WithAlpha(Theme::kTrack);
  auto& bar = on.Plate("Bar", {0, -kBarDown}, kBar, Ink::White);
  bar.colour = theme.pill_text;
  bar.object().add<AnimateProgressHUD>().loading_image = bar;
}

}  // namespace

// Builds all three looks whatever the kind, so that the view's references are filled in each case,
// and then switches on the one that fits. The name becomes the name of the root object, by which
// Create_Alert_View and Destroy_Alert_View recognise what is in the slot.
QVAlertView& QVAlertView::Make(AlertKind kind, std::string_view name) {
  engine::Object& root = engine::Object::Build(name, {}, [&](engine::Object& o) {
    o.add<engine::Canvas>(Place_Of(kind));
    auto& look = o.add<QVLightDarkModeController>();
    auto& view = o.add<QVAlertView>();
    // Has to come before Build_Progress, whose arguments read qvP->dark_mode.
    view.Check_QVP();
    view.kind = kind;
    view.touches = o.add<engine::Group>();
    const Widgets all(o, look);
    Build_Card(view, all);
    Build_Toast(view, all);
    Build_Progress(view, all, view.qvP->dark_mode);
    const bool card = kind == AlertKind::Card || kind == AlertKind::InfoCard;
    // A card needs both its background and its panel; the other kinds have one root each.
    // QVAlertViewManager::Card_Scrim relies on the background being off for them.
    view.background->set_active(card);
    view.alert_view_card->set_active(card);
    view.in_game_hud_view->object().set_active(kind == AlertKind::Toast);
    view.progress_HUD->set_active(kind == AlertKind::ProgressHud);
  });
  engine::ExemptFromCancelAll(root);  // a scene change or collision must not leave it half-way out
  return *root.find<QVAlertView>();
}

}  // namespace QV
