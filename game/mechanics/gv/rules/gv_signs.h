#pragma once
#include <vector>

namespace QV::Policy {

// Where the speed signs of a level hang from their dots, so that each can be read. All in pixels of the screen.
struct GVSigns {
  struct Point {
    double x = 0, y = 0;
  };
  struct Disc {  // a ball, or a bit of a line
    Point at;
    double radius = 0;
  };
  struct Sign {
    Disc dot;
    Point target;                  // where its lane leads
    double width = 0, height = 0;  // half of them
    bool above = false;            // the lane leads down
  };
  static constexpr double kAway = 1.9;  // dot radii from the dot's centre, above or below

  // From each dot's centre to its sign's. They keep between the two sides where they can.
  struct Sides {
    double left = 0, right = 0;
  };
  static std::vector<Point> Place(const std::vector<Sign>& signs, const std::vector<Disc>& others, Sides sides);
};

}  // namespace QV::Policy
