// The classic ring: one queue, one dot a tap.
#include "engine/engine.h"
#include "game/rules/ring_outlook.h"
#include "tests/player/look.h"

namespace player {
namespace {

using QV::Policy::RingBoard;

constexpr double kSwell = 1.5, kSwellOwn = 1.1;  // blanks and landed dots, from time to time

double RadiusOf(const engine::Object& dot) { return QV::DotGameManager::kDotRadius * dot.world_scale().x; }

RingBoard::Ring Ring_Of(QV::DotGameManager& game, const Foresight& known) {
  auto& turning = *game.dot_rotation_manager;
  RingBoard::Ring ring{Course_Of(turning), turning.radius, {}};
  if (known.sizes && turning.dynamic_radius) ring.radius = std::min(turning.radius_start, turning.radius_end);
  for (const auto& info : turning.dots_circulating)
    if (info->sprite) ring.bodies.push_back({info->angle / engine::kDegrees, RadiusOf(*info->sprite)});
  return ring;
}

}  // namespace

std::unique_ptr<Outlook> Look_At_Ring(QV::DotGameManager& game, const Foresight& known) {
  RingBoard board;
  board.rings.push_back(Ring_Of(game, known));
  if (game.dot_queue.empty()) return nullptr;
  const auto& dot = *game.dot_queue.front();
  const double radius = RadiusOf(dot), grown = game.enlargeOnEntry ? radius * game.Enlarge_Scale() : radius;
  board.next = {{{.start = game.centre_dot->world_position().y - dot.world_position().y,
                  .radius = radius,
                  .landed = std::max(radius, grown)}}};
  board.flight = game.moveInTime;
  if (game.directionChangeTap) board.tap_factor = -1;
  if (game.slowTimeTap && game.slowDownRatio > 0)
    board.tap_factor *= game.slowTimeTapActive ? game.slowDownRatio : 1 / game.slowDownRatio;
  auto outlook = std::make_unique<QV::Policy::RingOutlook>(std::move(board), known);
  outlook->left = game.totalDots;
  Hear_Beat(game, *outlook);
  return outlook;
}

}  // namespace player
