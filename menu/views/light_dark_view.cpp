/*
 * Switches between light and dark from a card whose two buttons are worded after the current look.
 * Both labels start empty and Set_Words fills them from dark_mode, so it has to run again after a
 * switch that leaves the card open.
 */
#include "menu/views/light_dark_view.h"

#include "core/card.h"
#include "core/preferences.h"
#include "menu/menu_manager.h"
#include "menu/settings.h"
#include "remote/firebase_manager.h"

namespace QV {

Ref<engine::Object> QVLightDarkView::Make() {
  return Make_Card_View<QVLightDarkView>("Light_Dark_View", 18, [](QVLightDarkView& view, Card& card) {
    view.Check_QVP();
    card.Title("Light or Dark?");
    card.Badge("moon");
    card.Words("The same game by day and by night.");
    view.toggle_text =
        card.Blue("Toggle", "", [&view] { view.Toggle_Light_Dark(); }).object().find_in_children<engine::Text>();
    view.continue_text =
        card.Choice("Keep", "", [&view] { view.Close_View(); }).object().find_in_children<engine::Text>();
    view.Set_Words();
  });
}

void QVLightDarkView::Set_Words() {
  toggle_text->set_text(qvP->dark_mode ? "Light Mode" : "Dark Mode");
  continue_text->set_text(qvP->dark_mode ? "Keep Dark" : "Keep Light");
}

void QVLightDarkView::Toggle_Light_Dark() {
  if (!Tap_Counts()) return;
  // With a menu, its settings do the switch and the card stays with new words; otherwise the mode
  // is changed here and the card slides out.
  if (qvP->menu_manager) {
    qvP->menu_manager->settings->Dark_Mode_Toggle_Pressed();
    return Set_Words();
  }
  qvP->Menu_Tap();
  QVLightDarkModeController::Change_Mode(qvP, !qvP->dark_mode);
  if (qvP->qv_firebase_manager)
    qvP->qv_firebase_manager->LogFirebaseAnalyticsEvent("light_dark_pressed", "light_dark_pressed");
  Slide_Out();
}

}  // namespace QV
