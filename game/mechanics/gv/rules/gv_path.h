#pragma once
#include <array>
#include <vector>

#include "game/mechanics/gv/rules/gv_ladder.h"

namespace QV::Policy {

struct GVGeometry {
  // The share of the screen that the level card needs at the top; its lower edge is such a share too, NaN without one.
  static float TopReserveFor(float card_bottom_from_top);
  static void Unit(double degrees, double& x, double& y);
};

// The loop of a level: 720 samples, evenly spaced, counter-clockwise. An arc position is a distance along them.
class GVPath {
 public:
  static constexpr int Samples = 720;
  static constexpr double Air = 0.06;  // between dots that ride a safe distance apart

  explicit GVPath(const GVLadder::Path& p);

  static void Point(const GVLadder::Path& p, double theta, double& x, double& y);  // of the superellipse
  double Wrap(double s) const;
  void At(double s, double& x, double& y) const;
  void Frame(double s, double& tx, double& ty, double& nx, double& ny) const;  // the normal points out of the loop
  void Bounds(double& x_min, double& x_max, double& y_min, double& y_max) const;
  void Closest(double px, double py, double& s, double& dist) const;
  // The arc distance from which on no two points of the loop are closer than `reach` and the air.
  double SafeSpacing(double reach) const;

  double Length = 0;

 private:
  int Seg(double s) const;
  double Spacing(double reach) const;

  std::array<double, Samples + 1> xs{}, ys{}, cum{};
  mutable double safe = -1, safeFor = -1;
};

}  // namespace QV::Policy
