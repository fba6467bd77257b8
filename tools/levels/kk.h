#pragma once
#include <string>
#include <vector>

#include "game/mechanics/kk/rules/kk_ladder.h"
#include "policy/rules/seeded.h"

namespace levels {

double ForgivesKK(const QV::Policy::KKLadder::Level& level);

// Every free row anew (again empty), or only those, forgiving that many seconds.
std::vector<QV::Policy::KKLadder::Level> DesignKK(const std::vector<int>& again, double forgives,
                                                  QV::Policy::SeededGenerator& random);
std::string LineOf(const QV::Policy::KKLadder::Level& level);

}  // namespace levels
