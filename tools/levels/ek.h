#pragma once
#include <string>
#include <vector>

#include "game/mechanics/ek/rules/ek_ladder.h"
#include "policy/rules/seeded.h"

namespace levels {

// Does everything stand clear of the rest, before the first tap and while the orbits turn?
bool StandsClear(const QV::Policy::EKLadder::Level& level);
// Can a player who needs every tap to forgive so many seconds, early or late, land all dots?
bool PassableEK(const QV::Policy::EKLadder::Level& level, double forgives);

// Every free row anew (again empty), or only those, forgiving that many seconds.
std::vector<QV::Policy::EKLadder::Level> DesignEK(const std::vector<int>& again, double forgives,
                                                  QV::Policy::SeededGenerator& random);
std::string LineOf(const QV::Policy::EKLadder::Level& level);

}  // namespace levels
