// Two dots that touch end the attempt, once.
#include <algorithm>

#include "core/preferences.h"
#include "core/reliability.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/outcome/highlight_overlap.h"
#include "game/outcome/outcome.h"
#include "policy/rules/policy_decisions.h"
#include "policy/rules/wall_policies.h"
#include "progress/midnight.h"
#include "progress/sticky_monkey.h"
#include "remote/policy_bridge.h"
#include "social/share_cards.h"

namespace QV {
namespace {

constexpr float kUsualMinOverlap = 0.185f;
constexpr float kShownInside = 0.33f;  // of the smaller radius

float Y_Overlap(const engine::Collider& a, const engine::Collider& b) {
  const auto own = a.bounds(), other = b.bounds();
  return std::max(0.0f, std::min(own.y + own.height, other.y + other.height) - std::max(own.y, other.y));
}

// A quick shot is found deep inside what it met: one must be able to tell the two apart.
void Back_Out(engine::Object& shot, const engine::CircleCollider& own, const engine::CircleCollider& met) {
  if (own.trigger || met.trigger) return;
  const engine::Vec2 off = own.world_centre() - met.world_centre();
  const float away = engine::Length(off), smaller = std::min(own.world_radius(), met.world_radius());
  const float least = own.world_radius() + met.world_radius() - kShownInside * smaller;
  if (away >= least) return;
  const engine::Vec2 out = away > 0 ? off * (1 / away) : engine::Vec2{0, -1};
  shot.set_world_position(shot.world_position() + engine::Vec3(out * (least - away)));
}

}  // namespace

void DotCollider::OnContact(const Ref<engine::Object>& other) {
  if (!dot_game_manager || dot_game_manager->game_over || !other) return;
  DotGameManager& game = *dot_game_manager;
  if (game.mechanic && game.mechanic->Contact(object(), *other)) return;
  if (!game.game_over && other->name().find("Dot") != std::string::npos) game.Dots_Collided(object(), *other);
}

void DotGameManager::Dots_Collided(Object& a, Object& b) {
  const bool done = engine::Guard("DotGameManager.Dots_Collided", [&] {
    qvP->Debug("DotGameManager - Dots_Collided");
    if (game_over) return;
    engine::CancelAll();
    game_over = true;
    collided_last_dot = last_shot_dot == &a ? Ref<Object>(b) : Ref<Object>(a);
    collided_pair = {Ref<Object>(a), Ref<Object>(b)};
    if (mechanic) mechanic->Collided(a, b);
    const auto own = a.find<engine::CircleCollider>(), other = b.find<engine::CircleCollider>();
    const float overlap = own && other ? Y_Overlap(*own, *other) : 0;
    if (own && other && last_shot_dot == &a) Back_Out(a, *own, *other);
    if (own && other && last_shot_dot == &b) Back_Out(b, *other, *own);
    QVShareCards::Capture_Close(this, Share_Board_Ladder(), {qvP->current_level, qvP->fail_count + 1, totalDots}, a, b,
                                last_shot_dot);
    if (own) own->set_enabled(false);
    if (other) other->set_enabled(false);
    const auto* wall = QVPolicyBridge::WallFor(qvP);
    const float least = wall && wall->forgiveness_min_overlap > 0 ? wall->forgiveness_min_overlap : kUsualMinOverlap;
    const bool first = last_shot_dot != &b;
    outcome->Level_Failed({.shot = first ? a : b,
                           .met = first ? b : a,
                           .severity = std::clamp(overlap / (2 * least), 0.0f, 1.0f),
                           .close = overlap > least});
  });
  if (!done && game_over) outcome->Never_Hang();
}

}  // namespace QV
