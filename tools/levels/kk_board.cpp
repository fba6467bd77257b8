/*
 * Rebuilds a ladder row as a player::Room: the ring, the volleys in firing order and the blanks as
 * bodies. ForgivesKK hands that room to Forgives with an average pace and the slower of the two
 * shots, and the designer ranks its candidates by the answer. LineOf turns a row into its table
 * line.
 */
#include "game/mechanics/kk/rules/kk_queues.h"
#include "tools/levels/kk.h"
#include "tools/levels/room.h"
#include "tools/levels/row_line.h"

namespace levels {
namespace {

using QV::Policy::KKDifficulty, QV::Policy::KKLadder, QV::Policy::KKQueues;

double Pace(const KKLadder::Level& l) {
  if (l.SpeedVary <= 0) return l.Speed;
  // Speed 50 with SpeedVary 2 has phases of 50 and 25, so a pace of 37.5; with Surge they are 50
  // and 100, so 75.
  const double other = l.Surge ? l.Speed * l.SpeedVary : l.Speed / l.SpeedVary;
  return (l.Speed + other) / 2;  // the phases are long enough to wait for the calm one
}

std::vector<player::Volley> Volleys(const KKLadder::Level& l) {
  std::vector<player::Volley> volleys;
  std::array<int, 4> fired{};
  const auto take = [&](int side) {
    const double radius = KKDifficulty::RadiusOf(l, KKDifficulty::QueuedSize(l, side, fired[side]++));
    return player::Shot{0, KKQueues::EntryDegrees(side), radius, radius};
  };
  // One dot per volley, going round the sides that have some left: queues 2, 1, 0, 0 fire from
  // sides 0, 1, 0.
  if (l.Choose) {
    for (bool any = true; any;) {
      any = false;
      for (int side = 0; side < 4; ++side)
        if (fired[side] < l.QueueCount(side)) volleys.push_back({take(side)}), any = true;
    }
    return volleys;
  }
  const auto queues = l.Volleys();
  for (auto sides = queues.NextVolley(fired); !sides.empty(); sides = queues.NextVolley(fired)) {
    auto& volley = volleys.emplace_back();
    for (int side : sides) volley.push_back(take(side));
  }
  return volleys;
}

}  // namespace

double ForgivesKK(const KKLadder::Level& l) {
  player::Room room{.ring = l.Radius, .volleys = Volleys(l)};
  for (int i = 0; i < int(l.BlankAngles.size()); ++i)
    room.bodies.push_back({l.BlankAngles[i], KKDifficulty::BlankRadiusMax(l, i)});
  if (l.AlterEvery > 0) {
    // The arc turned between reversals is taken at the slow phase, and stops halve it.
    const double slowest = l.SpeedVary > 0 && !l.Surge ? l.Speed / l.SpeedVary : l.Speed;
    Sweeps(room, l.AlterEvery * slowest * (l.StopEvery > 0 ? 0.5 : 1));
  }
  return Forgives(room, Pace(l), KKQueues::GapFor(l) / std::max(l.ShotTime, l.ShotTimeAlt));
}

std::string LineOf(const KKLadder::Level& l) {
  RowLine<KKLadder> line(l);
  line.Put("cw", line.usual.cw, !l.NormalDirection);
  return line.Text();
}

}  // namespace levels
