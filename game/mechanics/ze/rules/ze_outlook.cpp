#include "game/mechanics/ze/rules/ze_outlook.h"

#include <algorithm>
#include <cmath>

namespace QV::Policy {
namespace {

constexpr double kFrame = 1 / 60.0;
constexpr double kWidestEdge = 2, kHorizon = 16;  // seconds
constexpr double kUsualFlight = 0.1;
constexpr double kSoonest = 0.1;  // seconds from an arrival to the next tap
constexpr double kSafeRest = 1;   // leaves time to choose the next dash
constexpr int kFurther = 2;       // dashes that are thought through before a tap

}  // namespace

ZEOutlook::ZEOutlook(const ZELadder::Level& l, int stop, double arrives, double clock, const Foresight& known)
    : level(l), stop(stop), arrives(arrives), clock(clock) {
  double halts = 0, pace = 0, turns = 0;
  for (auto& rotor : level.Rotors) {
    if (rotor.Run > 0) {
      halts = rotor.Run + rotor.Pause;
      if (rotor.Swing) turns = halts;
    }
    if (rotor.Surge > 0) pace = rotor.SurgeP;
    // Whatever is not foreseen goes on as it does now.
    if ((rotor.Run > 0 && !known.halts) || (rotor.Surge > 0 && !known.pace)) {
      const double now = ZEMaze::RateAt(rotor, clock), turned = ZEMaze::Theta(rotor, clock);
      rotor.Run = rotor.Surge = 0;
      rotor.Speed = static_cast<float>(std::abs(now));
      rotor.Clockwise = now < 0;
      for (float& spoke : rotor.Spokes) spoke += static_cast<float>(std::fmod(turned - now * clock, 360));
    }
  }
  beat = {pace, turns, halts, 0};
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

// What it must beware of comes the later the longer the dash: all of that time is reckoned.
Outlook::Move ZEOutlook::At(double seconds, int) const {
  if (seconds < arrives || seconds >= rests || Harm(stop, clock + seconds, kFurther)) return {true, 0};
  double nearest = kWidestEdge;
  for (double apart = kFrame; apart < nearest; apart += kFrame)
    for (const double when : {seconds - apart, seconds + apart}) {
      const auto dash = ZEMaze::Dash(level, stop, clock + when);
      if (dash.Kind == ZEMaze::Kind::Arrive) continue;
      nearest = std::min(nearest, apart + std::max(0.0, dash.Seconds - kUsualFlight));
    }
  return {false, nearest};
}

}  // namespace QV::Policy
