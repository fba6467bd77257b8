#include "game/hub_entrance.h"

#include <algorithm>

#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/outcome/dot_light_dark_manager.h"

namespace QV {
namespace {

using engine::Ease, engine::Vec2;

constexpr float kSmall = 0.1f;  // of its size, where no ball was before it
constexpr float kSeconds = 0.35f, kGroundSeconds = 0.2f, kLongestFrame = 1 / 30.0f;

Ref<engine::Sprite> Disc(const DotGameManager& game) { return game.centre_dot->find<engine::Sprite>(); }

Vec2 In_Halves(Vec2 pixel) {
  return {2 * pixel.x / static_cast<float>(engine::Screen::width()) - 1,
          2 * pixel.y / static_cast<float>(engine::Screen::height()) - 1};
}

float Gone(float elapsed, float seconds, Ease ease) { return engine::Eased(ease, std::min(elapsed / seconds, 1.0f)); }

}  // namespace

SharedBall HubEntrance::Hub() const {
  const auto disc = Disc(*game);
  const auto camera = game->View_Camera();
  const engine::Vec3 centre = camera->WorldToScreen(disc->object().world_position());
  return {SharedBall::Scene::Game, centre, disc->world_radius() * camera->PixelsPerUnit(centre.z), disc->colour,
          game->camera_obj->background};
}

void HubEntrance::OnStart() { Come_From(SharedBall::Take()); }

void HubEntrance::Come_From(const SharedBall& left) {
  from = left;
  elapsed = 0;
  if (from.left_by == SharedBall::Scene::None) return;
  ground = game->camera_obj->background;
  game->camera_obj->background = from.ground;
  own = Disc(*game)->colour;
  if (from.radius <= 0) from.colour = own;
  Paint(from.colour);
}

void HubEntrance::Paint(engine::Colour hub) {
  Disc(*game)->colour = hub;
  game->board_colours->Print_On(hub);
}

void HubEntrance::OnLateFrame() {
  if (from.left_by == SharedBall::Scene::None) return;
  elapsed += std::min(engine::Time::unscaled_delta(), kLongestFrame);
  if (!game->game_over)
    game->camera_obj->background = Mix(from.ground, ground, Gone(elapsed, kGroundSeconds, Ease::OutQuad));
  Bring_Home(Gone(elapsed, kSeconds, Ease::OutCubic));
  if (elapsed >= kSeconds) from = {};
}

void HubEntrance::Bring_Home(float t) {
  const auto camera = game->View_Camera();
  camera->enlarged = 1;
  camera->moved = {};
  Paint(Mix(from.colour, own, t));
  if (t >= 1) return;
  const SharedBall home = Hub();
  if (from.radius <= 0) from.centre = home.centre, from.radius = kSmall * home.radius;
  const float larger = engine::Mix(from.radius, home.radius, t) / home.radius;
  camera->moved = In_Halves(engine::Mix(from.centre, home.centre, t)) - In_Halves(home.centre) * larger;
  camera->enlarged = larger;
}

void HubEntrance::OnDisable() {
  if (game->centre_dot->active_self()) SharedBall::Leave(Hub());
}

}  // namespace QV
