// Between the menu and the board the ball stays in sight.
#include "core/preferences.h"
#include "core/shared_ball.h"
#include "core/theming.h"
#include "engine/engine.h"
#include "menu/menu_manager.h"

namespace QV {
namespace {

using engine::Ease, engine::Tween, engine::Vec2, engine::Vec3;

constexpr float kBallSeconds = 0.45f, kGroundSeconds = 0.4f, kShadowSeconds = 0.2f;
constexpr float kRestAfter = 0.15f, kRestSeconds = 0.25f;
constexpr float kOvershoot = 1.2f, kRising = 0.7f;  // of its size, where it was not seen before

Ref<engine::Image> Sphere(const engine::Object& hero) { return hero.find_in_children<engine::Image>(true); }
engine::Box2 Place(const engine::Image& sphere) { return sphere.object().find<engine::Rect>()->on_screen(); }

bool In_Sight(const SharedBall& ball) {
  const auto near = [&](float at, int side) {
    return at > -ball.radius && at < static_cast<float>(side) + ball.radius;
  };
  return near(ball.centre.x, engine::Screen::width()) && near(ball.centre.y, engine::Screen::height());
}

void Fade_In(engine::Object& part) {
  const auto group = part.find<engine::Group>();
  group->alpha = 0;
  Tween::Value(part, 0, 1, kRestSeconds, [group](float alpha) { group->alpha = alpha; }).Delay(kRestAfter);
}

}  // namespace

Ref<engine::Object> MenuManager::Hero() const {
  for (const auto& hero : {hero_main.ref(), hero_failed.ref(), hero_passed.ref()})
    if (hero->active_self()) return hero;
  return {};
}

void MenuManager::Leave_Ball() {
  const auto hero = Hero();
  if (!hero || nav_menu_cluster->active_self()) return;
  const auto sphere = Sphere(*hero);
  const engine::Box2 at = Place(*sphere);
  SharedBall::Leave(
      {SharedBall::Scene::Menu, at.centre(), at.width / 2, sphere->colour, Theme::Ground(qvP->dark_mode)});
}

// The ball goes home from the hub's place, and the rest comes after it. Of a hub out of sight nobody saw the place.
void MenuManager::Take_Up_Ball() {
  const SharedBall left = SharedBall::Take();
  const auto hero = Hero();
  if (left.left_by != SharedBall::Scene::Game || !hero) return;
  const engine::Box2 at = Place(*Sphere(*hero));
  const Vec3 home = hero->position();
  if (In_Sight(left)) {
    const float unit = engine::Screen::pixels_per_unit() * hero->parent()->world_scale().x;
    hero->set_position(home + Vec3((left.centre - at.centre()) * (1 / unit)));
    hero->set_scale(2 * left.radius / at.width);
    Tween::MoveLocal(hero, home, kBallSeconds).Ease(Ease::OutCubic);
  } else {
    hero->set_scale(kRising);
  }
  Tween::Scale(hero, 1, kBallSeconds).Ease(Ease::OutBack, kOvershoot);
  if (left.ground != Theme::Ground(qvP->dark_mode)) Gather_Ground(left.ground, Sphere(*hero));
  for (const auto& part : {core_buttons.ref(), main_header.ref(), stats_button.ref()}) Fade_In(*part);
  for (const auto& line : {level_failed_timestamp.ref(), level_failed_counter.ref(), level_passed_timestamp.ref(),
                           level_passed_counter.ref()})
    Fade_In(line->object());
}

// The colour that the board's ground had draws together behind the ball, whose shadow falls on the menu's own.
void MenuManager::Gather_Ground(engine::Colour colour, const Ref<engine::Image>& sphere) {
  const float unit = engine::Screen::pixels_per_unit();
  const Vec2 screen = engine::Screen::canvas();
  const auto middle = [=] { return Place(*sphere).centre() * (1 / unit) - screen * 0.5f; };
  const Vec2 from = middle();
  const float whole = 2 * engine::Length(Vec2{screen.x / 2 + std::fabs(from.x), screen.y / 2 + std::fabs(from.y)});
  engine::Object& disc = last_ground->object();
  const auto rect = disc.find<engine::Rect>();
  last_ground->colour = colour;
  disc.set_active(true);
  sphere->ball_shadow = 0;
  Tween::Value(disc, 0, 1, kGroundSeconds,
               [=](float gone) {
                 const float across = engine::Mix(whole, Place(*sphere).width / unit, gone);
                 rect->set_position(middle());
                 rect->set_size({across, across});
               })
      .Ease(Ease::OutCubic)
      .Then([this, sphere] {
        last_ground->object().set_active(false);
        Tween::Value(sphere->object(), 0, 1, kShadowSeconds, [sphere](float shadow) { sphere->ball_shadow = shadow; });
      });
}

}  // namespace QV
