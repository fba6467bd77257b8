#include "menu/views/streak_view.h"

namespace QV {

Ref<engine::Object> QVStreakView::Make() { return {}; }

void QVStreakView::Set_Streak_Str(bool /*free_skip_awarded*/) {}

}  // namespace QV
