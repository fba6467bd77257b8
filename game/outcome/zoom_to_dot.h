#pragma once
#include "core/preferences.h"

namespace QV {

// While on, moves the flat camera to the two dots that met.
class ZoomToDot final : public engine::Component {};

}  // namespace QV
