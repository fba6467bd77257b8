#pragma once
#include <string_view>

#include "core/component.h"
#include "core/launch.h"
#include "engine/routine.h"

namespace platform {
struct PushMessage;
struct PushPermission;
}  // namespace platform

namespace QV {

// The permission to notify, and what the push service sends.
class QVPush final : public QVComponent {
 public:
  void Start_Push();                                                            // once the services are there
  static inline PerLaunch<bool> Push_Dialog_In_Flight;                          // the system's dialog is up
  void SetupCloudMessaging(bool delay_setup, std::string_view ask_point = "");  // "launch", "soft_L12" or none
  bool Maybe_Soft_Prompt_iOS();  // shows the explainer card when its rules allow
  void Soft_Prompt_iOS_Call();
  bool Os_Dialog_Possible();
  void Record_Push_Authorization();

 private:
  static engine::Routine Launch_Push_Ask(Ref<QVPush> self);
  void Launch_Push_Ask_Now();
  void Request_Permission(std::string_view ask_point);
  void Note_Os_Ask(std::string_view ask_point, bool dialog_shown);
  void Permission_Answered(const platform::PushPermission& answer);
  void Schedule_Reminders_On_Grant();
  int Schedule_Daily_Reminder(std::string_view why);  // answers its hour
  void Ensure_Streak_Reminder();
  void Get_Android_Token();
  void Token_Received(const std::string& token);
  void First_Token();
  void Message_Received(const platform::PushMessage& message);
};

}  // namespace QV
