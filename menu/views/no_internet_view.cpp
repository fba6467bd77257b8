/*
 * Tells the player that a connection is missing and lets them try again; a retry asks for a
 * reachability check, logs the press and closes the card only if the device reports a network.
 */
#include "menu/views/no_internet_view.h"

#include "core/card.h"
#include "core/connectivity.h"
#include "core/preferences.h"
#include "engine/device.h"
#include "remote/firebase_manager.h"

namespace QV {

Ref<engine::Object> QVNoInternetView::Make() {
  return Make_Card_View<QVNoInternetView>("No_Internet_View", 0, [](QVNoInternetView& view, Card& card) {
    view.Check_QVP();
    card.Title("No Connection");
    card.Words("This needs the internet.\nYour levels don't.");
    card.Blue("Retry", "Try Again", [&view] { view.Retry_Connection(); });
  });
}

void QVNoInternetView::Retry_Connection() {
  if (!Tap_Counts()) return;
  qvP->Debug("NoInternetView - Retry_Connection()");
  qvP->Menu_Tap();
  if (qvP->qv_connectivity) qvP->qv_connectivity->CheckReachabilityOnInterval();
  if (qvP->qv_firebase_manager)
    qvP->qv_firebase_manager->LogFirebaseAnalyticsEvent("connection_retry_pressed", "connection_retry_pressed");
  // Read from the device itself, not from a result of the check above; without a network the card
  // stays open.
  if (engine::Device::Get().network) Slide_Out();
}

}  // namespace QV
