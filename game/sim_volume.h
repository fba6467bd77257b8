#pragma once
#include "core/preferences.h"

namespace QV {

// Holds the listener's volume while it is on.
class QVSimVolume final : public QVComponent {};

}  // namespace QV
