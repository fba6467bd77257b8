#include "game/rules/ring_outlook.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace QV::Policy {
namespace {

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
  }
  if (board_.next.empty()) return;
  const auto& shot = board_.next[0][0];
  apart = Apart(shot.ring, shot.radius + shot.landed) / 360 * turning_[shot.ring].turn();
}

// Degrees between two dots that touch.
double RingOutlook::Apart(int ring, double radii) const {
  return 2 * std::asin(std::min(1.0, radii / 2 / board_.rings[ring].radius)) * 180 / std::numbers::pi;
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

bool RingOutlook::Harms(double seconds, int choice) const {
  const auto& volley = board_.next[choice];
  for (std::size_t i = 0; i < volley.size(); ++i) {
    if (Touches(volley[i], seconds)) return true;
    for (std::size_t j = 0; j < i; ++j)
      if (volley[j].ring == volley[i].ring &&
          Between(volley[i].entry, volley[j].entry) < Apart(volley[i].ring, volley[i].landed + volley[j].landed))
        return true;
  }
  return false;
}

}  // namespace QV::Policy
