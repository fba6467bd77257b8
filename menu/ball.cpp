#include "menu/ball.h"

#include "base/numbers.h"
#include "core/preferences.h"
#include "core/shared_ball.h"
#include "core/theming.h"
#include "engine/engine.h"
#include "menu/buttons.h"
#include "menu/fail_screen.h"
#include "menu/menu_manager.h"
#include "menu/pass_screen.h"
#include "menu/replay.h"
#include "menu/settings.h"
#include "progress/phoenix.h"

namespace QV {
namespace {

using Ball = Policy::MenuShows::Ball;
using engine::Ease, engine::Tween, engine::Vec2, engine::Vec3;
using Policy::Text;

constexpr float kLeaveSeconds = 0.2f, kEnterSeconds = 0.6f;  // one after the other
constexpr float kGroundSeconds = 0.4f, kShadowSeconds = 0.2f;
constexpr float kNumberAbove = 44;  // its word, on the ball

Ref<engine::Image> Sphere(const engine::Object& hero) { return hero.find_in_children<engine::Image>(true); }
engine::Box2 Place(const engine::Image& sphere) { return sphere.object().find<engine::Rect>()->on_screen(); }

}  // namespace

Ref<engine::Object> MenuBall::Hero() const {
  for (const auto& hero : {hero_main.ref(), hero_failed.ref(), hero_passed.ref()})
    if (hero->active_self()) return hero;
  return {};
}

Ref<engine::Image> MenuBall::Shown_Sphere() const {
  const auto hero = Hero();
  return hero && !menu->settings->nav_menu_cluster->active_self() ? Sphere(*hero) : nullptr;
}

void MenuBall::Leave_Ball() {
  const engine::Colour ground = Theme::Ground(qvP->dark_mode);
  const auto sphere = Shown_Sphere();
  SharedBall::Leave(sphere ? SharedBall::Of(SharedBall::Scene::Menu, *sphere, ground)
                           : SharedBall{.left_by = SharedBall::Scene::Menu, .ground = ground});
}

// The ball goes home from the hub's place, in sight or not, and the rest comes after it.
void MenuBall::Take_Up_Ball() {
  const SharedBall left = SharedBall::Take();
  const auto hero = Hero();
  if (left.left_by == SharedBall::Scene::None || left.left_by == SharedBall::Scene::Menu || !hero) return;
  left.Bring_Home(hero, Sphere(*hero));
  if (left.ground != Theme::Ground(qvP->dark_mode)) Gather_Ground(left.ground, Sphere(*hero));
  for (const auto& part :
       {menu->buttons->core_buttons.ref(), menu->buttons->main_header.ref(), menu->buttons->stats_button.ref(),
        menu->replay->replaying_level_obj.ref(), menu->replay->daily_active_obj.ref()})
    SharedBall::Come_After(*part);
  for (const auto& line :
       {menu->fail_screen->level_failed_timestamp.ref(), menu->fail_screen->level_failed_counter.ref(),
        menu->pass_screen->level_passed_timestamp.ref(), menu->pass_screen->level_passed_counter.ref()})
    SharedBall::Come_After(line->object());
}

// The colour that the board's ground had draws together behind the ball, whose shadow falls on the menu's own.
void MenuBall::Gather_Ground(engine::Colour colour, const Ref<engine::Image>& sphere) {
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

std::vector<Ref<engine::Object>> MenuBall::Heroes(Ball ball) const {
  if (ball == Ball::Failed) return {hero_failed};
  if (ball == Ball::Passed) return {hero_passed, card_passed};
  return {hero_main};
}

void MenuBall::Show_Heroes(const std::vector<Ref<engine::Object>>& heroes) {
  for (const auto& hero : {hero_main.ref(), hero_failed.ref(), hero_passed.ref(), card_passed.ref()})
    Set_Nav_Visible(hero, std::ranges::count(heroes, hero) > 0);
}

void MenuBall::Show_Ball(Ball ball, Comes comes) {
  if (std::exchange(shown, ball) == ball) return;
  const auto before = Shown_Sphere();
  engine::Cancel(hero_main);
  if (comes == Comes::AtOnce || comes == Comes::Softly) {
    hero_main->set_scale(1);
    hero_main->set_y(kHeroY);
    const SharedBall left = before ? SharedBall::Of(SharedBall::Scene::Menu, *before, {}) : SharedBall{};
    Show_Heroes(Heroes(ball));
    if (comes == Comes::Softly && before) left.Bring_Home(Hero(), Shown_Sphere());
    return;
  }
  Tween::Scale(hero_main, 0, comes == Comes::Alone ? 0 : kLeaveSeconds).Then([this, ball] {
    if (shown != ball) return;
    hero_main->set_scale(1);
    Show_Heroes(Heroes(ball));
    for (const auto& hero : Heroes(ball)) {
      hero->set_scale(0);
      Tween::Scale(hero, 1, kEnterSeconds).Ease(Ease::Spring);
    }
  });
}

// As on the board's hub. Letters stand closer than their width, so the last one would sit off the middle.
void MenuBall::Print_On_Ball(engine::Text& print, std::string_view words) {
  constexpr float kSizes[] = {380, 380, 380, 298, 225}, kLongest = 163;
  print.set_text(words);
  print.style.size = words.size() < std::size(kSizes) ? kSizes[words.size()] : kLongest;
  print.object().set_x(-print.style.spacing / 200 * print.style.size);
}

// The ball names what Play plays. After the last level there is nothing to name but what was done.
void MenuBall::Set_Level_Lines() {
  const bool own = qvP->On_Own_Level(), daily = qvP->Whose_Attempt() == Whose::Daily;
  const bool done = own && qvP->current_level > qvP->last_level;
  const int level = std::min(qvP->Attempt_Level(), qvP->last_level);
  const std::string number = Text(QVPhoenix::Shown_Level(qvP, level));
  const std::string_view word = done ? "ALL PASSED" : "LEVEL";
  Print_On_Ball(*level_label_text, daily ? "DAILY" : number);
  level_label_text->object().set_y(daily ? 0 : kNumberAbove);
  level_label_word->set_text(daily ? "" : word);
  Print_On_Ball(*menu->pass_screen->level_hero, number);
  menu->pass_screen->level_hero_word->set_text(word);
  menu->buttons->level_text->set_text(done || (!own && !daily) ? "REPLAY" : "PLAY");
}

}  // namespace QV
