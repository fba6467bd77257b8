#include "menu/views/reminders_view.h"

namespace QV {

Ref<engine::Object> QVRemindersView::Make() { return {}; }

void QVRemindersView::Close_View(bool /*log*/) { CardView::Close_View(); }

}  // namespace QV
