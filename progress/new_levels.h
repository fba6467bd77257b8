#pragma once
#include "engine/ref.h"

namespace QV {

class QVPreferences;

// Levels that an update has brought, for the menu to announce.
void Detect_New_Levels_Once(const engine::Ref<QVPreferences>& state);

}  // namespace QV
