// Lanes that creep: a run that stands where the board stands.
#include "engine/engine.h"
#include "game/mechanics/yv/rules/yv_outlook.h"
#include "game/mechanics/yv/yv_mechanic.h"
#include "game/ring.h"
#include "tests/player/look.h"
#include "tests/player/sight.h"

namespace player {

// Copies the lanes' present state into a run of its own, which the outlook can play on. The
// mechanic must be a YVMechanic, as the cast does not check, and game.rings must hold the level's
// rings in the same order.
QV::Policy::YVRun Run_Of(QV::DotGameManager& game) {
  const auto& yv = static_cast<const QV::YVMechanic&>(*game.mechanic);
  QV::Policy::YVRun run;
  run.level = std::make_shared<QV::Policy::YVSettled>(yv.yv_level, yv.board.ww_gap);
  run.clock = yv.yv_clock;
  run.started = yv.yv_started;
  run.hold_ring = yv.yv_hold_ring;
  for (const auto& group : yv.yv_groups) run.groups.push_back({group.v, group.u});
  for (int lane = 0; lane < yv.yv_level.LaneCount(); ++lane) run.landed.push_back(yv.Left_Lane(lane));
  for (int k = 0; k < yv.yv_level.RingCount(); ++k) {
    auto& bodies = run.rings.emplace_back();
    const auto& ring = *game.rings[k];
    for (const auto& info : ring.dots_circulating) {
      if (!Noticed(*info->sprite)) continue;
      // Just blanks swell, and just on levels that pulse; they enter at full swell whatever their
      // size at this moment, while other dots keep the radius they show.
      const bool own = std::ranges::find(ring.kk_blanks, info->sprite) != ring.kk_blanks.end();
      bodies.push_back({info->angle / engine::kDegrees,
                        RadiusOf(*info->sprite) * (own && yv.yv_level.PulseEvery > 0 ? QV::Policy::kPulseSwell : 1)});
    }
  }
  return run;
}

// Gives nothing once the queue is empty. Where the player picks a ring, the choices are the ring
// centres in the order of game.rings; elsewhere they stay empty.
std::unique_ptr<Outlook> Look_At_Lanes(QV::DotGameManager& game, const Foresight&) {
  const auto& yv = static_cast<const QV::YVMechanic&>(*game.mechanic);
  if (game.dot_queue.empty()) return nullptr;
  auto outlook = std::make_unique<QV::Policy::YVOutlook>(Run_Of(game), yv.yv_holding);
  if (yv.yv_level.Choose)
    for (const auto& ring : game.rings)
      outlook->choices.push_back({ring->object().world_position().x, ring->object().world_position().y});
  return outlook;
}

}  // namespace player
