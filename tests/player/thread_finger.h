#pragma once
#include "game/dot_game_manager.h"
#include "tests/player/thread_hand.h"

namespace player {

// Plays thread levels of the running game by touch: the hand decides, and the finger drags it so far on the screen.
class ThreadFinger {
 public:
  ThreadFinger(ThreadHand::Skill skill, unsigned seed) : hand_(skill, seed) {}

  void Act(QV::DotGameManager& game);  // once before each frame
  bool moves() const { return moves_; }

 private:
  engine::Vec2 Pixels_For(QV::DotGameManager& game, ThreadHand::Drag drag) const;
  void Move(engine::Vec2 by);

  std::optional<QV::Policy::ThreadBoard> board_;  // as it has been seen
  ThreadHand hand_;
  std::uint64_t playing_ = 0;
  bool down_ = false, moves_ = false;
  engine::Vec2 at_;
};

}  // namespace player
