#include "menu/views/rate_view.h"

namespace QV {

Ref<engine::Object> QVRateView::Make() { return {}; }

}  // namespace QV
