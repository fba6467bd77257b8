#pragma once
#include <string_view>

#include "game/mechanics/ek/rules/ek_ladder.h"

namespace levels {

double EKFeature(std::string_view name, int level);  // its value on that row, 0 for none
// The row without orbits, queues and speed.
QV::Policy::EKLadder::Level PlannedEK(int level);

}  // namespace levels
