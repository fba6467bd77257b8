#pragma once
#include <optional>
#include <random>

#include "tests/player/thread_way.h"

namespace player {

// Leads a dot over a thread board as a finger does: it sees a way to the next red dot, follows it, and looks anew every
// quarter of a second. Speed costs aim, and what moves is timed a little wrong.
class ThreadHand {
 public:
  struct Skill {
    double stray = 0.04, per_speed = 0.035;  // units a glance, and for each unit a second: standard deviations
    double timing = 0.09;                    // seconds
    double first = 1, until = 3;             // seconds after the level has begun
    bool looks_ahead = false;                // a goal's way must not bar the next one; else learnt by getting stuck
  };
  static Skill Of(unsigned player);  // misses by as much as it does elsewhere
  static Skill Sure() {
    return {.stray = 0, .per_speed = 0, .timing = 0, .first = 0.3, .until = 1, .looks_ahead = true};
  }

  ThreadHand(Skill skill, unsigned seed) : skill_(skill), random_(seed) {}

  void Begin(const QV::Policy::ThreadBoard& board);  // another attempt at a level
  void See(const QV::Policy::ThreadBoard& board);    // it has turned out to be another one than it seemed
  struct Drag {
    double x = 0, y = 0;  // board units
  };
  Drag Lead(const QV::Policy::ThreadRun& run, double now, double seconds);  // in the next frame
  bool stuck() const { return stuck_ > 0; }  // its own thread bars the rest: nothing can be done any more

 private:
  bool Holds(double now, double off) const;
  void Look(const QV::Policy::ThreadRun& run, double now);
  double Normal(double deviation) { return std::normal_distribution<double>(0, 1)(random_) * deviation; }

  Skill skill_;
  std::mt19937 random_;
  const QV::Policy::ThreadBoard* board_ = nullptr;
  std::optional<ThreadWay> ways_;
  std::vector<std::vector<Stop>> plan_;  // one line through all goals
  int planned_from_ = 0;
  std::vector<Stop> way_;
  int care_ = 0, led_to_ = -1;  // how carefully it was found, and to which goal
  double begins_ = 0, looks_ = 0;
  Drag beside_, slip_;  // how far it was from the way at the last glance, and will be at the next
  double gone_ = 0;     // the share of the way between them
  double length_ = 0;   // of the way until the next glance
  int stuck_ = 0;
};

}  // namespace player
