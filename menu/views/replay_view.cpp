#include "menu/views/replay_view.h"

namespace QV {

Ref<engine::Object> QVReplayView::Make() { return {}; }

}  // namespace QV
