/*
 * Computes a Thread level as a function of time: positions and solidity follow from the parts and
 * the moment t, with no state carried from frame to frame, so moments can be asked for in any
 * order. Touching is where it comes together: it walks the Items of each part, skips what is not
 * Solid and measures the distance to Peg.
 */
#include "game/mechanics/thread/rules/thread_board.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace QV::Policy {
namespace {

using Kind = ThreadLadder::Kind;

constexpr double kTurn = 2 * std::numbers::pi, kDegree = std::numbers::pi / 180;
constexpr double kSeen = 0.74;     // of a length up the board, from where it is seen
// The sum is kPeg + kPlayer, so this has to change together with them.
constexpr double kTouch = 0.1444;  // (0.17 + 0.21) squared

}  // namespace

ThreadBoard::ThreadBoard(ThreadLadder::Level level) : Level(std::move(level)) {
  for (int p = 0; p < Count(); ++p)
    if (Parts[p].Kind == Kind::Goal) goals.push_back(p);
  // Only after the loop, because Room_For_Goals goes through goals.
  goal_size = Room_For_Goals();
}

// With a Period of 4 and Phase 0 the part is at X + DX at t = 1 and at X - DX at t = 3. Without a
// period it rests at (X, Y).
ThreadBoard::Point ThreadBoard::Swung(const Part& part, double t) {
  const double s = part.Period > 0 ? std::sin(kTurn * t / part.Period + part.Phase) : 0;
  return {part.X + part.DX * s, part.Y + part.DY * s};
}

// One size serves all goals, so the tightest spot decides. A peg 0.6 away leaves 0.43. A ring
// counts only when its hub lies within kPeg of the goal, and then at its narrowest: radius 1
// breathing by 0.2 about the goal itself leaves 0.74 * 0.8 - 0.17 = 0.422.
double ThreadBoard::Room_For_Goals() const {
  double size = kGoalReach;
  for (const int g : goals)
    for (const Part& part : Parts) {
      const double away = std::hypot(part.X - Parts[g].X, part.Y - Parts[g].Y);
      if (part.Kind == Kind::Peg || part.Kind == Kind::Blink) size = std::min(size, away - kPeg);
      if (part.Kind == Kind::Orbit && away < kPeg)
        size = std::min(size, kSeen * (part.Radius - std::abs(part.DX) - away) - kPeg);
    }
  return size;
}

int ThreadBoard::Items(int p) const {
  const Part& part = Parts[p];
  if (part.Kind == Kind::Goal) return 0;
  return part.Kind == Kind::Orbit || part.Kind == Kind::Spoke ? std::max(1, part.Count) : 1;
}

// Phase is left out because for an orbit it is the angle of the ring; the breath starts at the
// middle radius at t = 0.
double ThreadBoard::OrbitRadius(int p, double t) const {
  const Part& part = Parts[p];
  return part.Radius + (part.Period > 0 ? part.DX * std::sin(kTurn * t / part.Period) : 0);
}

ThreadBoard::Point ThreadBoard::Peg(int p, int k, double t) const {
  const Part& part = Parts[p];
  double away = 0, degrees = part.Phase + part.Speed * t;
  switch (part.Kind) {
    case Kind::Slider:
      return Swung(part, t);
    case Kind::Orbit:
      away = OrbitRadius(p, t);
      // Span reaches from the first peg to the last, so 4 pegs over 270 degrees stand 90 apart. A
      // single peg has no gap to divide by.
      if (part.Count > 1) degrees += k * part.Span / (part.Count - 1);
      break;
    case Kind::Spoke:
      away = part.Radius + k * part.Span;
      break;
    default:
      return {part.X, part.Y};
  }
  return {part.X + std::cos(degrees * kDegree) * away, part.Y + std::sin(degrees * kDegree) * away};
}

// The floor also brings negative cycles into 0 … 1. With a Period of 0 the answer stays 0, and
// Solid then holds for any On above 0.
double ThreadBoard::Phase01(int p, double t) const {
  const Part& part = Parts[p];
  if (part.Kind != Kind::Blink || part.Period <= 0) return 0;
  const double cycles = t / part.Period + part.Phase;
  return cycles - std::floor(cycles);
}

bool ThreadBoard::Solid(int p, int /*k*/, double t) const {
  const Part& part = Parts[p];
  return part.Kind == Kind::Blink ? Phase01(p, t) < part.On : part.Kind != Kind::Goal;
}

// The first hit in part order is returned, which need not be the nearest. Exactly 0.38 away is not
// yet a touch.
ThreadBoard::Touch ThreadBoard::Touching(double t, double x, double y) const {
  for (int p = 0; p < Count(); ++p) {
    const int items = Items(p);
    for (int k = 0; k < items; ++k) {
      if (!Solid(p, k, t)) continue;
      const Point peg = Peg(p, k, t);
      if ((x - peg.x) * (x - peg.x) + (y - peg.y) * (y - peg.y) < kTouch) return {p, k, peg};
    }
  }
  return {};
}

ThreadBoard::Point ThreadBoard::Reach(const Part& part) {
  switch (part.Kind) {
    case Kind::Slider:
    case Kind::Goal:
      return {std::abs(part.DX), std::abs(part.DY)};
    case Kind::Orbit:
      return {part.Radius + std::abs(part.DX), part.Radius + std::abs(part.DX)};
    case Kind::Spoke: {
      const double tip = part.Radius + part.Span * std::max(0, part.Count - 1);
      return {tip, tip};
    }
    default:
      return {};
  }
}

// A bar's first peg stays put when it sits on the hub. A blink is not still, though it never
// moves, because it comes and goes.
bool ThreadBoard::IsStill(int p, int k) const {
  const Part& part = Parts[p];
  return part.Kind == Kind::Peg || (part.Kind == Kind::Spoke && k == 0 && std::abs(part.Radius) < 1e-9);
}

}  // namespace QV::Policy
