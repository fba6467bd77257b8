/*
 * Offers a daily reminder with one of three texts drawn at random. The drawn index stays in
 * random_index and goes along with the analytics, so that answers can be told apart by text.
 * Turning on needs the notification permission: with it the reminder is turned on and the card is
 * told to close, without it the phone's settings open and the card waits.
 */
#include "menu/views/reminders_view.h"

#include "base/numbers.h"
#include "core/card.h"
#include "core/preferences.h"
#include "engine/time.h"
#include "remote/firebase_manager.h"
#include "social/notification_manager.h"
#include "social/reminder_record.h"

namespace QV {
namespace {

constexpr float kRemindersRest = 30;
constexpr struct {
  const char *title, *words;
} kCopies[] = {{"Keep Your\nStreak Going!", "Get a quick daily nudge.\nNever miss a day."},
               {"Don't Lose\nYour Streak!", "Don't miss a day.\nGet a quick nudge."},
               {"Stay On\nA Roll!", "Get a quick nudge.\nDon't miss a day."}};

}  // namespace

Ref<engine::Object> QVRemindersView::Make() {
  return Make_Card_View<QVRemindersView>("QV_Reminders_View", kRemindersRest, [](QVRemindersView& view, Card& card) {
    view.Check_QVP();
    view.random_index = engine::Random::Range(0, 3);
    const auto& copy = kCopies[view.random_index];
    card.Title(copy.title);
    card.Badge("bell");
    card.Words(copy.words);
    card.Blue("Turn_On", "Turn On", [&view] { view.Reminders_Pressed(); }).costs = true;
    card.Choice("Later", "Not now", [&view] { view.Close_View(); });
  });
}

void QVRemindersView::Reminders_Pressed() {
  if (!Tap_Counts()) return;
  qvP->Menu_Tap();
  QVNotificationManager& reminders = *qvP->qv_notification_manager;
  if (qvP->qv_firebase_manager)
    qvP->qv_firebase_manager->LogFirebaseAnalyticsEventValue("reminders_selected", "variant", random_index);
  // Stored before the permission test, so the wish is not lost when the player has to go to the
  // phone's settings first.
  QVReminders::Wish_For();
  if (!reminders.Check_Push_State(false)) {  // stays until the player is back from there
    qvP->went_to_notif_device_settings = true;
    return reminders.Open_Device_Settings();
  }
  reminders.Turn_On_Daily_Reminder();
  Close_View(false);
}

void QVRemindersView::Close_View(bool log) {
  if (!Tap_Counts()) return;
  if (log) {
    qvP->Menu_Tap();
    // Closing with text 2 logs two events: reminders_close_selected, shared by the three texts,
    // and reminders_close_selected_2 for that text alone.
    const std::string with_copy = "reminders_close_selected_" + Policy::Text(random_index);
    if (const auto& analytics = qvP->qv_firebase_manager)
      for (const std::string& name : {std::string("reminders_close_selected"), with_copy})
        analytics->LogFirebaseAnalyticsEvent(name, name);
  }
  Slide_Out();
}

}  // namespace QV
