#include <algorithm>
#include <cmath>

#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/outcome/iso_view.h"
#include "policy/rules/iso_view.h"

namespace QV {
namespace {

constexpr float kInvisible = 0.001f;
constexpr float kSolid = 0.95f;       // what one sees through is drawn on the table and casts no shadow
constexpr float kFadesAlong = 0.01f;  // a line whose ends differ more in alpha stays flat

}  // namespace

// Everything is looked at once, when it is first found active.
void QVIsoView::Scan() {
  using Kind = engine::Renderer::Kind;
  found.clear();
  for (engine::Renderer* one : engine::Renderer::All())
    if (!one->gone() && (one->kind() == Kind::Text || one->object().active()) && !seen.contains(one->id()))
      found.push_back(one);
  for (engine::Renderer* one : found) {
    if (one->object().layer() == engine::Layer::Interface || one->object().find_in_parents<engine::Canvas>()) {
      seen.insert(one->id());
      continue;
    }
    seen.insert(one->id());
    if (one->kind() == Kind::Sprite) {
      auto& sprite = static_cast<engine::Sprite&>(*one);
      if (const auto at = sprite.object().world_position(); at.z != 0)
        sprite.object().set_world_position({at.x, at.y, 0});
      if (Is_Ball(sprite)) Make_Ball(sprite);
    } else if (one->kind() == Kind::Line) {
      Make_Tube(static_cast<engine::Line&>(*one));
    } else if (one->kind() == Kind::Text) {
      Make_Label(static_cast<engine::Text&>(*one));
    }
  }
}

bool QVIsoView::Is_Ball(const engine::Sprite& sprite) const {
  return sprite.picture &&
         (sprite.picture->kind() == engine::Picture::Kind::Disc || sprite.object().name().starts_with("Dot"));
}

void QVIsoView::Make_Ball(engine::Sprite& sprite) {
  if (!solid) return;
  auto& ball = sprite.object().add<engine::Ball>();
  ball.casts_shadow = cast != nullptr;
  sprite.forced_off = true;
  balls.push_back({sprite, ball});
  Sync_Ball(balls.back());
}

void QVIsoView::Sync_Ball(const Solid& one) const {
  const engine::Sprite& sprite = *one.sprite;
  engine::Ball& ball = *one.ball;
  const float strength = sprite.colour.a * sprite.tint.a;
  const bool visible = sprite.enabled() && sprite.picture && strength > kInvisible;
  ball.forced_off = !visible;
  if (!visible) return;
  ball.radius = sprite.size.x / 2;
  ball.colour = sprite.colour.WithAlpha(strength);
  if (const auto& parts = sprite.picture->parts(); !parts.empty())  // a medal, drawn on the ball that it is set into
    ball.colour = parts.front().colour.WithAlpha(strength);
  ball.art = sprite.picture->kind() == engine::Picture::Kind::Disc ? nullptr : sprite.picture;
  ball.sorting_order = sprite.sorting_order;
}

void QVIsoView::Make_Tube(engine::Line& line) {
  if (!solid) return;
  auto& tube = engine::Object::Make("Iso_Tube", line.object()).add<engine::Tube>();
  tube.casts_shadow = cast != nullptr;
  tube.world_space = line.world_space;
  tubes.push_back({line, tube});
  Sync_Tube(tubes.back());
}

void QVIsoView::Sync_Tube(const Rod& one) const {
  engine::Line& line = *one.line;
  engine::Tube& tube = *one.tube;
  const bool fades = std::fabs(line.end_colour.a - line.start_colour.a) > kFadesAlong;
  line.forced_off = !fades;
  const bool visible = !fades && line.running() && line.start_colour.a > kInvisible && line.points.size() > 1;
  tube.forced_off = !visible;
  if (!visible) return;
  const float scale = line.world_space ? 1 : std::fabs(line.object().world_scale().x);
  tube.radius = line.width * std::max(line.start_width, line.end_width) / 2 / std::max(scale, 1e-4f);
  tube.loop = line.loop;
  tube.points = line.points;
  for (auto& point : tube.points) point.z = 0;
  tube.colour = line.start_colour;
  tube.casts_shadow = cast && tube.colour.a >= kSolid;
  tube.sorting_order = line.sorting_order;
}

void QVIsoView::Set_Floor() {
  float smallest = 0;
  for (const auto& one : balls) {
    if (!one.sprite || !one.sprite->enabled() || !one.sprite->picture) continue;
    const float radius = one.sprite->world_radius();
    if (radius > 0 && (smallest == 0 || radius < smallest)) smallest = radius;
  }
  engine::board_light().floor_depth = static_cast<float>(Policy::IsoView::FloorFor(smallest));
}

}  // namespace QV
