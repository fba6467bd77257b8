// What the phone's services change in the menu, when it is there.
#include "core/preferences.h"
#include "engine/object.h"
#include "menu/menu_manager.h"
#include "menu/settings.h"
#include "menu/social_buttons.h"
#include "menu/streak.h"
#include "menu/views/reminders_view.h"
#include "social/google_play_services.h"
#include "social/notification_manager.h"

namespace QV {

void QVNotificationManager::Show_In_Menu() {
  if (qvP->menu_manager) qvP->menu_manager->settings->Set_Reminders_Button_State();
}

void QVNotificationManager::Close_Reminders_Card() {
  if (const auto card = engine::FindAny<QVRemindersView>()) card->Close_View(false);
}

// The tap promised it, and the game may have waited in the menu since yesterday.
void QVNotificationManager::Keep_Streak() {
  const auto& menu = qvP->menu_manager;
  if (!menu || menu->streak->Has_Extended_Streak_Today()) return;
  menu->streak->Check_Streak();
  menu->streak->Check_Streak_Repair_Offer();
}

void QVGooglePlayServices::Show_Rank(bool new_rank) {
  if (qvP->menu_manager) qvP->menu_manager->social->Set_Scores_Rank(new_rank);
}

void QVGooglePlayServices::Show_Restored_Level() {
  if (qvP->menu_manager) qvP->menu_manager->Initial_States();
}

}  // namespace QV
