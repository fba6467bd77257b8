#pragma once
#include "game/mechanics/gv/rules/gv_ladder.h"
#include "game/rules/motion_schedule.h"

namespace QV::Policy {

// How far the train has travelled at any time: its speed only changes at multiples of the level's periods.
class GVMotion {
 public:
  explicit GVMotion(const GVLadder::Level& l) : schedule(MotionOf(l)) {}
  double Distance(double t) const { return schedule.At(t); }
  static MotionSchedule::Motion MotionOf(const GVLadder::Level& l);  // board units

 private:
  MotionSchedule schedule;
};

}  // namespace QV::Policy
