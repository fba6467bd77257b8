/*
 * Moves the dots of a ring by one shared angle step a frame and sets each one's position from its
 * angle, so that their spacing holds. The records in dots_circulating are what everything here
 * works on: joining adds one, turning, restoring and rewinding write new angles into them through
 * Place, and the lines are then updated from the moved dots. Speed and direction are changed by
 * two timers that arm themselves again until the game is over.
 */
#include "game/ring.h"

#include <algorithm>
#include <cmath>

#include "core/preferences.h"
#include "engine/deferred.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "game/dot_game_manager.h"
#include "game/pulse.h"
#include "game/rules/dot_size.h"
#include "game/sticks.h"

namespace QV {
namespace {

constexpr float kAtBottom = 4.712389f, kAtTop = 1.5707964f;  // radians
constexpr int kSmallLandingLevels = 14;
constexpr float kSmallLanding = 0.095f;
constexpr float kSwellingSeconds = 0.2f;

// Because floor rounds downwards, negative angles come into the turn too: -π/2 becomes 3π/2.
float Wrapped(float angle) { return angle - engine::kFullTurn * std::floor(angle / engine::kFullTurn); }

void Destroy_All(std::vector<Ref<engine::Object>>& dots) {
  for (const auto& dot : dots) engine::Destroy(dot);
  dots.clear();
}

}  // namespace

void DotRotationManager::OnLateFrame() {
  engine::GuardOnce("DotRotationManager.OnLateFrame", late_update_failure_reported, [this] { Turn(); });
}

void DotRotationManager::Turn() {
  DotGameManager& game = *dot_game_manager;
  if (game.game_over) {
    if (game.qvP->level_failed) dot_line_manager->UpdateLines();
    return;
  }
  // Recorded before the exits below, so that on a stopped ring both angles are equal and AngleAt
  // gives the same place for every t.
  if (ppMode)
    for (const auto& info : dots_circulating) info->prev_angle = info->angle;
  if (game.mechanic && game.mechanic->own_places()) return dot_line_manager->UpdateLines();
  if (!stopRotating && !dots_circulating.empty()) {
    const float dt = engine::Time::delta();
    if (dynamic_radius) {
      // The clamp yields exactly 0 or 1 at the ends, which is why the equality tests can turn the
      // direction round. At a speed of 0.1 one sweep between the two radii takes ten seconds.
      lerpTime = std::clamp(lerpTime + dt * speed * direction, 0.0f, 1.0f);
      if (lerpTime == 1) direction = -1;
      if (lerpTime == 0) direction = 1;
      radius = radius_start + lerpTime * (radius_end - radius_start);
    }
    // Starting from the 0.2 that Add_Blank_Dots sets, the ring opens to 2 in 0.6 seconds.
    if (intro_welcome_mode) radius = std::min(radius + 3 * dt, 2.0f);
    // Starting from 0 gives the signed step alone, worked out once for the whole ring.
    const float step = CalculateNewAngle(0, normalDirection);
    for (const auto& info : dots_circulating)
      if (!info->ignore && info->sprite) Place(*info, info->angle + step);
    dot_line_manager->UpdateLines();
  }
}

float DotRotationManager::DotInfo::AngleAt(float t) const {
  // The remainder takes the shorter way round: from 6.2 to 0.1 it goes 0.18 forward through the
  // full turn, not 6.1 back. The result can lie outside one turn, which Place corrects.
  return prev_angle + t * std::remainder(angle - prev_angle, engine::kFullTurn);
}

// Uses the ring's present radius, not the one in the record, so a changing radius moves all placed
// dots together. What a dot carries follows only in ppMode.
void DotRotationManager::Place(DotInfo& info, float angle) {
  const engine::Vec3 centre = object().world_position();
  const engine::Vec3 at = CalculateNewPosition(centre, angle, radius);
  info.angle = Wrapped(angle);
  info.sprite->set_world_position(at);
  info.sprite->set_world_rotation({});
  if (!ppMode || !info.entangled_obj) return;
  info.entangled_obj->set_world_position(info.stuck ? Stuck_Position(centre, at, info) : at);
  info.entangled_obj->set_world_rotation({});
}

float DotRotationManager::CalculateNewAngle(float angle, bool counter_clockwise) const {
  const float step = rot_speed * QVFrameSmooth::Rotation_Dt(dot_game_manager->qvP) * engine::kDegrees;
  return counter_clockwise ? angle + step : angle - step;
}

engine::Vec3 DotRotationManager::CalculateNewPosition(engine::Vec3 centre, float angle, float radius) {
  return {centre.x + radius * std::cos(angle), centre.y + radius * std::sin(angle), centre.z};
}

void DotRotationManager::Add_Sprite_To_Rotation(Ref<engine::Object> dot, bool at_bottom, float angle, bool ignore) {
  auto info = std::make_shared<DotInfo>();
  info->sprite = dot;
  // Negative angles count as none too, so callers with an angle from elsewhere go through Join_At.
  info->angle = angle > 0 ? angle : at_bottom ? kAtBottom : kAtTop;
  info->radius = radius;
  info->ignore = ignore;
  Register(std::move(info));
}

void DotRotationManager::Join_At(Ref<engine::Object> dot, float angle) {
  // An angle that wraps to exactly 0 is passed on as a full turn: the same point, but it passes
  // the test for a given angle instead of landing at the top.
  const float within = Wrapped(angle);
  Add_Sprite_To_Rotation(dot, false, within > 0 ? within : engine::kFullTurn);
}

void DotRotationManager::Register(DotInfoPtr info) {
  if (const auto contact = info->sprite ? info->sprite->find<DotCollider>() : Ref<DotCollider>())
    contact->dot_rotation_manager = *this;
  last_dot = info->sprite;
  norm_dots.push_back(info->sprite);
  // The record is shared with last_dot_info first, because the move in the next step leaves info
  // empty.
  last_dot_info = info;
  dots_circulating.push_back(std::move(info));
}

void DotRotationManager::Add_Blank_Dots(int count) {
  if (count < 1) return;
  DotGameManager& game = *dot_game_manager;
  if (intro_welcome_mode) radius = 0.2f;
  const engine::Vec3 centre = object().world_position();
  // diviThru adds places that stay empty: four blanks with a diviThru of 4 sit 45 degrees apart
  // and leave the rest of the ring open.
  const float places = diviThru + static_cast<float>(count);
  for (int i = 0; i < count; ++i) {
    const float angle = game.BlankDegrees(i, places) * engine::kDegrees;
    auto& dot = game.Make_Dot("Dot_Blank", CalculateNewPosition(centre, angle, radius));
    if (game.qvP->current_level <= kSmallLandingLevels && game.qvP->On_Own_Level()) dot.set_scale(kSmallLanding);
    auto info = std::make_shared<DotInfo>();
    info->sprite = dot;
    info->angle = angle;
    info->radius = radius;
    Register(std::move(info));
    dot_line_manager->AddDot(dot, false);
    blank_dots.emplace_back(dot);
  }
}

void DotRotationManager::Check_Dot_Circulating_Dot_Info(Ref<engine::Object> dot) {
  const auto found = std::find_if(dots_circulating.begin(), dots_circulating.end(),
                                  [&](const DotInfoPtr& info) { return info->sprite == dot; });
  // Only the turning record goes. The dot stays in norm_dots and keeps its line, which is why
  // Take_Back clears those as well.
  if (found != dots_circulating.end()) dots_circulating.erase(found);
}

DotRotationManager::DotInfoPtr DotRotationManager::Get_Dot_Info(Ref<engine::Object> dot) const {
  for (const auto& info : dots_circulating)
    if (info->sprite == dot) return info;
  return nullptr;
}

void DotRotationManager::Take_Back(Ref<engine::Object> dot) {
  Check_Dot_Circulating_Dot_Info(dot);
  std::erase(norm_dots, dot);
  dot_line_manager->Remove_Dot(dot);
}

void DotRotationManager::Capture_Pre_Shot_State() {
  pre_shot_angles.clear();
  for (const auto& info : dots_circulating)
    if (info->sprite) pre_shot_angles[info->sprite] = info->angle;
  // Set even when the ring has no dots, so that restoring an empty ring still counts as a success.
  pre_shot_captured = true;
}

bool DotRotationManager::Restore_Pre_Shot_State() {
  if (!pre_shot_captured) return false;
  float turned = 0;  // since then; what has landed meanwhile keeps its place among the others
  for (const auto& info : dots_circulating) {
    if (!info->sprite) continue;
    const auto before = pre_shot_angles.find(info->sprite);
    // Register appends, so dots that landed after the snapshot come after the known ones, and the
    // turn is measured by then. If a dot went from 1.0 to 1.5, one that landed at 4.7 is put back
    // to 4.2. A difference across the full turn is wrapped by Place.
    if (before != pre_shot_angles.end()) turned = info->angle - before->second;
    if (before != pre_shot_angles.end() || !info->ignore) Place(*info, info->angle - turned);
  }
  pre_shot_angles.clear();
  pre_shot_captured = false;
  return true;
}

// Needs ppMode, as prev_angle is recorded only there. The blended angle replaces the current one,
// so calling it twice with 0.5 in one frame ends a quarter of the way, not half.
void DotRotationManager::Rewind_To(float t) {
  if (!dot_game_manager) return;
  t = std::clamp(t, 0.0f, 1.0f);
  for (const auto& info : dots_circulating)
    if (!info->ignore && info->sprite) Place(*info, info->AngleAt(t));
  dot_line_manager->UpdateLines();
}

void DotRotationManager::Remove_Last_Dot() {
  std::erase(dots_circulating, last_dot_info);
  std::erase(norm_dots, last_dot);
  engine::Destroy(last_dot);
}

void DotRotationManager::Remove_All_Dots() {
  Destroy_All(blank_dots);
  for (const auto& info : dots_circulating) engine::Destroy(info->sprite);
  dots_circulating.clear();
  Destroy_All(norm_dots);
}

void DotRotationManager::Speed_Vary() {
  // Each call switches between two speeds. With 30, a speedVary of 2 and speed_varied set, the
  // first call gives 15 and the next 30 again.
  rot_speed = speed_varied ? rot_speed / speedVary : rot_speed * speedVary;
  speed_varied = !speed_varied;
  if (dot_game_manager->game_over || speedChange <= 0) return;
  CancelTimer("Speed_Vary");
  Once("Speed_Vary", speedChange, [this] { Speed_Vary(); });
}

void DotRotationManager::Direction_Alternate() {
  // The direction is derived from the flag, not flipped, so a change made by a tap lasts only
  // until the next alternation. An inverted ring gets the opposite result.
  normalDirection = alternateDirection != alternate_inverted;
  alternateDirection = !alternateDirection;
  if (dot_game_manager->game_over) return;
  alterVary = Policy::ClassicLevel::AlternationSeconds(alterVary);
  CancelTimer("Direction_Alternate");
  Once("Direction_Alternate", alterVary, [this] { Direction_Alternate(); });
}

void DotRotationManager::Stop_Timers() {
  CancelTimer("Direction_Alternate");
  CancelTimer("Speed_Vary");
}

void DotRotationManager::Swell(const std::vector<Ref<engine::Object>>& dots, float factor) {
  for (const auto& dot : dots) {
    if (!dot) continue;
    // The size is stored only on the first swell, so factors do not build up: 1.5 twice is still
    // 1.5 times the dot's own size.
    const engine::Vec3 own = own_sizes.try_emplace(dot, dot->scale()).first->second;
    engine::Tween::Scale(dot, own * factor, kSwellingSeconds);
  }
}

void DotRotationManager::Reset_Sizes() {
  for (const auto& [dot, size] : own_sizes)
    if (dot) engine::Tween::Scale(dot, size, kSwellingSeconds);
  blanksExpanded = false;
}

float DotRotationManager::Own_Radius(const Ref<engine::Object>& dot) const {
  const auto own = own_sizes.find(dot);
  // Scales the present radius back: a dot of own scale 0.1, now at 0.15 with a radius of 0.3,
  // gives 0.2. The dot must exist, and once stored its scale must not be 0.
  return dot->find<engine::Sprite>()->world_radius() * (own == own_sizes.end() ? 1 : own->second.x / dot->scale().x);
}

void DotRotationManager::Expand_Blanks() {
  Swell(blank_dots, blanksExpanded ? 1 : Policy::kSwollenBlank);
  blanksExpanded = !blanksExpanded;
}

// The timer callbacks hold this object's pointer, so they must not outlive it.
void DotRotationManager::OnDestroy() { Stop_Timers(); }

}  // namespace QV
