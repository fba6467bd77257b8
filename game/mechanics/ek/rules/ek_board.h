#pragma once
#include <span>

#include "game/mechanics/ek/rules/ek_ladder.h"
#include "game/rules/board_fit.h"
#include "game/rules/motion_schedule.h"

namespace QV::Policy {

// How large the dots of an orbit board are, and how the board turns.
struct EKDifficulty {
  static double BaseScale(const EKLadder::Level& level);  // of a dot of size factor 1
  static double RadiusOf(const EKLadder::Level& level, double sizeFactor);
  static double FeedSize(const EKLadder::Level& level, int feed);
  static double FeedRadius(const EKLadder::Level& level, int feed);
  static double BlankSize(const EKLadder::Orbit& orbit, int blank);
  static double BlankRadiusMax(const EKLadder::Level& level, int orbit, int blank);  // swollen, when the blanks pulse
  static double LargestQueued(const EKLadder::Level& level);
  static double Largest(const EKLadder::Level& level);  // of all that can ride an orbit

  static MotionSchedule::Motion MotionOf(const EKLadder::Level& level);  // degrees, counter-clockwise rising
  static MotionSchedule Turning(const EKLadder::Level& level) { return MotionSchedule(MotionOf(level)); }
};

// Where the queues wait about the origin, which of them a touch means and what the board covers.
struct EKBoard {
  struct Point {
    double x = 0, y = 0;
  };
  static Point Polar(double radius, double deg);
  static double Front(const EKLadder::Level& level);  // from the origin to the front dots, where flights start
  static Point SlotPosition(const EKLadder::Level& level, int feed, int back);
  // The queue with dots left in whose direction the point lies most nearly; -1 without any.
  static int Area(const EKLadder::Level& level, double x, double y, std::span<const int> fired);
  // The orbits with their largest dots, and of each queue its head and half a slot more: a long one may leave the
  // screen.
  static BoardFit Bounds(const EKLadder::Level& level);
};

}  // namespace QV::Policy
