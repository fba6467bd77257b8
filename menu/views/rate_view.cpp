/*
 * Asks for a rating with one of several sets of words. Rating and putting off are separate ways
 * out: Rate_Pressed hands over to the rate manager and slides the card away, while Close_View logs
 * the refusal and shows the notice at the menu's button.
 */
#include "menu/views/rate_view.h"

#include "core/card.h"
#include "core/preferences.h"
#include "engine/device.h"
#include "menu/menu_manager.h"
#include "menu/social_buttons.h"
#include "remote/firebase_manager.h"
#include "social/copy_arms.h"
#include "social/rate_manager.h"
#include "social/rules/copy_rotation.h"

namespace QV {
namespace {

constexpr float kRateRest = 18;

void Log(const Ref<QVPreferences>& state, std::string_view event) {
  if (state->qv_firebase_manager) state->qv_firebase_manager->LogFirebaseAnalyticsEvent(event, event);
}

}  // namespace

Ref<engine::Object> QVRateView::Make() {
  return Make_Card_View<QVRateView>("Rate_View", kRateRest, [](QVRateView& view, Card& card) {
    view.Check_QVP();
    using Copy = Policy::CopyRotation;
    // One index picks the title, the body and both button texts, so the four belong together; the
    // platform has a say in it.
    const auto arm =
        static_cast<std::size_t>(Copy::RateCopyIndex(QVCopyArms::Rate(view.qvP), engine::Device::Get().android()));
    card.Title(Copy::RateTitle[arm]);
    card.Badge("star");
    card.Words(Copy::RateBody[arm]);
    card.Blue("Rate", Copy::RateButton[arm], [&view] { view.Rate_Pressed(); }).costs = true;
    card.Choice("Later", Copy::RateDismiss[arm], [&view] { view.Close_View(); });
  });
}

void QVRateView::Rate_Pressed() {
  if (!Tap_Counts()) return;
  qvP->Menu_Tap();
  if (qvP->qv_rate_manager) qvP->qv_rate_manager->Rate_App(false);
  Log(qvP, "rate_pressed");
  Log(qvP, "rate_selection_pressed");
  // Not Close_View, which would log rate_not_pressed and show the menu's notice as well.
  Slide_Out();
}

// What is put off waits at the menu's own button.
void QVRateView::Close_View() {
  if (!Tap_Counts()) return;
  Log(qvP, "rate_not_pressed");
  if (const auto& menu = qvP->menu_manager) menu->Set_Nav_Visible(menu->social->rate_promo_notif, true);
  CardView::Close_View();
}

}  // namespace QV
