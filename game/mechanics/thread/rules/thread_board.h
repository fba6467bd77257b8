#pragma once
#include "game/mechanics/thread/rules/thread_ladder.h"

namespace QV::Policy {

// A Thread level in motion: where everything stands at any moment of its clock, and what is solid then.
class ThreadBoard {
 public:
  using Part = ThreadLadder::Part;
  struct Point {
    double x = 0, y = 0;
  };
  struct Touch {
    int part = -1, item = -1;
    Point at;  // of the peg
    explicit operator bool() const { return part != -1; }
  };

  static constexpr double kPeg = 0.17, kPlayer = 0.21, kGoalReach = 0.45;  // radii

  explicit ThreadBoard(ThreadLadder::Level level);

  const ThreadLadder::Level Level;
  const std::vector<Part>& Parts = Level.Parts;

  int Count() const { return int(Parts.size()); }
  int Goals() const { return int(goals.size()); }
  int GoalPart(int g) const { return goals[g]; }
  Point Goal(int g, double t) const { return Swung(Parts[goals[g]], t); }
  // Radius of the red balls: as large as their reach where nothing stands or circles so near.
  double GoalSize() const { return goal_size; }

  int Items(int p) const;                   // pegs that a part puts on the board
  Point Peg(int p, int k, double t) const;  // where item k is
  bool Solid(int p, int k, double t) const;
  double Phase01(int p, double t) const;  // how much of a blink's cycle is over
  double OrbitRadius(int p, double t) const;
  Touch Touching(double t, double x, double y) const;  // the first solid peg that a player there would touch

  static Point Reach(const Part& part);  // how far it moves from (X, Y)
  bool IsStill(int p, int k) const;

  ThreadBoard(const ThreadBoard&) = delete;
  ThreadBoard& operator=(const ThreadBoard&) = delete;

 private:
  static Point Swung(const Part& part, double t);
  double Room_For_Goals() const;
  std::vector<int> goals;  // parts
  double goal_size = kGoalReach;
};

}  // namespace QV::Policy
