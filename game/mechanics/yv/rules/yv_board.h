#pragma once
#include "game/mechanics/ww/rules/ww_board.h"
#include "game/mechanics/yv/rules/yv_ladder.h"
#include "game/rules/motion_schedule.h"

namespace QV::Policy {

struct YVDifficulty {
  static double LaneSize(const YVLadder::Level& level, int lane);
  static double LaneRadius(const YVLadder::Level& level, int lane);
  static MotionSchedule::Motion Turning(const YVLadder::Level& level, int ring);  // degrees per second
};

// How holding and letting go drive the lanes. Units and seconds.
struct YVFlow {
  static double SpacingFor(int level);                       // of a lane's slots, as a level of that number wants it
  static double SpacingFloor(const YVLadder::Level& level);  // at which dots of one lane don't touch
  static double RiseOf(const YVLadder::Level& level);
  static double FallOf(const YVLadder::Level& level);
  static double Target(const YVLadder::Level& level, bool held);  // the speed that they tend to
  struct Crept {
    double speed = 0, distance = 0;
  };
  static Crept Step(double speed, double target, double seconds, double rise, double fall);  // exact for any time
};

// The way of each lane, measured from its ring's circle outwards.
struct YVBoard {
  static int Groups(const YVLadder::Level& level);  // of lanes that creep together
  static int GroupOf(const YVLadder::Level& level, int lane);
  static WWBoard::Point PathPoint(const YVLadder::Level& level, int lane, double s, float gap);
  static double StartS(const YVLadder::Level& level, int lane, int dot, float gap);
  static double ArriveU(const YVLadder::Level& level, int lane, int dot,
                        float gap);  // what its group creeps until then
  static bool LinesClear(const YVLadder::Level& level, double spacing);
  static double Resolve(const YVLadder::Level& level);  // the widest spacing that is wanted and clear
};

}  // namespace QV::Policy
