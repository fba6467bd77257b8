#include "game/mechanics/gear/rules/gear_flight.h"

#include <cmath>
#include <numbers>

namespace QV::Policy {
namespace {

constexpr double kOrbit = GearBoard::kOrbit;
constexpr double kEntered = kOrbit + 1e-9;  // a dot that has just left its orbit is not beyond it by rounding

}  // namespace

GearFlight GearFlight::Begin(const GearLadder::Level& level) {
  GearFlight flight;
  flight.Mark = level.StartMark;
  flight.MaxY = kOrbit;
  return flight;
}

GearBoard::Point GearFlight::Position(const GearBoard& board, double t) const {
  return Riding ? board.OnOrbit(Gear, Angle(board, t)) : GearBoard::Point{X, Y};
}

void GearFlight::Tap(const GearBoard& board, double t) {
  if (Riding) {
    if (Gear >= board.Last()) return;
    const auto [x, y] = Position(board, t);
    X = x;
    Y = y;
    VX = -x / board.Level.CentreTime();
    Riding = false;
  }
  VY = board.Level.JumpSpeed();
}

GearFlight::Event GearFlight::Step(const GearBoard& board, double t, double dt) {
  if (Riding) return Event::None;
  const double from_x = X, from_y = Y, gravity = board.Level.Gravity();
  if (VX != 0) {
    X += VX * dt;
    if (from_x * X <= 0) X = VX = 0;
  }
  Took = -1;
  Y = from_y + VY * dt - gravity * dt * dt / 2;
  VY -= gravity * dt;

  if (const auto touched = board.Touching(t + dt, X, Y, Mark)) {
    HitPart = touched.part;
    HitItem = touched.item;
    return Event::Hit;
  }
  Pass(board);
  if (const int gear = GearReached(board, from_x, from_y); gear >= 0) {
    Join(board, gear, t + dt);
    return Event::Joined;
  }
  if (Y < FallLine()) {
    HitPart = HitItem = -1;
    return Event::Fell;
  }
  MaxY = std::max(MaxY, Y);
  Took = board.AtPickup(X, Y, Taken);
  if (Took < 0) return Event::None;
  if (Took < 64) Taken |= std::uint64_t{1} << Took;
  if (!board.IsSwitch(Took)) return Event::Star;
  Mark = board.Parts()[Took].Mark;
  return Event::Switched;
}

// Whatever lies wholly below the dot. A gear has to be joined.
void GearFlight::Pass(const GearBoard& board) {
  while (Highest < board.Last() && !board.IsGear(Highest + 1) &&
         Y > board.Y(Highest + 1) + GearLadder::Extent(board.Parts()[Highest + 1]) + GearBoard::kDot)
    ++Highest;
}

// The lowest gear whose orbit the dot has entered in this step, or left through the lower half; -1: none.
int GearFlight::GearReached(const GearBoard& board, double from_x, double from_y) const {
  for (int i = 0; i < board.Count(); ++i) {
    if (!board.IsGear(i)) continue;
    const double height = Y - board.Y(i);
    if (std::abs(height) > kOrbit + 2 * GearBoard::kDot) continue;
    const double before = std::hypot(from_x, from_y - board.Y(i)), now = std::hypot(X, height);
    if ((now <= kEntered && before > kEntered) || (before < kOrbit && now >= kOrbit && height < 0)) return i;
  }
  return -1;
}

void GearFlight::Join(const GearBoard& board, int gear, double t) {
  Gear = gear;
  Riding = true;
  Offset = std::atan2(Y - board.Y(gear), X) * 180 / std::numbers::pi - board.Turn(gear, t);
  VX = VY = 0;
  Highest = std::max(Highest, gear);
  MaxY = std::max(MaxY, Y);
}

void GearFlight::WaitAt(double y) {
  Riding = false;
  X = VX = VY = 0;
  Y = MaxY = y;
  HitPart = HitItem = -1;
}

void GearFlight::GiveBackSwitches(const GearBoard& board) {
  Mark = board.Level.StartMark;
  for (int p = 0; p < board.Count(); ++p) {
    if (!board.IsSwitch(p) || !HasTaken(p)) continue;
    if (board.Y(p) > Y && board.AtPickup(X, Y, ~(std::uint64_t{1} << p)) < 0)
      Taken &= ~(std::uint64_t{1} << p);
    else
      Mark = board.Parts()[p].Mark;
  }
}

}  // namespace QV::Policy
