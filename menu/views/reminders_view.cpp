#include "menu/views/reminders_view.h"

#include "core/preferences.h"

namespace QV {

Ref<engine::Object> QVRemindersView::Make() { return {}; }

void QVRemindersView::Close_View(bool log) {
  if (!Tap_Counts()) return;
  if (log) qvP->Menu_Tap();
  Slide_Out();
}

}  // namespace QV
