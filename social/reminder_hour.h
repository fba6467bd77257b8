#pragma once
#include "engine/ref.h"

namespace QV {

class QVPreferences;

// The hour of the daily reminder: when the player mostly plays, else when the game was installed.
int ReminderHourFor(const engine::Ref<QVPreferences>& state);
bool Repair_Install_Hour_Once();

}  // namespace QV
