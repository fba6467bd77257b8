#include "menu/arrival_cards.h"

#include "core/alert_view_manager.h"
#include "core/preferences.h"
#include "engine/guard.h"
#include "menu/menu_manager.h"
#include "progress/rules/launch_cards.h"
#include "remote/firebase_manager.h"

namespace QV {

using engine::Guard, Policy::LaunchCards;

bool ArrivalCards::Launch_Card_Free(int card) {
  return !(LaunchCards::Deferrable(card) && Modal_Card_Showing()) && LaunchCards::MayShow(launch_card_holder, card);
}

bool ArrivalCards::Claim_Launch_Card(int card) {
  return Guard("MenuManager.Claim_Launch_Card", true, [&] {
    if (Launch_Card_Free(card)) return launch_card_holder = card, true;
    if (qvP && qvP->qv_firebase_manager)
      qvP->qv_firebase_manager->LogFirebaseAnalyticsEventParam("launch_card_deferred", "card",
                                                               LaunchCards::NameFor(card));
    return false;
  });
}

bool ArrivalCards::Arrival_Free_For(int card) {
  return Guard("MenuManager.Arrival_Free_For", false, [&] { return Launch_Card_Free(card); });
}

bool ArrivalCards::Modal_Card_Showing() {
  return qvP && qvP->qv_alert_view_manager && qvP->qv_alert_view_manager->Modal_Card_Showing();
}

}  // namespace QV
