#include "telemetry/fps_counter.h"

namespace QV {

void QVFPSCounter::Check_Reset_Banner_View(bool /*check_scene*/) {}

}  // namespace QV
