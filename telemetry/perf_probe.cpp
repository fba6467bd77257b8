#include "telemetry/perf_probe.h"

namespace QV {

void QVPerfProbe::Mark_Input() {}

}  // namespace QV
