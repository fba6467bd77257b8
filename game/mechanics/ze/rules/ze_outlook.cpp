#include "game/mechanics/ze/rules/ze_outlook.h"

#include <algorithm>
#include <cmath>

namespace QV::Policy {
namespace {

constexpr double kFrame = 1 / 60.0;
constexpr int kWidestEdge = 60;  // frames
constexpr double kReach = 0.4;   // of the player and a spoke's dot, and a little more
constexpr double kHorizon = 4;   // seconds
constexpr double kUsualFlight = 0.1;
constexpr double kSoonest = 0.1;  // seconds from an arrival to the next tap
constexpr double kSafeRest = 1;   // leaves time to choose the next dash
constexpr int kFurther = 2;       // dashes that are thought through before a tap

}  // namespace

ZEOutlook::ZEOutlook(const ZELadder::Level& l, int stop, double arrives, double clock, const Foresight& known,
                     Memory& shared)
    : level(l), stop(stop), arrives(arrives), clock(clock), memory(&shared) {
  if (shared.level != l.Number) shared = {l.Number, {}, {}};
  double halts = 0, pace = 0, turns = 0;
  for (auto& rotor : level.Rotors) {
    if (rotor.Run > 0) {
      halts = rotor.Run + rotor.Pause;
      if (rotor.Swing) turns = halts;
    }
    if (rotor.Surge > 0) pace = rotor.SurgeP;
    // Whatever is not foreseen goes on as it does now.
    if ((rotor.Run > 0 && !known.halts) || (rotor.Surge > 0 && !known.pace)) {
      memory = &own;
      const double now = ZEMaze::RateAt(rotor, clock), turned = ZEMaze::Theta(rotor, clock);
      rotor.Run = rotor.Surge = 0;
      rotor.Speed = static_cast<float>(std::abs(now));
      rotor.Clockwise = now < 0;
      for (float& spoke : rotor.Spokes) spoke += static_cast<float>(std::fmod(turned - now * clock, 360));
    }
  }
  beat = {pace, turns, halts, 0};
  alone = !Passes_Rotors();
  left = level.Moves_From(stop);
  flight = kUsualFlight;
  rests = arrives + ZEMaze::Wait(level, stop, kHorizon, clock + arrives).Seconds;
}

bool ZEOutlook::Harm(int from, double at, int further) const {
  const auto dash = ZEMaze::Dash(level, from, at);
  return dash.Kind != ZEMaze::Kind::Arrive || !Leaves_In_Time(dash.Next, at + dash.Seconds, further);
}

bool ZEOutlook::Leaves_In_Time(int at_stop, double at, int further) const {
  if (at_stop >= level.Last() || further == 0) return true;
  const double safe = ZEMaze::Wait(level, at_stop, kSafeRest, at).Seconds;
  if (safe >= kSafeRest) return true;
  for (double wait = kSoonest; wait < safe; wait += 2 * kFrame)
    if (!Harm(at_stop, at + wait, further - 1)) return true;
  return false;
}

bool ZEOutlook::Passes_Rotors() const {
  const double seconds = ZEMaze::MoveSeconds(level, stop);
  for (double t = 0; t < seconds + kFrame; t += kFrame) {
    const auto at = ZEMaze::MoveAt(level, stop, t);
    for (const auto& rotor : level.Rotors)
      if (std::hypot(at.x - rotor.X, at.y - rotor.Y) < rotor.Radius + kReach) return true;
  }
  return false;
}

double ZEOutlook::Met(int frame) const {
  const auto [known, fresh] = memory->met.try_emplace(Key(frame));
  if (fresh) {
    const auto dash = ZEMaze::Dash(level, stop, frame * kFrame);
    known->second = dash.Kind == ZEMaze::Kind::Arrive ? 0 : static_cast<float>(dash.Seconds);
  }
  return known->second;
}

Outlook::Move ZEOutlook::At(double seconds, int) const {
  if ((arrives > 0 && seconds < arrives) || seconds >= rests) return {true, 0};
  const int frame = static_cast<int>(std::lround((clock + seconds) / kFrame));
  const auto [known, fresh] = memory->moves.try_emplace(Key(frame));
  if (fresh) known->second = Judge(frame);
  return known->second;
}

// Seconds until a tap would be one too early or too late, and on to what it would meet then.
double ZEOutlook::Edge(int frame, int side) const {
  for (int apart = 1; apart < kWidestEdge; ++apart)
    if (const double after = Met(frame + side * apart); after > 0)
      return apart * kFrame + std::max(0.0, after - kUsualFlight);
  return kHorizon;
}

// The way is free between two spokes. The one that is met sooner leads the eye; the other, on a long ride far away, still
// tells how long there is time.
Outlook::Move ZEOutlook::Judge(int frame) const {
  if (Met(frame) > 0 || Harm(stop, frame * kFrame, kFurther)) return {true, 0};
  if (alone) return {false, kWidestEdge * kFrame};
  const double early = Edge(frame, -1), late = Edge(frame, 1);
  return {false, 2 * early * late / (early + late)};
}

}  // namespace QV::Policy
