/*
 * Plays the same haptic for a press and a menu choice, as long as the player's vibrate_on is set.
 */
#include "game/vibration_manager.h"

#include "engine/haptics.h"

namespace QV {
namespace {
constexpr int kSelection = 0;
}

void QVVibrationManager::Press_Down_Tick() {
  if (qvP->vibrate_on) engine::Haptics::Play(kSelection);
}

void QVVibrationManager::Menu_Select() {
  qvP->Debug("QVVibrationManager - Menu_Select()");
  Press_Down_Tick();
}

}  // namespace QV
