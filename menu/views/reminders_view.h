#pragma once
#include "core/card_view.h"

namespace QV {

// The offer of a daily reminder.
class QVRemindersView final : public CardView {
 public:
  static Ref<engine::Object> Make();

  int random_index = 1;  // of the card's three texts
  void Reminders_Pressed();
  void Close_View() override { Close_View(true); }
  void Close_View(bool log);  // log: the player closed it
};

}  // namespace QV
