#include "menu/menu_room.h"

#include "base/date_stamps.h"
#include "base/numbers.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/secure_prefs.h"
#include "engine/guard.h"
#include "policy/rules/simple_surfaces.h"
#include "progress/journey_day_state.h"
#include "progress/play_time_manager.h"
#include "remote/experiment_arms.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"

namespace QV {

using engine::Guard, Policy::DateStamps, Policy::SimpleSurfaces, Policy::Text;

void MenuComponent::Log_Failure(std::string_view what, std::string_view why) const {
  qvP->Debug("MenuManager - " + std::string(what) + " Exception: " + std::string(why));
}

void MenuComponent::Log_Screen(std::string_view name) {
  if (qvP->qv_firebase_manager) qvP->qv_firebase_manager->Log_Screen_View(name, name);
}

void MenuComponent::Log_Event(std::string_view name) {
  if (qvP->qv_firebase_manager) qvP->qv_firebase_manager->LogFirebaseAnalyticsEvent(name, name);
}

void MenuComponent::Log_Event_Param(std::string_view name, std::string_view what, std::string_view text) {
  if (qvP->qv_firebase_manager) qvP->qv_firebase_manager->LogFirebaseAnalyticsEventParam(name, what, text);
}

void MenuComponent::Log_Event_Value(std::string_view name, std::string_view what, double value) {
  if (qvP->qv_firebase_manager) qvP->qv_firebase_manager->LogFirebaseAnalyticsEventValue(name, what, value);
}

void MenuComponent::Set_Nav_Visible(const Ref<engine::Object>& object, bool visible) {
  if (object && object->active_self() != visible) object->set_active(visible);
}

bool MenuComponent::Simple_Suppresses(std::string_view surface) {
  return Guard("MenuManager.Simple_Suppresses", false, [&] {
    const int day = QVJourneyDayState::Days_Played_Index(qvP);
    if (!SimpleSurfaces::Suppressed(surface, QVExperiments::Simple_Mode(qvP),
                                    QVPolicyBridge::CoreFor<Policy::SurfacesCore>(qvP), day))
      return false;
    QVTestLog::Line("SIMPLE", "suppressed " + std::string(surface) + " day_index=" + Text(day));
    return true;
  });
}

bool MenuComponent::Simple_Held_For_Reveal(std::string_view surface) {
  return Guard("MenuManager.Simple_Held_For_Reveal", false, [&] {
    return !QVJourneyDayState::Active() &&
           SimpleSurfaces::HeldForReveal(surface, QVExperiments::Simple_Mode(qvP),
                                         QVPolicyBridge::CoreFor<Policy::SurfacesCore>(qvP),
                                         QVJourneyDayState::Days_Played_Index(qvP));
  });
}

void MenuComponent::Answer_Opener(std::string_view event) {
  Check_QVP();
  qvP->Menu_Tap();
  Log_Event(event);
  Reset_Idle_Time();
}

bool MenuComponent::Tap_Counts() const { return qvP->Tap_Is_Of_Menu(); }

void MenuComponent::Reset_Idle_Time() {
  if (qvP->qv_play_time_manager) qvP->qv_play_time_manager->idle_menu_time = 0;
}

bool MenuComponent::Take_Tap() {
  Check_QVP();
  if (!Tap_Counts()) return false;
  qvP->Menu_Tap();
  Reset_Idle_Time();
  return true;
}

}  // namespace QV
