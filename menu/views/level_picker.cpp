#include "menu/views/level_picker.h"

namespace QV {

Ref<engine::Object> QVLevelPicker::Make() { return {}; }

}  // namespace QV
