#pragma once
#include <string>

#include "game/mechanics/ze/rules/ze_ladder.h"
#include "policy/rules/seeded.h"

namespace levels {

// Can someone get through who may tap every 1/15 s?
bool PassableZE(const QV::Policy::ZELadder::Level& level);
// Every free row, as the game's table has them.
std::string DesignZE(QV::Policy::SeededGenerator& random);

}  // namespace levels
