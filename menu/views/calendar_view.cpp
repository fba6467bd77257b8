#include "menu/views/calendar_view.h"

namespace QV {

Ref<engine::Object> QVCalendarView::Make() { return {}; }

}  // namespace QV
