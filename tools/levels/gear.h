#pragma once
#include <string>

#include "policy/rules/seeded.h"

namespace levels {

// Every row of the climb's table that no one wrote by hand, as source.
std::string DesignGear(QV::Policy::SeededGenerator& random);

}  // namespace levels
