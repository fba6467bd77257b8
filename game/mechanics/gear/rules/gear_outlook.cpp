#include "game/mechanics/gear/rules/gear_outlook.h"

#include <algorithm>
#include <cmath>

namespace QV::Policy {
namespace {

using Event = GearFlight::Event;

constexpr double kFrame = 1.0 / 60, kHalf = 1e-6;
constexpr double kTurn = 8;          // seconds that it looks ahead from a gear
constexpr double kAhead = 1.6;       // from a tap
constexpr double kRhythms[] = {0.27, 0.4, 0.55};  // seconds to the next tap
constexpr double kAsFar = 0.3;       // so much less height is still as good
constexpr double kShifts[] = {0.05, 0.1, 0.15, 0.2, 0.3, 0.4, 0.5, 0.7, 1};  // seconds
constexpr double kTop = 1000;

}  // namespace

// What it does not foresee, it believes to go on as it is.
GearOutlook::GearOutlook(const GearLadder::Level& level, const GearFlight& flight, double now, const Foresight& known)
    : believed_(level) {
  const GearBoard real(level);
  std::vector<GearLadder::Part> parts = level.Parts();
  for (int p = 0; p < real.Count(); ++p) {
    GearLadder::Part& part = parts[static_cast<std::size_t>(p)];
    if (part.Flip > 0) beat.direction = part.Flip;
    if (part.Wobble > 0) beat.pace = part.Period;
    if ((part.Flip > 0 && !known.direction) || (part.Wobble > 0 && !known.pace)) {
      const double speed = (real.Turn(p, now + kFrame) - real.Turn(p, now)) / kFrame;
      part.Phase += real.Turn(p, now) - speed * now;
      part.Speed = level.Spin != 0 ? speed / level.Spin : 0;
      part.Flip = part.Wobble = 0;
    }
  }
  believed_.Set_Parts(std::move(parts));
  board_ = std::make_unique<GearBoard>(believed_);
  turn = kTurn;
  left = level.Hops() - real.Score(flight.Highest);
  ready = !(flight.Riding && flight.Gear == real.Last());
  GearFlight falling = flight;
  double t = now;
  for (int frame = 0; frame * kFrame < kTurn; ++frame) {
    taps_.push_back(Look_At(falling, t));
    highest_ = std::max(highest_, taps_.back().height);
    if (!Flies(falling, t, now + (frame + 1) * kFrame)) break;
  }
}

Outlook::Move GearOutlook::At(double seconds, int) const {
  const auto frame = static_cast<std::size_t>(std::max(0.0, std::round(seconds / kFrame)));
  if (frame >= taps_.size()) return {.harm = true};
  return {.harm = taps_[frame].height < highest_ - kAsFar || highest_ < -1e6, .edge = taps_[frame].edge};
}

GearOutlook::Tap GearOutlook::Look_At(GearFlight flight, double t) const {
  flight.Tap(*board_, t);
  Tap tap{Best(flight, t, t + kAhead), 0};
  if (tap.height > -1e6) tap.edge = Edge(flight, t);
  return tap;
}

// False: it dies on the way.
bool GearOutlook::Flies(GearFlight& flight, double& t, double until) const {
  for (; t < until - kHalf; t += kFrame) {
    if (flight.Riding) {
      t = until;
      return true;
    }
    const Event event = flight.Step(*board_, t, kFrame);
    if (event == Event::Hit || event == Event::Fell) return false;
  }
  return true;
}

// Where it can hover, or rides.
double GearOutlook::Height(const GearFlight& flight, double t) const {
  if (!flight.Riding) return flight.Y + flight.VY * flight.VY / (2 * board_->Level.Gravity()) - 1;
  return flight.Gear == board_->Last() ? kTop : board_->Y(flight.Gear) + GearBoard::kOrbit;
}

double GearOutlook::Best(GearFlight flight, double t, double until) const {
  double best = -1e9;
  for (const double rhythm : kRhythms) {
    GearFlight next = flight;
    double then = t;
    if (!Flies(next, then, t + rhythm)) break;
    if (next.Riding) return std::max(best, Height(next, then));
    if (then >= until) {
      best = std::max(best, Height(next, then));
      continue;
    }
    next.Tap(*board_, then);
    best = std::max(best, Best(next, then, until));
  }
  return best;
}

// How much earlier or later everything could turn before it stopped the dot on its way.
double GearOutlook::Edge(const GearFlight& tapped, double t) const {
  for (const double shift : kShifts)
    for (const double sense : {-1, 1}) {
      GearFlight flight = tapped;
      double then = t + sense * shift;
      if (then >= 0 && !Flies(flight, then, then + kRhythms[0])) return shift;
    }
  return 0;
}

}  // namespace QV::Policy
