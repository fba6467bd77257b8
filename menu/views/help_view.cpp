#include "menu/views/help_view.h"

namespace QV {

Ref<engine::Object> QVHelpView::Make() { return {}; }

}  // namespace QV
