#include "menu/views/soft_prompt_view.h"

namespace QV {

Ref<engine::Object> QV_Soft_iOS_Prompt_View::Make() { return {}; }

}  // namespace QV
