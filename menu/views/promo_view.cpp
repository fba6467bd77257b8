/*
 * Shows a promotion from the remote configuration and carries out its action, and also runs the
 * menu's promo button. The card copies type and address when it is built, and the button copies
 * its own address when it is enabled, so a press acts on those copies and not on a configuration
 * that changed since. The card picks its action by type, the button by comparing its address with
 * two internal ones.
 */
#include "menu/views/promo_view.h"

#include "core/card.h"
#include "core/links.h"
#include "core/preferences.h"
#include "menu/menu_manager.h"
#include "menu/social_buttons.h"
#include "remote/firebase_manager.h"
#include "social/rate_manager.h"
#include "social/share_cards.h"
#include "social/share_manager.h"

namespace QV {
namespace {

constexpr float kShareAfter = 0.45f;  // when the card has left

}  // namespace

Ref<engine::Object> QVPromoView::Make() {
  return Make_Card_View<QVPromoView>("Promo_View", 0, [](QVPromoView& view, Card& card) {
    view.Check_QVP();
    const auto& remote = *view.qvP->qv_firebase_manager;
    view.promo_type = remote.promo_type;
    view.promo_url = remote.promo_URL;
    card.Title(remote.promo_title);
    card.Words(remote.promo_description);
    card.Blue("Promo", remote.promo_close_text.empty() ? "Continue" : remote.promo_close_text,
              [&view] { view.Promo_Pressed(); })
        .costs = true;
  });
}

// The scene change returns early and destroys the parent view; the other types go on to
// Close_View, which slides the card out.
void QVPromoView::Promo_Pressed() {
  if (promo_type == "promo_jj_plus") {
    qvP->Menu_Tap();
    qvP->LoadNextSceneAsync("Dudi");
    return parent_view->Destroy();
  }
  if (promo_type == "promo_share") Share();
  if (promo_type == "promo_rate" && qvP->qv_rate_manager) qvP->qv_rate_manager->Rate_App(false);
  if (promo_type == "promo_url") Open_Link(promo_url);
  Close_View();
}

void QVPromoView::Share() {
  // The callback keeps its own copy of share, as the name here is only a reference into the
  // preferences.
  if (const auto& share = qvP->qv_share_manager)
    share->Share_Card_After(QVShareCards::Medal_Moment(qvP), kShareAfter, "promo",
                            [share = share] { share->Share_Medal(0); });
}

void QVPromoView::Close_View() {
  qvP->Menu_Tap();
  Slide_Out();
}

void PromoButtonController::Set_Promo_Info() {
  Check_QVP();
  if (!qvP->qv_firebase_manager) return;
  qvP->promo_button_cycle = 1;
  promo_url = qvP->qv_firebase_manager->promo_button_url;
}

void PromoButtonController::Promo_Button_Pressed() {
  qvP->Menu_Tap();
  if (promo_url == "internal:promo_share_app")
    qvP->menu_manager->social->Share_Pressed();
  else if (promo_url == "internal:promo_rate_app")
    qvP->menu_manager->social->Rate_Pressed();
  else
    Open_Link(promo_url);
  qvP->qv_firebase_manager->LogFirebaseAnalyticsEvent("promo_button_pressed", "promo_button_pressed");
}

}  // namespace QV
