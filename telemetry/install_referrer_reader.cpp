#include "telemetry/install_referrer_reader.h"

namespace QV {

void QVInstallReferrerReader::Read_Once(State /*state*/) {}

}  // namespace QV
