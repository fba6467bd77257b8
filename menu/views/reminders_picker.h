#pragma once
#include "core/card_view.h"
#include "engine/text.h"
#include "menu/rules/reminder_time.h"

namespace QV {

class Card;

// The time of the daily reminder.
class QVRemindersPicker final : public CardView {
 public:
  static Ref<engine::Object> Make();

  SceneRef<engine::Text> hrs_label{this, "hrs_label"}, mins_label{this, "mins_label"}, am_pm_label{this, "am_pm_label"},
      set_label{this, "set_label"};
  Policy::ReminderTime time;
  bool non_starter = true;  // no time was set before

  void Step(int minutes);
  void Toggle_AM_PM();
  void Set_Reminder();
  void Turn_Off_Reminder();
  void Close_View() override;

 private:
  void Set_Text();
};

}  // namespace QV
