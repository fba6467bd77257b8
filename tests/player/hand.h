#pragma once
#include <random>

#include "tests/player/look.h"
#include "tests/player/thread_finger.h"

namespace player {

// An ordinary player. It looks one turn ahead for moments in which a tap does no harm, aims at their middle, and misses
// as people do: the more, the further it must reckon. It plans no packing and does not improve with practice; what it
// learns of a level is what changes there by itself.
class Hand {
 public:
  explicit Hand(unsigned seed) : random_(seed), finger_({}, seed) {}

  struct Attempt {
    bool passed = false, over = false;
    int taps = 0;
    double seconds = 0, waiting = 0;  // waiting: what pauses take beyond a second
  };
  Attempt Play(double patience = 90);  // frame after frame, until the attempt has ended
  void Act();                          // once before each frame
  const Attempt& attempt() const { return attempt_; }

 private:
  struct Moment {
    double at = 0, forgives = 0, miss = 0;  // seconds; miss: the standard deviation
    double edge = 0;
    int choice = 0;
    double worth() const { return forgives / miss; }
  };

  void Begin();
  void Learn(const Outlook& outlook);
  bool Long_Shut(int turns) const;
  bool Surprised(const Outlook& outlook) const;
  void Decide(const Outlook& outlook);
  std::vector<Moment> Moments(const Outlook& outlook) const;
  Moment Aim(const Outlook& outlook, double from, double to, int choice) const;
  const Moment* Chosen(const std::vector<Moment>& moments) const;
  double Time_For_Each(const Outlook& outlook) const;
  void Move(const Outlook& outlook);
  void Draw();

  std::mt19937 random_;
  ThreadFinger finger_;  // for boards on which it draws
  QV::Ref<QV::DotGameManager> game_;
  std::uint64_t playing_ = 0, ended_ = 0;  // attempts
  Attempt attempt_;
  struct Heard {
    double pace = 0, direction = 0, halts = 0, sizes = 0;  // changes in earlier attempts
  } heard_;
  Foresight known_;
  std::optional<Moment> aim_;
  double aimed_at_ = 0, due_ = 0, last_ = 0;  // seconds of the attempt
  double look_again_ = 0, turn_ = 0;
  double luck_ = 0;  // of the next move, in standard deviations
  bool down_ = false;
};

}  // namespace player
