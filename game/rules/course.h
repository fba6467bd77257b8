#pragma once
#include <vector>

#include "game/rules/outlook.h"

namespace QV::Policy {

// How a ring turns from now on, counter-clockwise rising. Degrees and seconds.
struct Course {
  struct Change {
    double next = 0, every = 0;  // seconds until it comes, and from one to the next; every 0: never
  };
  double speed = 0;  // also while the ring halts
  bool halted = false;
  Change pace, direction, halt;
  double factor = 1;  // of the speed at the next change of pace; the one after undoes it

  // How far it has turned after each sixtieth of a second, as someone expects who foresees only these changes.
  std::vector<double> Ahead(double seconds, const Foresight& known) const;
};

}  // namespace QV::Policy
