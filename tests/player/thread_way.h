#pragma once
#include <bitset>
#include <vector>

#include "game/mechanics/thread/rules/thread_run.h"

namespace player {

constexpr int kMoments = 256;  // that a way looks ahead, each a thirtieth of a second

// Where a dot should be at a moment of the board's clock.
struct Stop {
  double t = 0, x = 0, y = 0;
};

// Finds ways over a thread board: past what moves, and never across the thread that lies there already.
class ThreadWay {
 public:
  struct Care {
    double space = 0.1, time = 0.1;   // units and seconds to keep from everything
    double off = 0;                   // seconds by which moving pegs are expected too late
    double still = 0, per_speed = 0;  // how far the hand strays: units, and besides for each unit a second
    double Pace(double room) const;
  };

  explicit ThreadWay(const QV::Policy::ThreadBoard& board);

  // From where the run stands to its next goal; empty: none in sight. `keep_clear`: places that later ways need.
  std::vector<Stop> Next(const QV::Policy::ThreadRun& run, double now, const Care& care,
                         const std::vector<Stop>& keep_clear = {});
  // One line through all goals that are left, as if everything that moves were out of the way: for each goal its part.
  // Empty: the thread that lies there bars one of them for good.
  std::vector<std::vector<Stop>> Whole(const QV::Policy::ThreadRun& run, double now);

 private:
  using Point = QV::Policy::ThreadBoard::Point;
  using Room = std::vector<float>;  // beside each place of the grid; below 0: closed
  struct Span {
    float from = 0, to = 0;  // seconds from now in which a place is free
  };

  void Close(Room& room, Point at, double reach) const;
  void Close_Line(Room& room, const std::vector<Point>& line, double spare) const;
  Room Beside(const std::vector<Point>& line, double spare) const;
  void Watch(double now, const Care& care);
  std::vector<Span> Free(int place) const;
  std::vector<Stop> Stroll(const Room& room, const std::vector<float>& mood, Point from, int goal, double now) const;

  const QV::Policy::ThreadBoard& board_;
  Room still_;                                // beside pegs that never move
  std::vector<std::bitset<kMoments>> taken_;  // moments at which a place is not free
};

}  // namespace player
