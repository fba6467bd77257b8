#pragma once
#include <string_view>

#include "game/rules/jj2_ladder.h"

namespace player {

// Lets that level be played with other values than its table gives it: "size=1.2,blanks=0:90:180", by the names of the
// table's columns. False: it has no such column, or the value does not suit it.
bool Try(const QV::Policy::JJ2Ladder::Row& row, std::string_view changes);

}  // namespace player
