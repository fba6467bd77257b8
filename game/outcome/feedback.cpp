// How close a failed attempt came, and what the player feels of it.
#include <algorithm>

#include "core/preferences.h"
#include "core/reliability.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/level_best.h"
#include "game/outcome/camera_shake_manager.h"
#include "game/outcome/fail_staging.h"
#include "game/outcome/iso_view.h"
#include "game/outcome/rules/fail_cinematic.h"
#include "game/outcome/rules/fail_spin.h"
#include "game/rules/core_feel.h"
#include "policy/rules/policy_decisions.h"
#include "policy/rules/wall_policies.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

constexpr int kFailPulsesNormal = 2, kFailPulsesNearMiss = 1;
constexpr float kLeastProgress = 0.34f, kNearMissRatio = 0.75f;
constexpr float kRecordBonus = 0.15f;
constexpr int kCalmLevels = 10;
constexpr float kPulseSeconds = 0.16f, kPulseDepth = 0.22f;  // there, and as far back
constexpr float kAuthoredShakeHz = 22;

struct Taper {
  int fails;
  float scale;
};
constexpr Taper kTapers[] = {{30, 0.3f}, {20, 0.4f}, {12, 0.55f}, {6, 0.75f}};

}  // namespace

float FailStaging::Feedback_Fail_Delay_Scale() {
  if (!qvP->On_Own_Level()) return 1;
  for (const Taper& taper : kTapers)
    if (qvP->fail_count >= taper.fails) return taper.scale;
  return 1;
}

float FailStaging::Feedback_Closeness(bool close_shot) {
  return engine::Guard("DotGameManager.Feedback_Closeness", 0.0f, [&] {
    const float others = static_cast<float>(game->totalDotsInitial - 1);
    const float progress =
        game->totalDotsInitial < 2 ? 1 : std::clamp(1 - static_cast<float>(game->totalDots - 1) / others, 0.0f, 1.0f);
    const float graze = std::max(1 - what.severity, close_shot ? 0.75f : 0);
    const bool same_level = best_remaining_level == qvP->current_level;
    const bool record = same_level && game->totalDots < best_remaining_this_level;
    if (!same_level || record) best_remaining_this_level = game->totalDots;
    best_remaining_level = qvP->current_level;
    const float weight = game->totalDotsInitial > 4 ? 0.3f : 0.5f;
    return std::clamp(progress * (weight * graze + 1 - weight) + (record ? kRecordBonus : 0), 0.0f, 1.0f);
  });
}

float FailStaging::Feedback_Impact_Beat(bool close_shot) {
  if (qvP->current_level <= kCalmLevels || Feedback_Closeness(close_shot) < kLeastProgress) return 0;
  return Feedback_Fail_Delay_Scale() * (0.1f + 0.22f * std::clamp(1 - what.severity, 0.0f, 1.0f));
}

bool FailStaging::Fail_Record_Moment() {
  return engine::Guard("DotGameManager.Fail_Record_Moment", false, [&] {
    if (!qvP->On_Own_Level()) return false;
    const int level = qvP->current_level, landed = std::max(game->totalDotsInitial - game->totalDots, 0);
    return QVLevelBest::Note_Fail(level, landed);
  });
}

int FailStaging::Feedback_Fail_Pulses(bool close_shot) {
  if (game->totalDotsInitial <= 0 || close_shot) return kFailPulsesNearMiss;
  const float landed = 1 - static_cast<float>(game->totalDots) / static_cast<float>(game->totalDotsInitial);
  if (landed < kLeastProgress || landed >= kNearMissRatio) return kFailPulsesNearMiss;
  const bool wall = qvP->On_Own_Level() && Policy::PolicyDecisions::IsInWallMode(QVPolicyBridge::WallFor(qvP),
                                                                                 qvP->current_level, qvP->fail_count);
  return wall ? kFailPulsesNearMiss : kFailPulsesNormal;
}

void FailStaging::Pulse_Fail_Red(int pulses) {
  engine::Guard("DotGameManager.Pulse_Fail_Red", [&] {
    const auto camera = game->camera_obj.ref();
    const engine::Colour base = camera->background, deep = engine::Mix(base, {0, 0, 0, 1}, kPulseDepth);
    for (int i = 0; i < pulses; ++i)
      engine::Tween::Value(camera->object(), 0, 1, kPulseSeconds,
                           [=](float v) { camera->background = engine::Mix(base, deep, std::clamp(v, 0.0f, 1.0f)); })
          .Delay(static_cast<float>(i) * 2 * kPulseSeconds)
          .Ease(engine::Ease::OutQuad)
          .PingPong(1)
          .Then([=] { camera->background = base; });
  });
}

engine::Routine FailStaging::Shake() {
  const auto shake = game->camera_shake_manager.ref();
  if (!shake) co_return;
  if (shake_amplitude_authored < 0) shake_amplitude_authored = shake->amplitude;
  const auto& feel = game->Core_Feel();
  shake->amplitude = feel.ClassicShake ? feel.Policy.fail_shake_amplitude : shake_amplitude_authored;
  shake->frequency = feel.ClassicShake ? feel.Policy.fail_shake_hz : kAuthoredShakeHz;
  shake->decayTime = ShakeDuration;
  shake->set_enabled(true);
  shake->GenerateImpulse();
  co_await engine::Seconds{ShakeDuration};
  if (shake) shake->set_enabled(false);
}

bool FailStaging::Iso_Spin_Applies(const Policy::FailCore* policy, bool collided) {
  const bool live = QVIsoView::Active && QVIsoView::Active->View();
  return Policy::FailSpin::Applies(live, policy, collided && game->collision_focus, game->timeRanOut);
}

void FailStaging::Iso_Fail_Spin(const Policy::FailCore* policy, float taper) {
  engine::Guard("DotGameManager.Iso_Fail_Spin", [&] {
    if (!QVIsoView::Active) return;
    const auto& core = Policy::OrShipped(policy);
    QVIsoView::Active->Begin_Spin(Policy::FailSpin::SpinSeconds(&core, taper), core.fail_spin_min_degrees,
                                  core.fail_spin_elevation_degrees, core.fail_spin_frame_share);
  });
}

}  // namespace QV
