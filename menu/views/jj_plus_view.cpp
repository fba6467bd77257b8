#include "menu/views/jj_plus_view.h"

#include "core/card.h"
#include "core/preferences.h"
#include "remote/firebase_manager.h"

namespace QV {

Ref<engine::Object> QVJjPlusView::Make() {
  return Make_Card_View<QVJjPlusView>("Jj_Plus_View", 18, [](QVJjPlusView& view, Card& card) {
    view.Check_QVP();
    card.Title("How Far Can You Go?");
    card.Badge("rounds");
    card.Words("Pass as many rounds as you can,\neach on another level.");
    card.Blue("Play", "Play Rounds", [&view] { view.Play_JJ_Plus_Pressed(); });
    card.Choice("Later", "Not now", [&view] { view.Close_View(); });
  });
}

// The card goes with the scene.
void QVJjPlusView::Play_JJ_Plus_Pressed() {
  if (!Tap_Counts()) return;
  qvP->Debug("QVJjPlusView - Play_JJ_Plus_Pressed");
  qvP->Menu_Tap();
  if (qvP->qv_firebase_manager)
    qvP->qv_firebase_manager->LogFirebaseAnalyticsEvent("jj_plus_pressed", "jj_plus_pressed");
  qvP->reload_game_after_view = false;
  qvP->LoadNextSceneAsync("Dudi");
}

}  // namespace QV
