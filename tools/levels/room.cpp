/*
 * Tells whether a ring's dots stand clear and how many seconds of mistiming a full set of shots
 * survives.
 */
#include "tools/levels/room.h"

#include <cmath>
#include <numbers>

namespace levels {
namespace {

// Dots that touch each other fail the level before the first tap.
bool Crowded(const player::Room& room) {
  const auto& dots = room.bodies;
  for (std::size_t i = 0; i < dots.size(); ++i)
    for (std::size_t j = 0; j < i; ++j) {
      // Folds the difference into -180 to 180: 359 and 1 are 2 degrees apart, not 358.
      const double apart = std::abs(std::remainder(dots[i].at - dots[j].at, 360));
      if (apart <= TouchDegrees(dots[i].radius + dots[j].radius, room.ring)) return true;
    }
  return false;
}

}  // namespace

double Forgives(player::Room room, double speed, double approach) {
  if (Crowded(room)) return -1;
  // Weighs the rim's sideways speed against the approach; 1 on a resting ring.
  room.stretch = std::hypot(1, speed * std::numbers::pi / 180 * room.ring / approach);
  const auto plan = player::FindRoom(room);
  return plan.places.size() < room.volleys.size() ? -1 : plan.spare / speed;
}

void Sweeps(player::Room& room, double degrees) {
  if (degrees < 360) room.reach = {0, degrees};
}

}  // namespace levels
