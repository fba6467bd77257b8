#pragma once
#include <utility>

#include "core/launch.h"
#include "engine/math.h"

namespace QV {

// The menu and the board show the same ball. Each leaves word of it as it ends, and the other takes it up there.
struct SharedBall {
  enum class Scene { None, Menu, Game } left_by = Scene::None;
  engine::Vec2 centre;  // pixels
  float radius = 0;
  engine::Colour colour, ground;

  static void Leave(const SharedBall& ball) { *last = ball; }
  static SharedBall Take() { return std::exchange(*last, {}); }

 private:
  static PerLaunch<SharedBall> last;
};
inline PerLaunch<SharedBall> SharedBall::last;

}  // namespace QV
