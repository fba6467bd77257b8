#pragma once
#include <utility>

#include "core/launch.h"
#include "engine/interface.h"

namespace QV {

using engine::Ref;

// All scenes show the same ball on the same ground. Each leaves word of them as it ends, and the next takes them up.
struct SharedBall {
  enum class Scene { None, Menu, Game, Rounds } left_by = Scene::None;
  engine::Vec2 centre = {};  // pixels
  float radius = 0;          // 0: only the ground was there
  engine::Colour colour = {}, ground = {};

  static SharedBall Of(Scene scene, const engine::Image& sphere, engine::Colour ground);  // as it stands now
  // Lets the next scene's ball begin where this one was, as large and of its colour. Without one it grows from nothing.
  void Bring_Home(const Ref<engine::Object>& hero, const Ref<engine::Image>& sphere) const;
  static void Come_After(engine::Object& part);  // what else is in that scene fades in

  static void Leave(const SharedBall& ball) { *last = ball; }
  static SharedBall Take() { return std::exchange(*last, {}); }

 private:
  static PerLaunch<SharedBall> last;
};
inline PerLaunch<SharedBall> SharedBall::last;

}  // namespace QV
