#pragma once
#include <algorithm>
#include <memory>
#include <optional>
#include <random>
#include <string>
#include <vector>

#include "tests/player/skill.h"

namespace player {

// The limits of a human hand, in seconds.
struct Hands {
  double between = 0.08;   // from one tap to the next, at least
  double scatter = 0.015;  // standard deviation of the aim
  double slip = 0;         // besides, every tap comes so much too early or too late
  float stray = 40;        // canvas units that a finger may land beside its aim
  double care = 0.05;      // a moment that forgives less than this is worth a wait for a better one
};

struct Attempt {
  bool passed = false, over = false;
  double seconds = 0;
  struct Tap {
    double window = 0, wait = 0;  // seconds in which it had to fall; seconds until it came
  };
  std::vector<Tap> taps;
  double Window() const;  // the hardest tap's
  double Wait() const;    // the longest
};

// Plays whatever level stands on the board, with touches. What it has learnt of a level it keeps for the next attempt.
class Player {
 public:
  explicit Player(Hands hands = {}, unsigned seed = 1) : hands_(hands), random_(seed) {}

  void Act();                           // once before each frame
  Attempt Play(double patience = 240);  // frame after frame, until the attempt has ended
  const Attempt& attempt() const { return attempt_; }
  void set_hands(Hands hands) { hands_ = hands; }

 private:
  void Begin(const QV::GameProbe& board);
  void Decide(const QV::GameProbe& board);
  void Tap();
  engine::Vec2 Place_Of_Touch();

  Hands hands_;
  std::mt19937 random_, finger_{1};
  std::unique_ptr<Skill> skill_;
  std::string level_;  // what was played last
  int frame_ = 0;      // of the attempt
  std::optional<Aim> aim_;
  double due_ = 0;  // the frame in which the finger really moves
  double lift_ = -1;
  int last_tap_ = -1000, waiting_since_ = 0;
  std::uint64_t playing_ = 0, ended_ = 0;  // attempts
  Attempt attempt_;
};

}  // namespace player
