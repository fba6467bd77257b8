/*
 * Turns what the hand wants in board units into touches on the screen. Each Act gathers the parts
 * seen so far into board_, asks hand_ for a drag, converts it to pixels and moves the finger. The
 * hand keeps a pointer to board_, so Begin or See has to follow whenever board_ is built anew,
 * before the next Lead.
 */
#include "tests/player/thread_finger.h"

#include <algorithm>
#include <cmath>

#include "engine/engine.h"
#include "game/mechanics/thread/thread_mechanic.h"
#include "game/rules/outlook.h"
#include "tests/player/look.h"
#include "tests/player/sight.h"

namespace player {
namespace {

using QV::Policy::kFrame;
constexpr float kResting = 0.35f, kLowestTouch = 0.04f, kHighest = 0.75f;  // of the screen's height
constexpr ThreadHand::Drag kGivenUp{0, 0.05};

// With the parts whose pegs have been seen.
QV::Policy::ThreadLadder::Level Known(const QV::ThreadMechanic& thread) {
  auto level = thread.thread_board->Level;
  // Counts down, so that erasing a part leaves the numbers of those still to be checked in step
  // with thread_pegs.
  for (std::size_t part = level.Parts.size(); part-- > 0;)
    if (!std::ranges::all_of(thread.thread_pegs[part], [](const auto& peg) { return Noticed(*peg); }))
      level.Parts.erase(level.Parts.begin() + static_cast<std::ptrdiff_t>(part));
  return level;
}

}  // namespace

void ThreadFinger::Act(QV::DotGameManager& game) {
  const auto* thread = dynamic_cast<const QV::ThreadMechanic*>(game.mechanic.get());
  if (!thread || !thread->thread_board) return;
  Look_Around(game);
  const bool begins = std::exchange(playing_, game.id()) != game.id();
  if (begins) down_ = false;
  // Only the number of known parts is compared: one more seen is enough to make the hand plan
  // afresh.
  if (auto known = Known(*thread); begins || known.Parts.size() != board_->Parts.size()) {
    board_.emplace(std::move(known));
    begins ? hand_.Begin(*board_) : hand_.See(*board_);
  }
  if (game.game_over) {
    if (std::exchange(down_, false)) engine::Input::Release(kFinger);
    return;
  }
  if (!Noticed(*game.centre_dot)) return;  // where it leads
  auto drag = hand_.Lead(thread->thread_run, thread->thread_clock, kFrame);
  if (hand_.stuck()) drag = kGivenUp;
  moves_ = drag.x != 0 || drag.y != 0;
  if (moves_) Move(Pixels_For(game, drag));
}

// The view maps a drag to the board nearly evenly, so two probes tell how.
engine::Vec2 ThreadFinger::Pixels_For(QV::DotGameManager& game, ThreadHand::Drag drag) const {
  constexpr float kProbe = 8;
  // Board units for each pixel, shared out over the probe's length: with size 5 and a height of
  // 1000 that is 0.01 a pixel, and 0.00125 after the division by 8.
  const float unit = 2 * game.camera_obj->size / static_cast<float>(engine::Screen::height()) / kProbe;
  const engine::Vec2 right = game.Logic_Delta({kProbe, 0}) * unit, up = game.Logic_Delta({0, kProbe}) * unit;
  // Solves drag = right * px + up * py by Cramer's rule. With right (0.01, 0), up (0, 0.01) and a
  // drag of (0.05, 0) the area is 0.0001 and the answer 5 pixels to the right.
  const float area = right.x * up.y - right.y * up.x;
  const auto x = static_cast<float>(drag.x), y = static_cast<float>(drag.y);
  return {(x * up.y - y * up.x) / area, (y * right.x - x * right.y) / area};
}

// Near the edge of the screen it is lifted and put down in the middle.
void ThreadFinger::Move(engine::Vec2 by) {
  const auto width = static_cast<float>(engine::Screen::width()), height = static_cast<float>(engine::Screen::height());
  const engine::Vec2 to = at_ + by;
  const bool on_screen = to.x > 0 && to.x < width && to.y > kLowestTouch * height && to.y < kHighest * height;
  // Lifting takes one call and putting down the next, and both leave their drag undone. Nothing is
  // lost, as the hand measures each drag from where the dot really is.
  if (down_ && !on_screen) {
    engine::Input::Release(kFinger);
    down_ = false;
  } else if (!down_) {
    at_ = {width / 2, kResting * height};
    engine::Input::Press(kFinger, at_);
    down_ = true;
  } else {
    engine::Input::MoveTo(kFinger, at_ = to);
  }
}

}  // namespace player
