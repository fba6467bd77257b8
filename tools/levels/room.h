#pragma once
#include "tests/player/packing.h"

namespace levels {

using player::TouchDegrees;

// The seconds by which every shot at a ring of that speed may come early or late while all still find room; negative:
// there is none. `approach`: of a shot just before it lands, in units a second.
double Forgives(player::Room room, double speed, double approach);
// A ring that turns back and forth shows only so many degrees of itself to the queues.
void Sweeps(player::Room& room, double degrees);

}  // namespace levels
