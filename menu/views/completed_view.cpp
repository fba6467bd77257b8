#include "menu/views/completed_view.h"

namespace QV {

Ref<engine::Object> QVCompletedView::Make() { return {}; }

void QVCompletedView::Setup(int /*last_level*/, std::string_view /*top_medal*/, engine::PicturePtr /*medal_sprite*/,
                            int /*dots_landed*/, int /*first_try_passes*/, int /*hardest*/, int /*hardest_tries*/) {}

}  // namespace QV
