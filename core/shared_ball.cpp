#include "core/shared_ball.h"

#include "engine/engine.h"

namespace QV {
namespace {

using engine::Ease, engine::Tween;

constexpr float kHomeSeconds = 0.45f, kBallColourSeconds = 0.25f, kOvershoot = 1.2f;

}  // namespace

SharedBall SharedBall::Of(Scene scene, const engine::Image& sphere, engine::Colour ground) {
  const engine::Box2 at = sphere.object().find<engine::Rect>()->on_screen();
  return {scene, at.centre(), at.width / 2, sphere.colour, ground};
}

void SharedBall::Bring_Home(const Ref<engine::Object>& hero, const Ref<engine::Image>& sphere) const {
  if (radius <= 0) return;
  const SharedBall here = Of(left_by, *sphere, ground);
  const engine::Vec3 home = hero->position();
  const float unit = engine::Screen::pixels_per_unit() * hero->parent()->world_scale().x;
  hero->set_position(home + engine::Vec3((centre - here.centre) * (1 / unit)));
  hero->set_scale(radius / here.radius);
  Tween::MoveLocal(hero, home, kHomeSeconds).Ease(Ease::OutCubic);
  Tween::Scale(hero, 1, kHomeSeconds).Ease(Ease::OutBack, kOvershoot);
  sphere->colour = colour;
  Tween::Value(sphere->object(), colour, here.colour, kBallColourSeconds, [sphere](engine::Colour now) {
    sphere->colour = now;
  }).Ease(Ease::OutQuad);
}

}  // namespace QV
