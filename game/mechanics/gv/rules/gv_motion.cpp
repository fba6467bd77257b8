#include "game/mechanics/gv/rules/gv_motion.h"

#include <algorithm>
#include <cmath>

namespace QV::Policy {
namespace {

constexpr double kSame = 1e-9, kShortest = 1e-6;

int Period(double t, float length) { return static_cast<int>(std::floor(t / static_cast<double>(length))); }
bool Odd(int k) { return k % 2 == 1; }
bool Varies(const GVLadder::Level& l) { return l.SpeedEvery > 0 && l.SpeedVary > 0; }

}  // namespace

double GVMotion::RateOf(const GVLadder::Level& l, double pace, double direction, double halts) {
  if (l.StopEvery > 0 && Period(halts, l.StopEvery) >= 2 && !Odd(Period(halts, l.StopEvery))) return 0;
  double factor = 1;
  if (Varies(l) && Odd(Period(pace, l.SpeedEvery))) factor = l.Surge ? l.SpeedVary : 1.0 / l.SpeedVary;
  const double sign = l.ReverseEvery > 0 && Odd(Period(direction, l.ReverseEvery)) ? -1 : 1;
  return sign * factor * l.Speed;
}

GVMotion::GVMotion(const GVLadder::Level& l, double horizon) {
  std::vector<double> breaks{0};
  const auto every = [&](double period) {
    for (double c = period; c < horizon; c += period) breaks.push_back(c);
  };
  if (Varies(l)) every(l.SpeedEvery);
  if (l.ReverseEvery > 0) every(l.ReverseEvery);
  if (l.StopEvery > 0) every(l.StopEvery);
  std::sort(breaks.begin(), breaks.end());

  double before = -1, distance = 0;
  for (std::size_t i = 0; i < breaks.size(); ++i) {
    const double b = breaks[i];
    if (b - before < kSame) continue;
    const double end = std::max(i + 1 < breaks.size() ? breaks[i + 1] : horizon, b + kShortest);
    if (!from.empty()) distance += rate.back() * (b - from.back());
    from.push_back(b);
    at.push_back(distance);
    const double middle = (b + end) / 2;
    rate.push_back(RateOf(l, middle, middle, middle));
    before = b;
  }
}

std::size_t GVMotion::Seg(double t) const {
  const auto above = std::upper_bound(from.begin(), from.end(), t);
  return above == from.begin() ? 0 : static_cast<std::size_t>(above - from.begin()) - 1;
}

double GVMotion::Distance(double t) const {
  const std::size_t i = Seg(t);
  return at[i] + rate[i] * (std::max(0.0, t) - from[i]);
}

}  // namespace QV::Policy
