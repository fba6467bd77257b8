#include "menu/views/announce_view.h"

namespace QV {

Ref<engine::Object> QV_Announce_View::Make() { return {}; }

}  // namespace QV
