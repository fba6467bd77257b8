#include "social/rate_manager.h"

namespace QV {

void QVRateManager::Rate_App(bool /*player_initiated*/) {}

}  // namespace QV
