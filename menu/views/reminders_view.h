#pragma once
#include "core/card_view.h"

namespace QV {

// The offer of a daily reminder.
class QVRemindersView final : public CardView {
 public:
  static Ref<engine::Object> Make();

  void Close_View() override { Close_View(true); }
  void Close_View(bool log);  // log: the player closed it
};

}  // namespace QV
