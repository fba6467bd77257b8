#include "menu/views/discord_view.h"

namespace QV {

Ref<engine::Object> QVDiscordView::Make() { return {}; }

}  // namespace QV
