#include "menu/views/jj_plus_view.h"

namespace QV {

Ref<engine::Object> QVJjPlusView::Make() { return {}; }

}  // namespace QV
