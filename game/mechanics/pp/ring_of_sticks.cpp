// What the ring does for a board of sticks.
#include "game/ring.h"

namespace QV {

engine::Vec3 DotRotationManager::Stuck_Position(engine::Vec3 centre, engine::Vec3 tip, const DotInfo& info) const {
  const engine::Vec3 out = engine::Normalised(tip - centre);
  return tip + out * info.stuck_along + engine::Vec3{-out.y, out.x, 0} * info.stuck_across;
}

}  // namespace QV
