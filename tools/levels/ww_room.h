/*
 * Lists each queued dot at its place before the first tap, then compares dots with dots, rings
 * with dots, rings with rings and the blanks within a ring, and gives up at the first pair that is
 * too close.
 */
#pragma once
#include <algorithm>
#include <cmath>
#include <vector>

#include "game/mechanics/ww/rules/ww_board.h"

namespace levels {

// Does everything on the board stand clear of the rest, before the first tap and while the rings turn?
inline bool StandsClear(const QV::Policy::WWLadder::Level& l) {
  using QV::Policy::WWBoard, QV::Policy::WWDifficulty;
  constexpr double kAir = 0.0799;
  struct Waiting {
    int feed;
    WWBoard::Point at;
    double radius;
  };
  std::vector<Waiting> queued;
  const auto queues = l.Volleys();
  const float gap = WWBoard::GapFor(l);
  for (int feed = 0; feed < l.FeedCount(); ++feed)
    for (int dot = 0; dot < l.CountOf(feed); ++dot)
      queued.push_back({feed, WWBoard::SlotPosition(l, feed, queues.SlotsBack(feed, dot, {}), gap),
                        WWDifficulty::FeedRadius(l, feed)});
  for (std::size_t i = 0; i < queued.size(); ++i)
    for (std::size_t j = 0; j < i; ++j) {
      const double apart = std::hypot(queued[i].at.x - queued[j].at.x, queued[i].at.y - queued[j].at.y);
      // Neighbours in one queue need no air between them, but they still may not touch.
      const double air = queued[i].feed == queued[j].feed ? 0 : kAir;
      if (apart <= queued[i].radius + queued[j].radius + air) return false;
    }
  for (int k = 0; k < l.RingCount(); ++k) {
    const auto& ring = l.Rings[k];
    // Counting the largest thing on the ring all the way round covers each angle it can turn to,
    // so distances between centres are enough.
    const double reach = ring.Radius + WWDifficulty::LargestOnRing(l, k);
    for (const auto& dot : queued)
      if (std::hypot(dot.at.x - ring.X, dot.at.y - ring.Y) < reach + dot.radius + kAir) return false;
    for (int other = 0; other < k; ++other) {
      const auto& next = l.Rings[other];
      const double apart = std::hypot(ring.X - next.X, ring.Y - next.Y);
      if (apart < reach + next.Radius + WWDifficulty::LargestOnRing(l, other) + kAir) return false;
    }
    for (std::size_t i = 0; i < ring.Blanks.size(); ++i)
      for (std::size_t j = 0; j < i; ++j) {
        // Half the angle between the two, from degrees to radians. The chord is then 2 * Radius *
        // sin(half): 90 degrees apart on radius 1 gives about 1.41.
        const double half = (ring.Blanks[i] - ring.Blanks[j]) * 3.14159265 / 360;
        const double touch = WWDifficulty::BlankRadiusMax(l, k, int(i)) + WWDifficulty::BlankRadiusMax(l, k, int(j));
        if (2 * ring.Radius * std::abs(std::sin(half)) <= touch) return false;
      }
  }
  return true;
}

}  // namespace levels
