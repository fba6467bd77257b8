/*
 * Keeps a second ring of blanks turning around a point above its own object. Begin creates the
 * blanks once; each late frame moves a single shared angle, and Place works out every position
 * from a blank's starting angle plus that angle. Restoring the ring after a shot therefore takes
 * one number, which Capture_Pre_Shot_State must have saved before the shot.
 */
#include "game/overlapping_ring.h"

#include <cmath>

#include "engine/time.h"
#include "game/dot_game_manager.h"

namespace QV {
namespace {

constexpr float kAbove = 4, kAside = 1.5f;

}  // namespace

engine::Vec3 OverlappingDotManager::Centre() const {
  const float aside = overlap_direction == 1 ? kAside : overlap_direction == 2 ? -kAside : 0;
  return object().world_position() + engine::Vec3{aside, kAbove, 0};
}

void OverlappingDotManager::Begin(DotGameManager& game) {
  if (!blank_dots.empty()) {  // a shot was taken back: both rings stand as they stood before it
    turned = turned_before_shot;
    return Place();
  }
  dot_game_manager = game;
  overlap_direction = game.overlap_dir;
  rot_speed = static_cast<float>(game.overlappingSpeed);
  for (int i = 0; i < game.overlappingDots; ++i)
    blank_dots.push_back(
        {game.Make_Dot("Dot_Overlap_Blank", {}),
         Policy::ClassicLevel::EvenDegrees(i, static_cast<float>(game.overlappingDots)) * engine::kDegrees});
  Place();
  set_enabled(true);
}

void OverlappingDotManager::Place() {
  for (const auto& blank : blank_dots)
    blank.sprite->set_world_position(DotRotationManager::CalculateNewPosition(Centre(), blank.angle + turned, radius));
}

void OverlappingDotManager::OnLateFrame() {
  if (dot_game_manager->game_over) return;
  const float step = rot_speed * engine::Time::delta() * engine::kDegrees;
  // Wrapping to within half a turn either way keeps the angle small, so float precision doesn't
  // fade in a long game.
  turned = std::remainder(turned + (normalDirection ? step : -step), engine::kFullTurn);
  Place();
}

}  // namespace QV
