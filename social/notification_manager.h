#pragma once
#include <string_view>

#include "core/component.h"

namespace QV {

// The game's local reminders and the permission to show them. Without a notification service none is ever scheduled.
class QVNotificationManager final : public QVComponent {
 public:
  using State = const Ref<QVPreferences>&;

  // --- permission
  bool Android_Has_Notification_Permission();
  void Android_Request();
  bool Check_Push_State(bool update_ui_after);  // whether the device lets the game notify
  void Open_Device_Settings();
  static bool Ask_At_Launch(State state);
  static bool Soft_Card_Allowed(State state);
  static bool Reminders_Card_Allowed(State state);

  // --- daily reminder
  void Set_Daily_Reminder(int hour, int minute, bool show_alert, std::string_view title = "",
                          std::string_view body = "");  // empty: its own words
  void Mark_Daily_Reminder_On(int hour, int minute);    // without scheduling it
  void Cancel_Daily_Reminder_Notif();
  void Refresh_Sticky_Copy();  // new words when the player got stuck, or free again

  // --- streak about to end
  void Set_Streak_Finishing_Reminder(bool set_today);
  bool Check_Streak_Ending_Notif_Set_Today();
  bool Check_Notification_Set_For_Tomorrow();

  // --- daily challenge
  void Set_Daily_Challenge_Reminder();
  void Daily_Challenge_Reminder_Off();
  bool Daily_Challenge_Reminder_Suppressed();

  // --- after the player left
  void Send_Local_Push_Reminder_Now();  // of the first day
  void Cancel_Local_Notif();
  void Set_Second_Session_Reminder();
  void Set_Winback_Reminders();
  void Cancel_Winback_Reminders();

  void Set_Reminders_Off();                                                                     // every one of them
  void Request_Reminder_Verify(std::string_view why, bool force, bool rerecord_authorization);  // still scheduled?
  void Check_Notification_Launch();  // routes and counts the notification that opened the game
};

}  // namespace QV
