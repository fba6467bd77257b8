#pragma once
#include <vector>

#include "game/mechanics/thread/rules/thread_board.h"

namespace QV::Policy {

// One attempt at a Thread level: the player's dot, the thread behind it, the goals reached. The caller owns the clock
// and hands in one fixed step after another.
class ThreadRun {
 public:
  using Point = ThreadBoard::Point;
  enum class Event { None, Hit, Arrived, Finished };

  static constexpr int HitThread = -2;  // as HitPart: its own thread
  static constexpr double kGoalReach = ThreadBoard::kGoalReach;
  static constexpr double kLeft = -2.04, kRight = 2.04, kBottom = -4.19, kTop = 2.69;  // where the dot's centre may go

  double X = 0, Y = 0;
  int Goal = 0;  // how many are reached, and so the next one's number
  bool Finished = false;
  int HitPart = -1, HitItem = -1;
  double HitX = 0, HitY = 0;

  static ThreadRun Begin(const ThreadLadder::Level& level);
  // One step that starts at board time `t`, with its share of the drag.
  Event Advance(const ThreadBoard& board, double t, double dt, double dx, double dy);
  // Back to how it stood at that time; what is reached stays reached.
  void Rewind(double to);

  int TrailCount() const { return int(trail.size()); }
  Point TrailPoint(int i) const { return trail[i].at; }
  double Laid() const { return trail.empty() ? 0 : trail.back().length; }

  // What a player there would touch: a solid peg, or the thread, whose newest stretch is harmless.
  ThreadBoard::Touch Touches(const ThreadBoard& board, double t, double x, double y) const;
  ThreadBoard::Touch NearThread(double x, double y) const;

 private:
  struct Laying {
    Point at;
    double t = 0, length = 0;  // of the thread up to here
  };
  struct Moment {
    double t = 0;
    Point at;
  };
  void Lay(Point at, double t);
  void Record(double t);

  std::vector<Laying> trail;
  std::vector<Moment> history;  // oldest first
};

}  // namespace QV::Policy
