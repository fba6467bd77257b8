#include "game/rules/motion_schedule.h"

#include <algorithm>
#include <cmath>

namespace QV::Policy {
namespace {

constexpr double kSame = 1e-9, kShortest = 1e-6;

long Period(double t, double length) { return static_cast<long>(std::floor(t / length)); }
bool Varies(const MotionSchedule::Motion& m) { return m.every > 0 && m.vary > 0; }

std::vector<double> BreaksOf(const MotionSchedule::Motion& m, double horizon) {
  std::vector<double> breaks{0};
  for (const double period : {Varies(m) ? m.every : 0, m.alter, m.stop})
    for (double t = period; period > 0 && t < horizon; t += period) breaks.push_back(t);
  std::sort(breaks.begin(), breaks.end());
  breaks.erase(std::unique(breaks.begin(), breaks.end(), [](double a, double b) { return b - a < kSame; }),
               breaks.end());
  return breaks;
}

}  // namespace

double MotionSchedule::RateOf(const Motion& m, double pace, double direction, double halts) {
  if (m.stop > 0 && Period(halts, m.stop) >= 2 && Period(halts, m.stop) % 2 == 0) return 0;
  double speed = m.speed;
  if (Varies(m) && (Period(pace, m.every) % 2 == 0) == m.varied_first)
    speed = m.surge ? speed * m.vary : speed / m.vary;
  return m.alter > 0 && Period(direction, m.alter) % 2 ? -speed : speed;
}

MotionSchedule::MotionSchedule(const Motion& motion, double horizon) {
  const std::vector<double> breaks = BreaksOf(motion, horizon);
  double at = 0;
  for (std::size_t i = 0; i < breaks.size(); ++i) {
    const double from = breaks[i];
    const double end = std::max(i + 1 < breaks.size() ? breaks[i + 1] : horizon, from + kShortest);
    if (i > 0) at += segments_.back().rate * (from - segments_.back().from);
    const double middle = (from + end) / 2;
    segments_.push_back({from, at, RateOf(motion, middle, middle, middle)});
  }
}

double MotionSchedule::At(double t) const {
  const auto later = std::ranges::upper_bound(segments_, t, {}, &Segment::from);
  const Segment& now = later == segments_.begin() ? segments_.front() : *(later - 1);
  return now.at + now.rate * (std::max(0.0, t) - now.from);
}

}  // namespace QV::Policy
