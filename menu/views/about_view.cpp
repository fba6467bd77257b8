#include "menu/views/about_view.h"

namespace QV {

Ref<engine::Object> QVAboutView::Make() { return {}; }

}  // namespace QV
