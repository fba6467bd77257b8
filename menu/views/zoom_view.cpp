#include "menu/views/zoom_view.h"

namespace QV {

Ref<engine::Object> QVZoomView::Make() { return {}; }

}  // namespace QV
