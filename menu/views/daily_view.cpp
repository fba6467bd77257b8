#include "menu/views/daily_view.h"

namespace QV {

Ref<engine::Object> QVDailyView::Make() { return {}; }

}  // namespace QV
