#pragma once
#include "engine/ref.h"

namespace QV {

class QVPreferences;

// Levels that an update has brought, for the menu to announce.
void Detect_New_Levels_Once(const engine::Ref<QVPreferences>& state);
int New_Levels_To_Announce();
void New_Levels_Announced();

// That every level there is has been passed is told once.
bool Completion_Told(const engine::Ref<QVPreferences>& state);  // or there is nothing to tell
void Note_Completion_Told(const engine::Ref<QVPreferences>& state);

}  // namespace QV
