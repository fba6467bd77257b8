#include "menu/arrival_cards.h"

#include <algorithm>
#include <utility>

#include "ads/advertising_manager.h"
#include "core/alert_view_manager.h"
#include "core/preferences.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "menu/launch_logo.h"
#include "menu/menu_manager.h"
#include "menu/settings.h"
#include "menu/stage.h"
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
  const bool waits = std::ranges::any_of(due, [](const Due& one) { return one.card; });
  return waits || (qvP->qv_alert_view_manager && qvP->qv_alert_view_manager->Modal_Card_Showing());
}

// --- the queue

bool ArrivalCards::Greet(int card, Step show, Step shown) {
  if (!Claim_Launch_Card(card)) return false;
  Come_Up(std::move(show), std::move(shown));
  return true;
}

void ArrivalCards::Come_Up(Step show, Step shown) {
  due.push_back({std::move(show), std::move(shown), true});
  Let_Next_Come();
}

void ArrivalCards::Tell(std::string words, float seconds, Step shown) {
  const auto show = [alerts = qvP->qv_alert_view_manager, words = std::move(words), seconds] {
    seconds > 0 ? alerts->Show_Toast(words, seconds) : alerts->Show_Toast(words);
  };
  due.push_back({show, std::move(shown), false});
  Let_Next_Come();
}

void ArrivalCards::Ask_Then(Step ask) {
  due.push_back({std::move(ask), {}, false});
  Let_Next_Come();
}

void ArrivalCards::Wait(float seconds) { next_at = engine::Time::now() + seconds; }

bool ArrivalCards::Clear() const {
  const auto& ads = qvP->qv_advertising_manager;
  return menu->stage->Now().cards && engine::Time::now() >= next_at &&
         !menu->settings->nav_menu_cluster->active_self() && !QVLaunchLogo::Active() && !(ads && ads->Covered()) &&
         !qvP->isReloading() && !qvP->qv_alert_view_manager->Card_Is_Showing() &&
         !qvP->qv_alert_view_manager->What_Stands();
}

void ArrivalCards::Let_Next_Come() {
  if (due.empty() || !Clear()) return;
  const Due next = std::move(due.front());
  due.erase(due.begin());
  Guard("MenuManager.Come_Up", [&] {
    next.show();
    if (!next.shown) return;
    qvP->qv_alert_view_manager->When_Seen([self = Ref(this), shown = next.shown] {
      if (self) shown();
    });
  });
}

}  // namespace QV
