#include "game/mechanics/ze/rules/ze_outlook.h"

#include <algorithm>
#include <cmath>

namespace QV::Policy {
namespace {

constexpr double kHorizon = 9;    // seconds: further than anyone plans, or the last chance in sight looks narrow
constexpr double kSoonest = 0.1;  // seconds from an arrival to the next tap
constexpr double kSafeRest = 1;   // leaves time to choose the next dash
constexpr int kFurther = 2;       // dashes that are thought through before a tap

}  // namespace

ZEOutlook::ZEOutlook(const ZELadder::Level& l, int stop, double arrives, double clock, const Foresight& known,
                     Memory& shared)
    : level(l), stop(stop), arrives(arrives), clock(clock), memory(&shared) {
  if (shared.level != l.Number) shared = {l.Number, {}};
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
  left = level.MovesFrom(stop);
  rests = arrives + ZEMaze::Wait(level, stop, kHorizon, clock + arrives).Seconds;
}

bool ZEOutlook::Harm(int from, double at, int further) const {
  const auto dash = ZEMaze::Dash(level, from, at);
  return dash.Kind != ZEMaze::Kind::Arrive || !LeavesInTime(dash.Next, at + dash.Seconds, further);
}

bool ZEOutlook::LeavesInTime(int at_stop, double at, int further) const {
  if (at_stop >= level.Last() || further == 0) return true;
  const double safe = ZEMaze::Wait(level, at_stop, kSafeRest, at).Seconds;
  if (safe >= kSafeRest) return true;
  for (double wait = kSoonest; wait < safe; wait += 2 * kFrame)
    if (!Harm(at_stop, at + wait, further - 1)) return true;
  return false;
}

bool ZEOutlook::Harms(double seconds, int) const {
  if ((arrives > 0 && seconds < arrives) || seconds >= rests) return true;
  const int frame = static_cast<int>(std::lround((clock + seconds) / kFrame));
  const auto [known, fresh] = memory->harms.try_emplace(Key(frame));
  if (fresh) known->second = Harm(stop, frame * kFrame, kFurther);
  return known->second;
}

}  // namespace QV::Policy
