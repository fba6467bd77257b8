#pragma once
#include <string_view>

#include "game/mechanics/ww/rules/ww_ladder.h"

namespace levels {

double FeatureOf(std::string_view name, int level);  // its value on that row, 0 for none
// The row without rings and queues.
QV::Policy::WWLadder::Level PlannedWW(int level);

}  // namespace levels
