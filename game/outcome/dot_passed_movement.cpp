#include "game/outcome/dot_passed_movement.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "core/reliability.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/outcome/rules/pass_hold.h"
#include "game/pulse.h"
#include "game/sticks.h"

namespace QV {
namespace {

using Dance = Policy::PassChoreography;
using Policy::PassTap;

constexpr float kUsualRate = 5;                         // outward, units a second
constexpr float kInSight = 0.88f, kMostGrowth = 2.2f;   // dots end there: of half the picture, of their first radius
constexpr float kSpinUp = 8, kFastestClassicSpin = 75;  // degrees a second, each second and dot

}  // namespace

void DotPassedMovement::Begin() {
  radius = rot_speed = tap_rev = 0;
  enable_rot_speed = true;
  ready = false;
  set_enabled(true);
}

void DotPassedMovement::Rev(const Policy::PassCore& core) { tap_rev = PassTap::RevAfterTap(&core, tap_rev); }

bool DotPassedMovement::Leads() const {
  return dot_rotation_manager->dot_game_manager->dot_passed_movement.ref() == this;
}

void DotPassedMovement::OnDisable() {
  if (zoom_camera) zoom_camera->size = zoom_base_size;
  zoom_camera = {};
  ready = false;
}

void DotPassedMovement::OnLateFrame() {
  engine::GuardOnce("DotPassedMovement.OnLateFrame", failure_reported, [this] {
    if (tap_rev > 0) tap_rev = PassTap::RevAfter(tap_rev, engine::Time::delta());
    Pass_Frame();
  });
}

void DotPassedMovement::Pass_Frame() {
  if (dot_rotation_manager->dots_circulating.empty()) return;
  if (sorted_pass && radius <= 0)
    Choreographed_Pass();
  else
    Classic_Pass_Frame();
  dot_line_manager->UpdateLines();
}

void DotPassedMovement::Place(DotInfo& info, float angle, float at_radius) {
  const engine::Vec3 centre = object().world_position();
  const engine::Vec3 at = DotRotationManager::CalculateNewPosition(centre, angle, at_radius);
  info.angle = angle;
  if (!info.sprite) return;
  info.sprite->set_world_position(at);
  info.sprite->set_world_rotation({});
  if (!dot_rotation_manager->ppMode || !info.entangled_obj) return;
  info.entangled_obj->set_world_position(info.stuck ? dot_rotation_manager->Stuck_Position(centre, at, info) : at);
  info.entangled_obj->set_world_rotation({});
}

// --- every dot on its own way out, round an ever faster ring

float DotPassedMovement::CalculateNewAngle(float angle, bool normal_direction) const {
  const float step = PassTap::SpinDegPerSecond(rot_speed, tap_rev) *
                     QVFrameSmooth::Rotation_Dt(dot_rotation_manager->dot_game_manager->qvP) * engine::kDegrees;
  return normal_direction ? angle + step : angle - step;
}

// To where a dot ends in sight, once the picture is so many times as wide.
float DotPassedMovement::Way_Out(float from, float zoom) const {
  const auto view = dot_rotation_manager->dot_game_manager->View_Camera();
  if (!view) return kUsualRate * hold_seconds;
  const engine::Vec3 centre = object().world_position();
  const float middle = static_cast<float>(engine::Screen::width()) / 2, seen = view->WorldToScreen(centre).x;
  const float unit = view->WorldToScreen(centre + engine::Vec3{1, 0, 0}).x - seen;
  const float half = std::min(middle, static_cast<float>(engine::Screen::height()) / 2);
  const float room = (half * zoom - std::fabs(seen - middle)) / unit;
  return std::max(std::min({room * kInSight, from * kMostGrowth, Way_To_The_Next_Ring(from)}) - from, 0.0f);
}

// Neighbours share what lies between them.
float DotPassedMovement::Way_To_The_Next_Ring(float from) const {
  float least = std::numeric_limits<float>::max();
  for (const auto& ring : dot_rotation_manager->dot_game_manager->rings) {
    if (ring == dot_rotation_manager.ref() || ring->dots_circulating.empty()) continue;
    const float apart = engine::Length(ring->object().world_position() - object().world_position());
    least = std::min(least, apart * from / (from + ring->dots_circulating.front()->radius));
  }
  return least;
}

void DotPassedMovement::Classic_Pass_Frame() {
  const float dt = engine::Time::delta();
  for (const auto& info : dot_rotation_manager->dots_circulating) {
    if (info->ignore) continue;
    if (info->rate == 0) info->rate = Way_Out(info->radius, 1) / hold_seconds;
    info->radius = radius > 0 ? std::max(info->radius - dt * pass_rate, 0.0f) : info->radius + dt * info->rate;
    rot_speed = enable_rot_speed ? std::min(rot_speed + kSpinUp * dt, kFastestClassicSpin) : 0;
    if (!std::exchange(info->normalDirectionSet, true)) info->normalDirection = engine::Random::Range(0, 2) == 0;
    Place(*info, CalculateNewAngle(info->angle, info->normalDirection), info->radius);
  }
}

// --- the dance

void DotPassedMovement::Choreograph() {
  dancers.clear();
  std::vector<float> angles;
  for (const auto& info : dot_rotation_manager->dots_circulating) {
    if (info->ignore) continue;
    dancers.emplace_back().info = info;
    angles.push_back(info->angle);
  }
  const auto targets = Dance::TargetsFor(angles);
  const auto ranks = Dance::RanksFor(angles);
  const int count = static_cast<int>(dancers.size());
  const int seed = engine::Random::Range(std::numeric_limits<int>::min(), std::numeric_limits<int>::max());
  const int energy = Dance::EnergyFor({pass_level, pass_fail_count, pass_cleared_wall, pass_replay, pass_plus_mode});
  last_style = Dance::StyleFor(energy, seed, last_style);
  shape = Dance::ShapeFor(last_style, energy, seed);
  if (dot_rotation_manager->dot_game_manager->rings.size() > 1) shape.ZoomPoint = 1;  // they have no room to grow into
  const auto chaos = Dance::ChaosFor(count, seed, shape, ranks);
  const float stagger = Dance::StaggerMaxFor(hold_seconds, shape);

  for (std::size_t k = 0; k < dancers.size(); ++k) {
    Dancer& dancer = dancers[k];
    dancer.start = angles[k];
    dancer.target = targets[k];
    dancer.stagger = Dance::StaggerFor(Dance::CascadeIndexFor(ranks[k], count, shape.ResolveOrder), count, stagger);
    dancer.spin = chaos.SpinDegPerSecond[k];
    dancer.burst = chaos.Burst[k];
    dancer.own_radius = dancer.info->radius;
    Note_Rest(dancer);
  }
  burst_seconds = Dance::BurstSecondsFor(hold_seconds, shape);
  sort_seconds = Dance::SortSecondsFor(hold_seconds, shape);
  climax_seconds = Dance::ClimaxSecondsFor(hold_seconds, shape);
  zoom_camera = dot_rotation_manager->dot_game_manager->camera_obj;
  if (zoom_camera && !zoom_camera->orthographic) zoom_camera = {};
  if (zoom_camera) zoom_base_size = zoom_camera->size;
  const float rate = Rate_Into_Sight();
  for (Dancer& dancer : dancers)
    if (dancer.info->rate == 0) dancer.info->rate = rate;
  if (!Leads()) zoom_camera = {};
  t = spin_accum = 0;
  climax_fired = false;
  ready = true;
}

// Outward, units a second: at the end of the hold the ring fills the picture that the camera has widened to.
float DotPassedMovement::Rate_Into_Sight() const {
  const auto count = static_cast<float>(dancers.size());
  float radius = 0, burst = 0;
  for (const Dancer& dancer : dancers) radius += dancer.own_radius / count, burst += dancer.burst / count;
  const float bursting = burst_seconds + sort_seconds / 2;  // until a dot's burst has faded
  return Way_Out(radius, shape.ZoomPoint) / (hold_seconds + (burst - 1) * bursting);
}

void DotPassedMovement::Choreographed_Pass() {
  const auto& all = dot_rotation_manager->dots_circulating;
  const auto dots = std::count_if(all.begin(), all.end(), [](const auto& info) { return !info->ignore; });
  if (dots == 0) return;
  if (!ready || dots != std::ssize(dancers)) Choreograph();
  const float dt = engine::Time::delta();
  t += dt;
  if (zoom_camera) zoom_camera->size = zoom_base_size * Dance::ZoomAt(t, climax_seconds, shape);
  rot_speed = enable_rot_speed ? Dance::SpinSpeedAt(t, climax_seconds, shape) : 0;
  spin_accum += dt * shape.SpinSign * PassTap::SpinDegPerSecond(rot_speed, tap_rev) * engine::kDegrees;
  Move_Dancers(dt);
  if (t >= climax_seconds && !std::exchange(climax_fired, true)) Climax_Flourish();
}

void DotPassedMovement::Move_Dancers(float dt) {
  float mean = 0;
  for (Dancer& dancer : dancers) {
    dancer.progress = Dance::ProgressFor(t, burst_seconds, dancer.stagger, sort_seconds);
    dancer.ease = Dance::SortEase(dancer.progress, shape.Overshoot);
    dancer.own_radius += dt * dancer.info->rate * Dance::RadialMultiplier(dancer.burst, dancer.ease);
    mean += dancer.own_radius / static_cast<float>(dancers.size());
  }
  bool locked = false;
  for (Dancer& dancer : dancers) {
    if (dancer.progress >= 1 && dancer.info->sprite && !std::exchange(dancer.locked, true)) {
      locked = true;
      Lock_Flourish(dancer);
    }
    const float angle = Dance::AngleAt(dancer.start, dancer.target, dancer.progress, spin_accum, shape.Overshoot) +
                        Dance::ChaosOffset(dancer.spin, t, dancer.ease);
    dancer.info->normalDirection = dancer.info->normalDirectionSet = true;
    Place(*dancer.info, angle, Dance::RadiusAt(dancer.own_radius, mean, dancer.ease));
  }
  if (locked) Lock_Touch();
}

}  // namespace QV
