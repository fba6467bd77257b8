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
constexpr float kOvershoot = 1.2f;

Ref<engine::Image> Sphere(const engine::Object& hero) { return hero.find_in_children<engine::Image>(true); }
engine::Box2 Place(const engine::Image& sphere) { return sphere.object().find<engine::Rect>()->on_screen(); }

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

// The ball goes home from the hub's place, and the rest comes after it.
void MenuManager::Take_Up_Ball() {
  const SharedBall left = SharedBall::Take();
  const auto hero = Hero();
  if (left.left_by != SharedBall::Scene::Game || !hero) return;
  const engine::Box2 at = Place(*Sphere(*hero));
  if (left.ground != Theme::Ground(qvP->dark_mode)) Gather_Ground(left.ground, at, Sphere(*hero));
  const Vec3 home = hero->position();
  const float unit = engine::Screen::pixels_per_unit() * hero->parent()->world_scale().x;
  hero->set_position(home + Vec3((left.centre - at.centre()) * (1 / unit)));
  hero->set_scale(2 * left.radius / at.width);
  Tween::MoveLocal(hero, home, kBallSeconds).Ease(Ease::OutCubic);
  Tween::Scale(hero, 1, kBallSeconds).Ease(Ease::OutBack, kOvershoot);
  for (const auto& part : {core_buttons.ref(), main_header.ref(), stats_button.ref()}) Fade_In(*part);
  for (const auto& line : {level_failed_timestamp.ref(), level_failed_counter.ref(), level_passed_timestamp.ref(),
                           level_passed_counter.ref()})
    Fade_In(line->object());
}

// The colour that the board's ground had draws together behind the ball, whose shadow falls on the menu's own.
void MenuManager::Gather_Ground(engine::Colour colour, engine::Box2 ball, const Ref<engine::Image>& sphere) {
  const float unit = engine::Screen::pixels_per_unit(), size = ball.width / unit;
  const Vec2 screen = engine::Screen::canvas(), middle = ball.centre() * (1 / unit) - screen * 0.5f;
  const float whole = 2 * engine::Length(Vec2{screen.x / 2, screen.y / 2 + std::fabs(middle.y)});
  engine::Object& disc = last_ground->object();
  const auto rect = disc.find<engine::Rect>();
  last_ground->colour = colour;
  disc.set_active(true);
  rect->set_position(middle);
  sphere->ball_shadow = 0;
  Tween::Value(disc, whole, size, kGroundSeconds,
               [rect](float across) {
                 rect->set_size({across, across});
               })
      .Ease(Ease::OutCubic)
      .Then([this, sphere] {
        last_ground->object().set_active(false);
        Tween::Value(sphere->object(), 0, 1, kShadowSeconds, [sphere](float shadow) { sphere->ball_shadow = shadow; });
      });
}

}  // namespace QV
