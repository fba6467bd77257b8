#include "game/rules/motion_schedule.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace QV::Policy {
namespace {

constexpr double kSame = 1e-9;

long Period(double t, double length) { return static_cast<long>(std::floor(t / length)); }
bool Varies(const MotionSchedule::Motion& m) { return m.every > 0 && m.vary > 0; }

}  // namespace

double MotionSchedule::RateOf(const Motion& m, double pace, double direction, double halts) {
  if (m.stop > 0 && Period(halts, m.stop) >= 2 && Period(halts, m.stop) % 2 == 0) return 0;
  double speed = m.speed;
  if (Varies(m) && (Period(pace, m.every) % 2 == 0) == m.varied_first)
    speed = m.surge ? speed * m.vary : speed / m.vary;
  return m.alter > 0 && Period(direction, m.alter) % 2 ? -speed : speed;
}

MotionSchedule::Segment MotionSchedule::After(const Segment& last) const {
  const double from = last.till;
  double till = std::numeric_limits<double>::infinity();
  for (const double period : {Varies(motion_) ? motion_.every : 0, motion_.alter, motion_.stop})
    if (period > 0) till = std::min(till, static_cast<double>(Period(from + kSame, period) + 1) * period);
  const double within = std::min((from + till) / 2, from + 1);
  return {from, till, last.at + last.rate * (from - last.from), RateOf(motion_, within, within, within)};
}

double MotionSchedule::At(double t) const {
  if (segments_.empty()) segments_.push_back(After({}));
  while (segments_.back().till <= t) segments_.push_back(After(segments_.back()));
  const auto later = std::ranges::upper_bound(segments_, t, {}, &Segment::from);
  const Segment& now = later == segments_.begin() ? segments_.front() : *(later - 1);
  return now.at + now.rate * (std::max(0.0, t) - now.from);
}

}  // namespace QV::Policy
