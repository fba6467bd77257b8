#include "game/hub_entrance.h"

#include <algorithm>

#include "engine/engine.h"
#include "game/dot_game_manager.h"

namespace QV {
namespace {

using engine::Vec2;

constexpr float kSeconds = 0.35f, kLongestFrame = 1 / 30.0f;

Ref<engine::Sprite> Disc(const DotGameManager& game) { return game.centre_dot->find<engine::Sprite>(); }

Vec2 In_Halves(Vec2 pixel) {
  return {2 * pixel.x / static_cast<float>(engine::Screen::width()) - 1,
          2 * pixel.y / static_cast<float>(engine::Screen::height()) - 1};
}

}  // namespace

SharedBall HubEntrance::Hub() const {
  const auto disc = Disc(*game);
  const auto camera = game->View_Camera();
  const engine::Vec3 at = disc->object().world_position(),
                     up = camera->object().world_rotation() * engine::Vec3{0, disc->world_radius(), 0};
  const Vec2 centre = camera->WorldToScreen(at);
  return {SharedBall::Scene::Game, centre, engine::Distance(centre, camera->WorldToScreen(at + up)), disc->colour,
          game->camera_obj->background};
}

void HubEntrance::OnStart() {
  from = SharedBall::Take();
  if (from.left_by != SharedBall::Scene::Menu) return;
  own = Disc(*game)->colour;
  Disc(*game)->colour = from.colour;
}

void HubEntrance::OnLateFrame() {
  if (from.left_by != SharedBall::Scene::Menu) return;
  elapsed += std::min(engine::Time::unscaled_delta(), kLongestFrame);
  const float t = game->game_over ? 1 : engine::Eased(engine::Ease::OutCubic, std::min(elapsed / kSeconds, 1.0f));
  const auto camera = game->View_Camera();
  camera->enlarged = 1;
  camera->moved = {};
  Disc(*game)->colour = Mix(from.colour, own, t);
  if (t >= 1) return void(from = {});
  const SharedBall home = Hub();
  const float larger = engine::Mix(from.radius, home.radius, t) / home.radius;
  camera->moved = In_Halves(engine::Mix(from.centre, home.centre, t)) - In_Halves(home.centre) * larger;
  camera->enlarged = larger;
}

void HubEntrance::OnDisable() {
  if (game->centre_dot->active_self()) SharedBall::Leave(Hub());
}

}  // namespace QV
