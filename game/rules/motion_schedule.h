#pragma once
#include <vector>

namespace QV::Policy {

// Something that moves at a speed which changes, turns back and halts by itself at multiples of fixed periods: how far
// it is at any time, also an earlier one. Units and seconds.
class MotionSchedule {
 public:
  struct Motion {
    double speed = 0;            // negative: the other way
    double vary = 0, every = 0;  // in every second period of `every` the speed is times or over `vary`
    bool surge = false;          // times
    bool varied_first = true;    // the first such period is a varied one
    double alter = 0;            // it turns back so often
    double stop = 0;             // from the third such period on it stands in every second one
  };
  MotionSchedule() = default;  // it stands
  explicit MotionSchedule(const Motion& motion) : motion_(motion) {}

  double At(double t) const;  // 0 at the start
  // Its speed with the pace, the direction and the halts of these times.
  static double RateOf(const Motion& motion, double pace, double direction, double halts);

 private:
  struct Segment {
    double from, till, at, rate;
  };
  Segment After(const Segment& last) const;

  Motion motion_;
  mutable std::vector<Segment> segments_;  // up to the latest time that anyone asked for: it never ends
};

}  // namespace QV::Policy
