#pragma once
#include <array>
#include <span>
#include <vector>

#include "game/mechanics/ww/rules/ww_ladder.h"
#include "game/rules/board_fit.h"

namespace QV::Policy {

// How large the dots of a ring board are, in board units.
struct WWDifficulty {
  static float BaseScale(const WWLadder::Level& level);  // of a dot of size factor 1
  static double RadiusOf(const WWLadder::Level& level, double sizeFactor);
  static double FeedSize(const WWLadder::Level& level, int feed);
  static double FeedRadius(const WWLadder::Level& level, int feed);
  static double BlankSize(const WWLadder::Ring& ring, int blank);
  static double BlankRadiusMax(const WWLadder::Level& level, int ring, int blank);  // swollen, when the blanks pulse
  static double LargestQueuedRadius(const WWLadder::Level& level);
  static double LargestOnRing(const WWLadder::Level& level, int ring);
};

// Where the rings' queues wait, which of them fire and how the whole board fits the screen.
struct WWBoard {
  struct Point {
    double x = 0, y = 0;
  };
  using Segment = std::array<double, 4>;  // x0, y0, x1, y1

  static float GapFor(const WWLadder::Level& level);  // from a ring's circle to the heads of its queues
  static int LayOf(const WWLadder::Feed& feed);
  static Point Entry(const WWLadder::Level& level, int feed);  // where its dots meet the ring
  static Point SlotPosition(const WWLadder::Level& level, int feed, int back, float gap);

  // The queues of that ring which still have dots; fired: how many have left each.
  static std::vector<int> RingVolley(const WWLadder::Level& level, int ring, std::span<const int> fired);

  // The ring that a touch means, -1 without any: the one whose circle is nearest, and inside one, the deepest.
  static int Area(double x, double y, std::span<const double> cx, std::span<const double> cy,
                  std::span<const double> radius);

  // The rings with their largest dots, and of each queue its head and half a slot more: a long one may leave the
  // screen.
  static BoardFit Bounds(const WWLadder::Level& level);
  static Point Placement(const WWLadder::Level& level);  // of the board's origin, from the camera's home
  static float FitSize(const WWLadder::Level& level, float baseSize, float aspect);

  static float DiscScale(float radius);  // of a ring's hub
  static double DiscRadius(float radius);

  static double Side(const Segment& s, double x, double y);  // above 0: to the left of it
  static bool Cross(const Segment& a, const Segment& b);     // touching is not crossing
  static double PointSegment(double px, double py, const Segment& s);
  static double SegmentSegment(const Segment& a, const Segment& b);
};

}  // namespace QV::Policy
