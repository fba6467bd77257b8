// The classic ring: one queue, one dot a tap.
#include <algorithm>

#include "engine/engine.h"
#include "game/rules/ring_outlook.h"
#include "tests/player/look.h"
#include "tests/player/sight.h"

namespace player {
namespace {

using QV::Policy::RingBoard;

constexpr double kKnownFlight = 0.1;
constexpr double kShrinkingSeen = 1;  // second

RingBoard::Ring Ring_Of(QV::DotGameManager& game, const Foresight& known) {
  auto& turning = *game.dot_rotation_manager;
  RingBoard::Ring ring{Course_Of(turning), turning.radius, {}};
  if (known.sizes && turning.dynamic_radius) ring.radius = std::min(turning.radius_start, turning.radius_end);
  for (const auto& info : turning.dots_circulating) {
    if (!info->sprite || !Noticed(*info->sprite)) continue;
    double radius = RadiusOf(*info->sprite);
    const bool blank = std::ranges::find(turning.blank_dots, info->sprite) != turning.blank_dots.end();
    if (known.sizes && (blank ? game.expandBlanks && !turning.blanksExpanded : game.expandNorms && !game.normsExpanded))
      radius *= blank ? QV::Policy::kSwollenBlank : QV::Policy::kSwollenDot;
    ring.bodies.push_back({info->angle / engine::kDegrees, radius});
  }
  return ring;
}

}  // namespace

std::unique_ptr<Outlook> Look_At_Ring(QV::DotGameManager& game, const Foresight& known) {
  RingBoard board;
  board.rings.push_back(Ring_Of(game, known));
  if (game.dot_queue.empty()) return nullptr;
  const auto& dot = *game.dot_queue.front();
  const double radius = RadiusOf(dot), grown = game.enlargeOnEntry ? radius * game.Enlarge_Scale() : radius;
  const double hub = game.centre_dot->world_position().y;
  auto& volley = board.next.emplace_back();
  volley.push_back({.start = hub - Rest_Of(game, dot).y, .radius = radius, .landed = grown});
  if (game.addNewBlankOnTop && !game.blank_top_dot_queue.empty()) {
    const auto& blank = *game.blank_top_dot_queue.front();
    volley.push_back(
        {.entry = 90, .start = Rest_Of(game, blank).y - hub, .radius = RadiusOf(blank), .landed = RadiusOf(blank)});
  }
  board.flight = !game.moveInSpeedChanges ? game.moveInTime : game.moveInSpeedChanged ? game.moveInTime2 : kKnownFlight;
  auto outlook = std::make_unique<QV::Policy::RingOutlook>(std::move(board), known);
  outlook->ready = std::ranges::all_of(game.shots, &QV::DotGameManager::ShotOut::landed);
  outlook->left = static_cast<int>(game.dot_queue.size());
  outlook->beat.sizes = game.expandBlanks     ? game.expandVary
                        : game.expandNorms    ? game.expandNormVary
                        : game.dynamic_radius ? kShrinkingSeen
                                              : 0;
  Hear_Beat(game, *outlook);
  return outlook;
}

}  // namespace player
