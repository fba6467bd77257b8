#pragma once
#include "tests/player/look.h"
#include "tests/player/mind.h"
#include "tests/player/thread_finger.h"

namespace player {

// An ordinary player's finger on the screen.
class Hand {
 public:
  explicit Hand(unsigned player) : mind_(player), finger_(ThreadHand::Of(player), player) {}

  struct Attempt {
    bool passed = false, over = false;
    int taps = 0;
    double seconds = 0, waiting = 0;  // waiting: what pauses take beyond a second
  };
  Attempt Play(double patience = 90);  // frame after frame, until the attempt has ended
  void Act();                          // once before each frame
  const Attempt& attempt() const { return attempt_; }

 private:
  void Begin();
  void Draw();
  void Move(const Outlook& outlook, int choice);

  Mind mind_;
  ThreadFinger finger_;  // for boards on which it draws
  QV::Ref<QV::DotGameManager> game_;
  std::uint64_t playing_ = 0, ended_ = 0;  // attempts
  Attempt attempt_;
  double last_ = 0;  // seconds of the attempt
  bool down_ = false;
};

}  // namespace player
