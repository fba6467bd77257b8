#include "menu/views/color_view.h"

namespace QV {

Ref<engine::Object> QVColorView::Make() { return {}; }

}  // namespace QV
