#pragma once
#include "game/mechanics/ek/rules/ek_ladder.h"

namespace QV::Policy {

// The orbits of a level, ellipses about the board's origin. theta is how far the board has turned; degrees throughout.
struct EKOrbits {
  static double RadiusOn(const EKLadder::Level& level, int orbit, double psi);  // psi: from its long axis
  static double TiltAt(const EKLadder::Level& level, int orbit, double theta);  // where that axis points
  static double RadiusAt(const EKLadder::Level& level, int orbit, double deg, double theta);
  static double MinRadius(const EKLadder::Level& level, int orbit);
  static double MaxRadius(const EKLadder::Level& level, int orbit);
  static double InnerMin(const EKLadder::Level& level);
  static double OuterMax(const EKLadder::Level& level);
  // The orbit that lies furthest out in that direction: the first that a dot from outside meets.
  static int TargetAt(const EKLadder::Level& level, double deg, double theta);
};

}  // namespace QV::Policy
