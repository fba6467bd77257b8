#include "menu/views/arc_view.h"

namespace QV {

Ref<engine::Object> QVArcView::Make() { return {}; }

}  // namespace QV
