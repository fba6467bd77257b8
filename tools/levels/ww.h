#pragma once
#include <string>
#include <vector>

#include "game/mechanics/ww/rules/ww_ladder.h"
#include "policy/rules/seeded.h"

namespace levels {

// Can a player who needs every tap to forgive so many seconds, early or late, land all dots?
bool PassableWW(const QV::Policy::WWLadder::Level& level, double forgives);

// Every free row anew (again empty), or only those, forgiving that many seconds.
std::vector<QV::Policy::WWLadder::Level> DesignWW(const std::vector<int>& again, double forgives,
                                                  QV::Policy::SeededGenerator& random);
std::string LineOf(const QV::Policy::WWLadder::Level& level);

}  // namespace levels
