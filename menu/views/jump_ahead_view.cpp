#include "menu/views/jump_ahead_view.h"

namespace QV {

Ref<engine::Object> QVJumpAheadView::Make() { return {}; }

void QVJumpAheadView::Show(Ref<QVPreferences> /*state*/, int /*from_level*/, int /*challenge_level*/,
                           int /*landing_level*/, int /*attempts*/) {}

}  // namespace QV
