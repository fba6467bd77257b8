// Two dots that touch end the attempt, once.
#include <algorithm>

#include "core/preferences.h"
#include "core/reliability.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/outcome/highlight_overlap.h"
#include "policy/rules/policy_decisions.h"
#include "policy/rules/wall_policies.h"
#include "progress/midnight.h"
#include "progress/sticky_monkey.h"
#include "remote/policy_bridge.h"
#include "social/share_cards.h"
#include "telemetry/journey_funnel.h"

namespace QV {
namespace {

constexpr float kUsualMinOverlap = 0.185f;

float Y_Overlap(const engine::Collider& a, const engine::Collider& b) {
  const auto own = a.bounds(), other = b.bounds();
  return std::max(0.0f, std::min(own.y + own.height, other.y + other.height) - std::max(own.y, other.y));
}

}  // namespace

void DotCollider::OnContact(const engine::Contact& contact) {
  if (!dot_game_manager || dot_game_manager->game_over || !contact.other) return;
  DotGameManager& game = *dot_game_manager;
  if (game.mechanic && game.mechanic->Contact(object(), *contact.other)) return;
  if (!game.game_over && contact.other->name().find("Dot") != std::string::npos)
    game.Dots_Collided(object(), *contact.other);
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
    QVShareCards::Capture_Close(this, Share_Board_Ladder(), qvP->current_level, qvP->fail_count + 1, totalDots, a, b,
                                last_shot_dot);
    const bool first = last_shot_dot != &b;
    Mark_Overlap(first ? a : b, first ? b : a);
    Focus_Between(a.world_position(), b.world_position());

    const auto own = a.find<engine::CircleCollider>(), other = b.find<engine::CircleCollider>();
    const float overlap = own && other ? Y_Overlap(*own, *other) : 0;
    if (own) own->set_enabled(false);
    if (other) other->set_enabled(false);
    Judge_Near_Miss(overlap);
    fail_is_collision = true;
    Level_Failed(close_shot_fail);
  });
  if (!done && game_over) Never_Hang();
}

void DotGameManager::Mark_Overlap(Object& shot, Object& met) {
  if (!highlight_overlap) return;
  const auto& own = qvP->custom_dot_color;
  highlight_overlap->Mark(shot, met, own.empty() ? qvP->dark_mode : GetContrastingColor("#" + own));
  Start_Overlap_Flash();
}

void DotGameManager::Focus_Between(engine::Vec3 a, engine::Vec3 b) {
  if (!collision_focus) collision_focus = Object::Make("Collision_Focus");
  collision_focus->set_world_position((a + b) * 0.5f);
}

void DotGameManager::Judge_Near_Miss(float overlap) {
  const auto* wall = QVPolicyBridge::WallFor(qvP);
  const float least = wall && wall->forgiveness_min_overlap > 0 ? wall->forgiveness_min_overlap : kUsualMinOverlap;
  last_overlap_severity = std::clamp(overlap / (2 * least), 0.0f, 1.0f);
  close_shot_fail = overlap > least;
  const bool forgivable = classicMode() && !qvP->replay_mode && !qvP->jj_plus_mode && !QVMidnight::On(qvP);
  const float progress = Level_Progress();
  if (close_shot_fail && forgivable &&
      Policy::PolicyDecisions::ShouldForgiveNearMiss(wall, qvP->current_level, forgiven_this_attempt,
                                                     QVJourneyFunnel::Forgiven_This_Session, qvP->fail_count,
                                                     progress)) {
    if (Continue_Test_Mode()) {
      engine::Log(
          "DotGameManager - [TEST MODE] free forgiveness suppressed so the rewarded continue offer can be tested on "
          "this failure.");
    } else {
      forgiven_this_attempt += 1;
      QVJourneyFunnel::Forgiveness_Granted(qvP, qvP->current_level);
      Grant_Last_Shot();
    }
  }
  if (!forgiven_this_shot && forgivable && !qvP->daily_mode && !Continue_Test_Mode() &&
      QVStickyMonkey::Last_Shot(qvP, totalDots, progress, Rewarded_Continue_Possible())) {
    Grant_Last_Shot();
    sticky_last_shot_this_shot = true;
  }
}

void DotGameManager::Grant_Last_Shot() {
  retry_last_dot = forgiven_this_shot = true;
  retry_dots_remaining = totalDots;
}

}  // namespace QV
