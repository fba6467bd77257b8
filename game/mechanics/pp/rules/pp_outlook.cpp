/*
 * Foretells whether a tap at a given moment would spoil a PP shot, by flying it past the turning
 * ring. Harms first asks LandingAt for a free stick at the crossing, then FirstContact for an
 * obstacle on the way. It turns copies of the sticks and obstacles, so asking leaves the board as
 * it was.
 */
#include "game/mechanics/pp/rules/pp_outlook.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace QV::Policy {
namespace {}  // namespace

// board_ has to be declared before turning_, which is built from the course moved into it. climb
// divides here and must not be 0.
PPOutlook::PPOutlook(PPBoard board, const Foresight& known) : board_(std::move(board)), turning_(board_.course, known) {
  flight = (board_.meets_at - board_.shot.y) / board_.climb;
  turn = turning_.turn();
}

// Frame by frame, as a flight is judged.
bool PPOutlook::Harms(double seconds, int) const {
  const auto turned = [&](double since) {
    return static_cast<float>(turning_.AfterTap(seconds, seconds + since) * std::numbers::pi / 180);
  };
  // A flight of 2.5 frames gives last 2 and share 0.5.
  const int last = std::max(0, static_cast<int>(std::ceil(flight / kFrame)) - 1);  // in which it crosses the sticks
  const float before = turned(last * kFrame), after = turned((last + 1) * kFrame);
  const float share = static_cast<float>(flight / kFrame - last);
  auto sticks = board_.sticks;
  for (auto& stick : sticks) stick.prev_angle += before, stick.angle += after;
  if (PPAim::LandingAt(sticks, board_.dot_scale, board_.ring.radius, share).stick < 0) return true;

  auto obstacles = board_.obstacles;
  PPAim::Shot shot = board_.shot;
  for (int frame = 0; frame <= last; ++frame) {
    const float from = turned(frame * kFrame), to = turned((frame + 1) * kFrame);
    for (std::size_t i = 0; i < obstacles.size(); ++i) {
      obstacles[i].prev_angle = board_.obstacles[i].angle + from;
      obstacles[i].angle = board_.obstacles[i].angle + to;
    }
    shot.y_prev = board_.shot.y + static_cast<float>(board_.climb * frame * kFrame);
    shot.y = board_.shot.y + static_cast<float>(board_.climb * (frame + 1) * kFrame);
    const auto contact = PPAim::FirstContact(board_.ring, shot, obstacles);
    // In the last frame a contact after the crossing does not count: the shot has met the sticks
    // by then.
    if (contact.obstacle >= 0 && (frame < last || contact.t <= share)) return true;
  }
  return false;
}

}  // namespace QV::Policy
