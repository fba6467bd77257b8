#pragma once
#include <string>
#include <vector>

#include "game/mechanics/thread/rules/thread_rows.h"
#include "policy/rules/seeded.h"

namespace levels {

// Every row that is not made by hand. Each is passed by a player who looks ahead and for whom its own thread is a wall.
std::vector<QV::Policy::ThreadLadderRows::Placed> DesignThread(QV::Policy::SeededGenerator& random);
std::string LineOf(const QV::Policy::ThreadLadderRows::Placed& row);

}  // namespace levels
