/*
 * Sets the time of the daily reminder on a clock with arrows for hours and minutes and a half-day
 * switch. Make builds the labels empty, loads the stored time if there is one, and then calls
 * Set_Text. Later changes go through Step, which moves the time and redraws the labels from it.
 * Set_Reminder stores and schedules the choice, Turn_Off_Reminder cancels the reminder, and both
 * end in Close_View unless the phone holds notifications back while setting.
 */
#include "menu/views/reminders_picker.h"

#include "base/numbers.h"
#include "core/card.h"
#include "core/icons.h"
#include "core/preferences.h"
#include "menu/menu_manager.h"
#include "menu/settings.h"
#include "remote/firebase_manager.h"
#include "social/notification_manager.h"
#include "social/reminder_record.h"

namespace QV {
namespace {

using engine::Vec2;
using Ink = Widgets::Ink;

constexpr float kDigits = 200, kHoursX = -300, kMinutesX = 8, kColonX = -146, kHalfX = 318;
constexpr float kStep = 132, kStepAway = 196, kColonDot = 26, kColonApart = 34, kHalf = 160;
constexpr Vec2 kClock{956, 2 * kStepAway + kStep};

}  // namespace

Ref<engine::Object> QVRemindersPicker::Make() {
  return Make_Card_View<QVRemindersPicker>("Reminders_Picker", 0, [](QVRemindersPicker& view, Card& card) {
    view.Check_QVP();
    card.Title("Daily Reminder");
    const Widgets on = card.on().Under(card.Picture("Clock", kClock));
    const auto column = [&](std::string_view name, float x, int step) {
      auto& digits = on.Words(name, "", {x, 0}, Theme::Type::HeroNumber);
      digits.style.size = kDigits;
      digits.style.same_width_digits = true;
      // Up adds the step and sits 196 above the digits, down subtracts it and sits 196 below; the
      // same sign turns the shared icon to 90 or -90 degrees.
      for (const int way : {1, -1}) {
        auto& disc =
            on.Disc(std::string(name) + (way > 0 ? "_Up" : "_Down"), "next", {x, kStepAway * static_cast<float>(way)},
                    kStep, [&view, step, way] { view.Step(step * way); });
        disc.object().child("Icon")->set_angle(90.0f * static_cast<float>(way));
      }
      return Ref(digits);
    };
    view.hrs_label = column("Hours", kHoursX, 60);
    view.mins_label = column("Minutes", kMinutesX, Policy::ReminderTime::Quarter);
    for (const float y : {kColonApart, -kColonApart}) on.Plate("Colon", {kColonX, y}, {kColonDot, kColonDot}, Ink::Ink);
    auto& half = on.Outline("Am_Pm", {kHalfX, 0}, {kHalf, kHalf}, Ink::Ink);
    view.am_pm_label = on.Under(half.object()).Words("Label", "", {}, Theme::Type::Button);
    on.Press(half.object(), [&view] { view.Toggle_AM_PM(); });
    auto& set = card.Blue("Set", "", [&view] { view.Set_Reminder(); });
    view.set_label = set.object().find_in_children<engine::Text>();
    if (QVReminders::Daily_On(*view.qvP)) card.Choice("Turn_Off", "Turn Off", [&view] { view.Turn_Off_Reminder(); });
    // Without a stored time the picker keeps the default of ReminderTime, and the button says "Set
    // Reminder" instead of naming a time.
    const auto before = QVReminders::Daily_Time();
    view.non_starter = !before;
    if (before) view.time = Policy::ReminderTime::Of(*before);
    view.Set_Text();
  });
}

void QVRemindersPicker::Set_Text() {
  hrs_label->set_text(Policy::Text(time.Hour()));
  mins_label->set_text(time.MinuteText());
  am_pm_label->set_text(time.AmPm());
  set_label->set_text(non_starter ? "Set Reminder" : "Set " + time.Text());
  // Where the phone holds reminders back, it leads to the phone's settings.
  set_label->object().find_in_parents<engine::Button>()->costs = !qvP->device_push_state;
}

void QVRemindersPicker::Step(int minutes) {
  qvP->Menu_Tap();
  time.Step(minutes);
  Set_Text();
}

// Half a day is 720 minutes, so 9:15 AM becomes 9:15 PM by the same path as the arrows.
void QVRemindersPicker::Toggle_AM_PM() { Step(12 * 60); }

void QVRemindersPicker::Set_Reminder() {
  qvP->Menu_Tap();
  const auto chosen = time.Chosen();
  // Time and wish are recorded before the permission test, so they are not skipped when the player
  // is sent to the phone's settings. In that case nothing is scheduled here and the card stays
  // open.
  QVReminders::Choose_Time(chosen);
  QVReminders::Wish_For();
  QVNotificationManager& reminders = *qvP->qv_notification_manager;
  if (!qvP->device_push_state) return reminders.Open_Device_Settings();
  reminders.Set_Daily_Reminder(chosen.hour, chosen.minute, true);
  if (qvP->qv_firebase_manager) qvP->qv_firebase_manager->LogFirebaseAnalyticsEvent("reminders_set", "reminders_set");
  Close_View();
}

void QVRemindersPicker::Turn_Off_Reminder() {
  qvP->qv_notification_manager->Cancel_Daily_Reminder_Notif();
  if (qvP->menu_manager) qvP->menu_manager->settings->Reminders_Turned_Off();
  Close_View();
}

void QVRemindersPicker::Close_View() {
  qvP->Menu_Tap();
  // Refreshed on closing, after the reminder was set or cancelled, so that the settings button can
  // follow the new state.
  if (qvP->menu_manager) qvP->menu_manager->settings->Set_Reminders_Button_State();
  Slide_Out(-2, 0.5f);
}

}  // namespace QV
