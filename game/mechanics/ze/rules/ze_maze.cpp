#include "game/mechanics/ze/rules/ze_maze.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/mechanics/ww/rules/ww_board.h"
#include "game/rules/dot_size.h"

namespace QV::Policy {
namespace {

using Rotor = ZELadder::Rotor;
using Point = ZEMaze::Point;

constexpr double kStep = 1.0 / 240;                           // seconds
constexpr double kDash = 5;                                   // units per second
constexpr double kDot = kDotRadius / 10, kPlayerShare = 1.3;  // radius of a spoke's dot, and the player's beside it
constexpr double kPressedIn = 0.33;
constexpr double kNothing = 1e-9;

double Radians(double degrees) { return degrees * std::numbers::pi / 180; }
double Squared(double v) { return v * v; }
double SquaredApart(Point a, Point b) { return Squared(a.x - b.x) + Squared(a.y - b.y); }
Point Along(Point a, Point b, double share) { return {a.x + (b.x - a.x) * share, a.y + (b.y - a.y) * share}; }
Point Hub(const Rotor& r) { return {r.X, r.Y}; }
Point Of(const ZELadder::Stop& stop) { return {stop.X, stop.Y}; }

Point Nearest(Point a, Point b, Point to) {
  const double length = SquaredApart(a, b);
  if (length <= 0) return a;
  return Along(a, b, std::clamp(((to.x - a.x) * (b.x - a.x) + (to.y - a.y) * (b.y - a.y)) / length, 0.0, 1.0));
}

struct Cycle {  // of a rotor that halts
  Cycle(const Rotor& r, double t) {
    const double period = r.Run + std::max(0.0f, r.Pause);
    number = std::floor(t / period);
    since = t - number * period;
    back = r.Swing && std::fmod(number, 2) != 0;
  }
  double number, since;
  bool back;
};

double Beat(const Rotor& r) { return 2 * std::numbers::pi / r.SurgeP; }
bool Surges(const Rotor& r) { return r.Surge > 0 && r.SurgeP > 0; }

}  // namespace

double ZEMaze::DotRadius(const Level& l) { return l.Size > 0 ? l.Size * kDot : kDot; }
double ZEMaze::PlayerRadius(const Level& l) { return DotRadius(l) * kPlayerShare; }
double ZEMaze::DiscRadius(const Rotor& r) { return 1.5 * WWBoard::DiscScale(r.Radius); }

// --- rotors

double ZEMaze::Rate(const Rotor& r) { return r.Clockwise ? -r.Speed : r.Speed; }

double ZEMaze::Theta(const Rotor& r, double t) {
  if (r.Run > 0) {
    const Cycle cycle(r, t);
    const double turned = std::min<double>(cycle.since, r.Run);
    if (r.Swing) return Rate(r) * (cycle.back ? r.Run - turned : turned);
    return Rate(r) * (turned + cycle.number * r.Run);
  }
  return Rate(r) * (Surges(r) ? t + r.Surge * std::sin(Beat(r) * t) / Beat(r) : t);
}

double ZEMaze::RateAt(const Rotor& r, double t) {
  if (r.Run > 0) {
    const Cycle cycle(r, t);
    return cycle.since >= r.Run ? 0 : cycle.back ? -Rate(r) : Rate(r);
  }
  return Rate(r) * (Surges(r) ? 1 + r.Surge * std::cos(Beat(r) * t) : 1);
}

Point ZEMaze::Tip(const Rotor& r, int spoke, double t) {
  const double angle = Radians(r.Spokes[static_cast<std::size_t>(spoke)] + Theta(r, t));
  return {r.X + r.Radius * std::cos(angle), r.Y + r.Radius * std::sin(angle)};
}

// --- the way

int ZEMaze::NextStop(const Level& l, int i) {
  int next = i + 1;
  while (next < l.Last() && l.Stops[static_cast<std::size_t>(next)].Through) ++next;
  return next;
}

double ZEMaze::MoveSpeed(const Level& l, int i) {
  const float ride = l.Stops[static_cast<std::size_t>(i)].Ride;
  return ride > 0 ? ride : kDash;
}

double ZEMaze::Leg(const Level& l, int k) {
  const auto from = static_cast<std::size_t>(k);
  return std::sqrt(SquaredApart(Of(l.Stops[from]), Of(l.Stops[from + 1])));
}

double ZEMaze::MoveSeconds(const Level& l, int i) {
  double length = 0;
  for (int k = i; k < NextStop(l, i); ++k) length += Leg(l, k);
  return length / MoveSpeed(l, i);
}

Point ZEMaze::MoveAt(const Level& l, int i, double t) {
  double left = std::max(0.0, t) * MoveSpeed(l, i);
  const int last = NextStop(l, i) - 1;
  int k = i;
  for (; k < last && left > Leg(l, k); ++k) left -= Leg(l, k);
  const double leg = Leg(l, k);
  const auto from = static_cast<std::size_t>(k);
  return Along(Of(l.Stops[from]), Of(l.Stops[from + 1]), leg > 0 ? std::min(1.0, left / leg) : 1);
}

// --- contacts

ZEMaze::Touch ZEMaze::At(const Level& l, Point player, double t) {
  const double own = PlayerRadius(l), dot = DotRadius(l);
  for (int j = 0; j < l.RingCount(); ++j) {
    const Rotor& rotor = l.Rotors[static_cast<std::size_t>(j)];
    const double apart = SquaredApart(player, Hub(rotor));
    if (apart > Squared(own + dot + rotor.Radius)) continue;
    if (apart < Squared(own + DiscRadius(rotor))) return {.Kind = Kind::Disc, .Rotor = j};
    for (int s = 0; s < static_cast<int>(rotor.Spokes.size()); ++s) {
      const Point tip = Tip(rotor, s, t);
      if (SquaredApart(player, tip) < Squared(own + dot)) return {.Kind = Kind::Dot, .Rotor = j, .Spoke = s};
      if (SquaredApart(player, Nearest(Hub(rotor), tip, player)) < Squared(own + kSpoke))
        return {.Kind = Kind::Spoke, .Rotor = j, .Spoke = s};
    }
  }
  return {};
}

ZEMaze::Touch ZEMaze::Dash(const Level& l, int i, double t0) {
  const double seconds = MoveSeconds(l, i);
  const int steps = std::max(1, static_cast<int>(std::ceil(seconds / kStep)));
  for (int j = 1; j <= steps; ++j) {
    const double dt = std::min(seconds, j * kStep);
    Touch touch = At(l, MoveAt(l, i, dt), t0 + dt);
    touch.Seconds = dt;
    if (touch.Kind != Kind::Safe) return touch;
  }
  return {.Kind = Kind::Arrive, .Seconds = seconds, .Next = NextStop(l, i)};
}

ZEMaze::Touch ZEMaze::Wait(const Level& l, int i, double horizon, double t0) {
  const Point stop = Of(l.Stops[static_cast<std::size_t>(i)]);
  const int steps = static_cast<int>(std::ceil(horizon / kStep));
  for (int j = 0; j <= steps; ++j) {
    Touch touch = At(l, stop, t0 + j * kStep);
    touch.Seconds = j * kStep;
    if (touch.Kind != Kind::Safe) return touch;
  }
  return {.Seconds = horizon};
}

ZEMaze::Contact ZEMaze::Pressed(const Level& l, Point player, double t, const Touch& touch) {
  if (touch.Kind == Kind::Safe || touch.Kind == Kind::Arrive) return {player, player};
  const Rotor& rotor = l.Rotors.at(static_cast<std::size_t>(touch.Rotor));
  const double own = PlayerRadius(l);
  Point met = Hub(rotor);
  double radius = DiscRadius(rotor), deep = own;
  if (touch.Kind == Kind::Dot) {
    met = Tip(rotor, touch.Spoke, t);
    radius = DotRadius(l);
    deep = std::min(own, radius);
  } else if (touch.Kind == Kind::Spoke) {
    met = Nearest(met, Tip(rotor, touch.Spoke, t), player);
    radius = kSpoke;
  }
  const double apart = std::sqrt(SquaredApart(player, met));
  const double shown = std::min(apart, own + radius - kPressedIn * deep);
  if (apart <= kNothing) return {player, player};
  const Point at = Along(met, player, shown / apart);
  return {at, Along(at, met, shown > kNothing ? (own + std::max(0.0, shown - radius)) / 2 / shown : 0)};
}

}  // namespace QV::Policy
