#pragma once
#include "core/preferences.h"

namespace QV {

class QVTheming final : public QVComponent {};

}  // namespace QV
