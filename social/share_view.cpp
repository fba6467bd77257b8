#include "social/share_view.h"

namespace QV {

Ref<engine::Object> QVShareView::Make() { return {}; }

}  // namespace QV
