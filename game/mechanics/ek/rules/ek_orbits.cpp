#include "game/mechanics/ek/rules/ek_orbits.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

namespace QV::Policy {
namespace {

constexpr double kSameRadius = 1e-9;
constexpr double kWithoutOrbits = 1.8f;

double Rad(double deg) { return deg * std::numbers::pi / 180; }
int Count(const EKLadder::Level& l) { return static_cast<int>(l.Orbits.size()); }

}  // namespace

double EKOrbits::RadiusOn(const EKLadder::Level& l, int orbit, double psi) {
  const double r = l.Orbits.at(orbit).Radius, flat = l.FlatOf(orbit);
  if (flat == 1) return r;
  const double s = std::sin(Rad(psi)), c = std::cos(Rad(psi)), b = r * flat;
  return b * r / std::sqrt(s * (s * r * r) + c * (c * b * b));
}

double EKOrbits::TiltAt(const EKLadder::Level& l, int orbit, double theta) {
  return l.Precess * theta + l.Orbits.at(orbit).Tilt;
}

double EKOrbits::RadiusAt(const EKLadder::Level& l, int orbit, double deg, double theta) {
  return RadiusOn(l, orbit, deg - TiltAt(l, orbit, theta));
}

double EKOrbits::MinRadius(const EKLadder::Level& l, int orbit) { return MaxRadius(l, orbit) * l.FlatOf(orbit); }
double EKOrbits::MaxRadius(const EKLadder::Level& l, int orbit) { return l.Orbits.at(orbit).Radius; }

double EKOrbits::InnerMin(const EKLadder::Level& l) {
  if (l.Orbits.empty()) return kWithoutOrbits;
  double least = std::numeric_limits<double>::max();
  for (int k = 0; k < Count(l); ++k) least = std::min(least, MinRadius(l, k));
  return least;
}

double EKOrbits::OuterMax(const EKLadder::Level& l) {
  double most = 0;
  for (int k = 0; k < Count(l); ++k) most = std::max(most, MaxRadius(l, k));
  return most;
}

int EKOrbits::TargetAt(const EKLadder::Level& l, double deg, double theta) {
  double furthest = -1;
  int target = 0;
  for (int k = 0; k < Count(l); ++k)
    if (const double r = RadiusAt(l, k, deg, theta); r > furthest + kSameRadius) furthest = r, target = k;
  return target;
}

}  // namespace QV::Policy
