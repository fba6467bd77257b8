/*
 * Translates a level's speed, variation, reversals and stops into the description that both
 * GVMotion and GVOutlook work from.
 */
#include "game/mechanics/gv/rules/gv_motion.h"

namespace QV::Policy {

MotionSchedule::Motion GVMotion::MotionOf(const GVLadder::Level& l) {
  return {.speed = l.Speed,
          .vary = l.SpeedVary,
          .every = l.SpeedEvery,
          .surge = l.Surge,
          .varied_first = false,
          .alter = l.ReverseEvery,
          .stop = l.StopEvery};
}

}  // namespace QV::Policy
