#include "menu/views/ceremony_view.h"

namespace QV {

Ref<engine::Object> QVCeremonyView::Make() { return {}; }

void QVCeremonyView::Setup(int /*medal_level*/, bool /*offer_share*/, std::string_view /*line*/) {}

}  // namespace QV
