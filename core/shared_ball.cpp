/*
 * Carries a ball from one scene into the next without a jump. Of records its place on screen,
 * radius and colours; Bring_Home starts the new scene's hero from that record and animates it to
 * its own place, size and colour; Come_After holds other parts back meanwhile.
 */
#include "core/shared_ball.h"

#include "core/theme.h"
#include "engine/engine.h"
#include "policy/rules/game_look.h"

namespace QV {
namespace {

using engine::Ease, engine::Tween;

constexpr float kHomeSeconds = 0.45f, kBallColourSeconds = 0.25f, kOvershoot = 1.2f;
constexpr double kPale = 0.5;       // a luminance on which words are dark
constexpr float kStillPale = 0.7f;  // of the way to the ball's own colour: words that faded would be lost halfway
constexpr float kRestAfter = 0.15f, kRestSeconds = 0.25f;

}  // namespace

SharedBall SharedBall::Of(Scene scene, const engine::Image& sphere, engine::Colour ground) {
  const engine::Box2 at = sphere.object().find<engine::Rect>()->on_screen();
  return {scene, at.centre(), at.width / 2, sphere.colour, ground};
}

void SharedBall::Bring_Home(const Ref<engine::Object>& hero, const Ref<engine::Image>& sphere) const {
  const SharedBall here = Of(left_by, *sphere, ground);
  // A ball left at radius 120 that measures 80 here starts at 1.5 and returns to 1.
  hero->set_scale(radius / here.radius);
  Tween::Scale(hero, 1, kHomeSeconds).Ease(Ease::OutBack, kOvershoot);
  // With a radius of 0 it just grows from nothing, in its own place and colour.
  if (radius <= 0) return;
  const engine::Vec3 home = hero->position();
  // Pixels for one step of the hero's local position: at 100 pixels a unit and a parent scale of
  // 2, 50 pixels are 0.25.
  const float unit = engine::Screen::pixels_per_unit() * hero->parent()->world_scale().x;
  hero->set_position(home + engine::Vec3((centre - here.centre) * (1 / unit)));
  Tween::MoveLocal(hero, home, kHomeSeconds).Ease(Ease::OutCubic);
  const auto turn = [](const auto& piece, const auto& now) {
    now(0);
    Tween::Value(piece->object(), 0, 1, kBallColourSeconds, now).Ease(Ease::OutQuad);
  };
  turn(sphere,
       [sphere, from = colour, to = sphere->colour](float gone) { sphere->colour = engine::Mix(from, to, gone); });
  if (Policy::Contrast::Luminance(colour.r, colour.g, colour.b) <= kPale) return;
  // OutQuad reaches 0.7 after about 0.11 of the 0.25 s; there the words switch in one step.
  for (const auto& words : hero->all_in_children<engine::Text>())
    turn(words, [words, own = words->colour](float gone) { words->colour = gone < kStillPale ? Theme::kNight : own; });
}

void SharedBall::Come_After(engine::Object& part) {
  auto group = part.find<engine::Group>();
  if (!group) group = part.add<engine::Group>();
  // Hidden at once; delay and fade end at 0.4 s, just before the ball is home at 0.45.
  group->alpha = 0;
  Tween::Value(part, 0, 1, kRestSeconds, [group](float alpha) { group->alpha = alpha; }).Delay(kRestAfter);
}

}  // namespace QV
