// Sticks: a shot must meet a free one.
#include "engine/engine.h"
#include "game/mechanics/pp/pp_mechanic.h"
#include "game/mechanics/pp/rules/pp_outlook.h"
#include "tests/player/look.h"
#include "tests/player/sight.h"

namespace player {
// Turns the running game into a board of free sticks, obstacles and the next shot. The mechanic
// must be a PPMechanic, as the cast does not check it; an empty queue gives null, since the shot
// is read from its front.
std::unique_ptr<Outlook> Look_At_Sticks(QV::DotGameManager& game, const Foresight& known) {
  if (game.dot_queue.empty()) return nullptr;
  const auto& pp = static_cast<const QV::PPMechanic&>(*game.mechanic);
  auto& turning = *game.dot_rotation_manager;
  QV::Policy::PPBoard board;
  board.course = Course_Of(turning);
  const auto hub = game.centre_dot->world_position();
  board.ring = {{hub.x, hub.y}, turning.radius};
  for (const auto& info : turning.dots_circulating) {
    const auto& seen = info->entangled_obj ? info->entangled_obj : info->sprite;
    if (!info->sprite || !Noticed(*seen)) continue;
    // The order matters: a block counts as an obstacle whatever else is set. A stick that is
    // ignored or already holds something is no target.
    if (info->block)
      board.obstacles.push_back({info->angle, info->angle, {}, QV::DotGameManager::kDotRadius * info->block_scale});
    else if (info->stuck && info->entangled_obj)
      board.obstacles.push_back(
          {info->angle, info->angle, {info->stuck_along, info->stuck_across}, RadiusOf(*info->entangled_obj)});
    else if (!info->ignore && !info->entangled_obj && info->sprite->name() == "Empty_Stick")
      board.sticks.push_back({info->angle, info->angle, info->precision});
  }
  const auto& dot = *game.dot_queue.front();
  const auto at = Rest_Of(game, dot);
  const float radius = RadiusOf(dot), bottom = hub.y - turning.radius;
  board.shot = {at.x, at.y, at.y, radius};
  board.dot_scale = dot.world_scale().x;
  // Speed as distance over time: from a rest 4 below the ring's lowest point, with a moveInTime of
  // 0.5, it is 5 / 0.55, about 9.1 a second.
  board.climb = (bottom + kPast - at.y) / (kFirstPart * game.moveInTime);
  board.meets_at = bottom - static_cast<float>(kMeetsAt) * radius;
  auto outlook = std::make_unique<QV::Policy::PPOutlook>(std::move(board), known);
  // While a shot is in flight no new one is offered.
  outlook->ready = game.touch_available && pp.pp_in_flight.empty();
  outlook->left = game.totalDots;
  Hear_Beat(game, *outlook);
  return outlook;
}

}  // namespace player
