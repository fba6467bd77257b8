#pragma once
#include <string>
#include <vector>

#include "game/mechanics/pp/rules/pp_ladder.h"
#include "policy/rules/seeded.h"

namespace levels {

double ForgivesPP(const QV::Policy::PPLadder::Level& level);

// Every free row anew (again empty), or only those, forgiving that many seconds.
std::vector<QV::Policy::PPLadder::Level> DesignPP(const std::vector<int>& again, double forgives,
                                                  QV::Policy::SeededGenerator& random);
std::string LineOf(const QV::Policy::PPLadder::Level& level);

}  // namespace levels
