#pragma once
#include <vector>

#include "game/mechanics/gv/rules/gv_ladder.h"

namespace QV::Policy {

// How far the train has travelled at any time: its speed only changes at multiples of the level's periods.
class GVMotion {
 public:
  GVMotion(const GVLadder::Level& l, double horizon);  // seconds; the last speed holds beyond
  double Distance(double t) const;
  // Units a second, with the pace, the direction and the halts of these times.
  static double RateOf(const GVLadder::Level& l, double pace, double direction, double halts);

 private:
  std::size_t Seg(double t) const;
  std::vector<double> from, at, rate;  // of each segment: its start, the distance there, its speed
};

}  // namespace QV::Policy
