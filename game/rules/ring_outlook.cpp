#include "game/rules/ring_outlook.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace QV::Policy {
namespace {

constexpr double kFrame = 1 / 60.0;
constexpr double kWidestEdge = 4;  // seconds

double Between(double degrees, double other) { return std::abs(std::remainder(degrees - other, 360)); }

// From a place at one distance from the centre to a place at another.
double Distance(double away, double other, double degrees) {
  const double cosine = std::cos(degrees * std::numbers::pi / 180);
  return std::sqrt(std::max(0.0, away * away + other * other - 2 * away * other * cosine));
}

}  // namespace

RingOutlook::RingOutlook(RingBoard board, const Foresight& known) : board_(std::move(board)) {
  flight = board_.flight;
  turn = 0;
  for (const auto& ring : board_.rings) {
    turning_.emplace_back(ring.course, known);
    turn = std::max(turn, turning_.back().turn());
    taken += static_cast<int>(ring.bodies.size());
  }
}

bool RingOutlook::Touches(const RingBoard::Shot& shot, double tap) const {
  const auto& ring = board_.rings[shot.ring];
  const double frames = std::max(1.0, std::ceil(board_.flight / kFrame - 0.01));
  for (double i = 1; i <= frames; ++i) {
    const bool lands = i == frames;
    const double turned = turning_[shot.ring].AfterTap(tap, tap + (lands ? i - 1 : i) * kFrame);
    const double away = std::lerp(shot.start, ring.radius, i / frames);
    const double radius = lands ? std::max(shot.radius, shot.landed) : shot.radius;
    for (const auto& body : ring.bodies)
      if (Distance(away, ring.radius, body.angle + turned - shot.entry) < radius + body.radius) return true;
  }
  return false;
}

double RingOutlook::Edge(const RingBoard::Shot& shot, double tap) const {
  const double lands = tap + board_.flight, landed = turning_[shot.ring].AfterTap(tap, lands);
  double ahead = 360, behind = 360;  // degrees until the next dot comes by from either side
  for (const auto& body : board_.rings[shot.ring].bodies) {
    const double off = std::remainder(shot.entry - body.angle - landed, 360);
    ahead = std::min(ahead, off < 0 ? off + 360 : off);
    behind = std::min(behind, off > 0 ? 360 - off : -off);
  }
  for (double apart = 0; apart < kWidestEdge; apart += kFrame)
    for (const double when : {lands - apart, lands + apart}) {
      const double turned = turning_[shot.ring].AfterTap(tap, when) - landed;
      if (turned >= ahead || -turned >= behind) return apart;
    }
  return kWidestEdge;
}

Outlook::Move RingOutlook::At(double seconds, int choice) const {
  const auto& volley = board_.next[choice];
  Move move{false, kWidestEdge};
  for (std::size_t i = 0; i < volley.size(); ++i) {
    const auto& shot = volley[i];
    move.harm = move.harm || Touches(shot, seconds);
    for (std::size_t j = 0; j < i; ++j)
      move.harm = move.harm || (volley[j].ring == shot.ring &&
                                Distance(board_.rings[shot.ring].radius, board_.rings[shot.ring].radius,
                                         Between(shot.entry, volley[j].entry)) < shot.landed + volley[j].landed);
  }
  if (move.harm) return move;
  for (const auto& shot : volley) move.edge = std::min(move.edge, Edge(shot, seconds));
  return move;
}

}  // namespace QV::Policy
