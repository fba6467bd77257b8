#include "game/shot_streak.h"

#include <algorithm>

#include "engine/time.h"

namespace QV {
namespace {

constexpr float kAlpha = 0.28f;                        // of the dot's, at the head
constexpr float kWidth = 0.55f, kPlainWidth = 0.165f;  // of the dot's; without a sprite
constexpr int kUnderSolids = -2;  // between them it would part them, and rods on balls get pale edges

}  // namespace

QVShotStreak& QVShotStreak::Create(engine::Ref<engine::Object> parent) {
  engine::Object& made = engine::Object::Build("Shot_Streak", parent, [](engine::Object& o) {
    auto& trail = o.add<engine::Trail>();
    trail.emitting = false;
    trail.seconds = 0.05f;
    trail.min_distance = 0.01f;
    trail.sorting_order = kUnderSolids;
    o.add<QVShotStreak>().trail = trail;
  });
  return *made.find<QVShotStreak>();
}

void QVShotStreak::Follow(engine::Ref<engine::Object> dot, float flight_seconds) {
  if (!dot || !trail) return;
  const auto sprite = dot->find<engine::Sprite>();
  const engine::Colour colour = sprite ? sprite->colour : engine::Colour{0, 0, 0, 1};
  trail->start_width = sprite ? kWidth * 2 * sprite->world_radius() : kPlainWidth;
  trail->end_width = 0;
  trail->start_colour = colour.WithAlpha(kAlpha * colour.a);
  trail->end_colour = colour.WithAlpha(0);
  target = dot;
  object().set_world_position(dot->world_position());
  trail->Clear();
  trail->emitting = true;
  stop_at = engine::Time::now() + std::max(flight_seconds, 0.0f);
}

void QVShotStreak::Cut() {
  target = nullptr;
  if (!trail) return;
  trail->emitting = false;
  trail->Clear();
}

void QVShotStreak::OnLateFrame() {
  if (!trail) return;
  if (target) {
    object().set_world_position(target->world_position());
    if (engine::Time::now() < stop_at) return;
    target = nullptr;
  }
  trail->emitting = false;
}

}  // namespace QV
