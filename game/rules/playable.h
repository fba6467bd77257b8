#pragma once
#include <string>

#include "game/rules/classic_level.h"

namespace QV::Policy {

// Why nobody could pass a classic level with these values, or nothing.
std::string Unplayable(const ClassicLevel& level);

}  // namespace QV::Policy
