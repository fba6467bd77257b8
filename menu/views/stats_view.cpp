#include "menu/views/stats_view.h"

namespace QV {

Ref<engine::Object> QVStatsView::Make() { return {}; }

}  // namespace QV
