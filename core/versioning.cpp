/*
 * Copies the app's version from the device when enabled.
 */
#include "core/versioning.h"

#include "engine/device.h"

namespace QV {

void QVVersioning::OnEnable() { version = engine::Device::Get().app_version; }

}  // namespace QV
