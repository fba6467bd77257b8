#include "menu/views/reminders_picker.h"

namespace QV {

Ref<engine::Object> QVRemindersPicker::Make() { return {}; }

}  // namespace QV
