/*
 * Makes the centre beat more deeply as dots land, and supplies an evened-out time step for
 * rotation. OnEnable stores the original speed and intensity, Begin sets the dot counts, and
 * OnFrame turns them into a scale. The smoothed step lives in one file-wide state that all callers
 * share.
 */
#include "game/pulse.h"

#include <algorithm>
#include <cmath>

#include "core/preferences.h"
#include "engine/time.h"
#include "policy/rules/core/feel.h"
#include "policy/rules/frame_pacing.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

constexpr int kReturningPlayDates = 4, kMostPlayDates = 5;
constexpr float kDeepening = 4;  // of the way to its depth, each second

struct Smooth {
  Policy::FrameSmoothing smoother;
  std::int64_t sampled_frame = -1;
  float step = 0;
} smooth;

}  // namespace

void CentreRythmicPulse::OnEnable() {
  Check_QVP();
  Rebase_Scale();
  original_pulse_speed = pulse_speed;
  original_pulse_intensity = pulse_intensity;
  if (!qvP) return;
  if (qvP->first_session) return set_enabled(false);
  if (qvP->total_play_dates < kReturningPlayDates) return;
  // Play dates count up to 5: four give 1.4 times the speed and 1.08 times the intensity.
  const auto dates = static_cast<float>(std::min(qvP->total_play_dates, kMostPlayDates));
  pulse_speed = original_pulse_speed * (1 + 0.1f * dates);
  pulse_intensity = original_pulse_intensity * (1 + 0.02f * dates);
}

void CentreRythmicPulse::Begin(int dots, int landed) {
  game_over = false;
  dots_landed = landed;
  dots_at_started = dots;
  Set_Final_Dot_Tension(dots - landed == 1);
}

void CentreRythmicPulse::Set_Final_Dot_Tension(bool on) {
  // Works from the stored originals, so switching on twice doesn't add up and switching off
  // restores them.
  pulse_speed = original_pulse_speed * (on ? 1.6f : 1);
  pulse_intensity = original_pulse_intensity * (on ? 1.35f : 1);
}

void CentreRythmicPulse::OnFrame() {
  // A count of zero would also divide by zero below.
  if (game_over || dots_at_started == 0) return;
  if (dots_landed >= dots_at_started) {
    pulse_speed = original_pulse_speed * 1.5f;
    pulse_intensity = original_pulse_intensity * 2;
  }
  const float landed = static_cast<float>(dots_landed) / static_cast<float>(dots_at_started),
              dt = engine::Time::delta();
  // Between 0 and pi the sine is never negative, so the centre only swells, and it is 0 at both
  // ends, so the wrap shows no jump.
  beat = std::fmod(beat + pulse_speed * dt, engine::kPi);
  // The limit of 1 stops a long frame from overshooting: a dt of 0.5 would otherwise step twice
  // the distance.
  depth += (pulse_intensity * landed - depth) * std::min(kDeepening * dt, 1.0f);
  object().set_scale(original_scale * (1 + depth * std::sin(beat)));
}

float QVFrameSmooth::Rotation_Dt(Ref<QVPreferences> state) {
  // Each frame's delta goes into the smoother once, however many callers ask; the rest reuse the
  // step. This happens even with smoothing switched off, so its history stays current.
  if (engine::Time::frame() != smooth.sampled_frame) {
    smooth.sampled_frame = engine::Time::frame();
    smooth.step = smooth.smoother.Push(engine::Time::delta());
  }
  const auto* core = QVPolicyBridge::CoreFor<Policy::FeelCore>(state);
  return core && !core->smooth_rotation ? engine::Time::delta() : smooth.step;
}

void QVFrameSmooth::Reset() {
  smooth.smoother.Reset();
  // No sampled frame matches -1, so the next call samples again, even within the same frame.
  smooth.sampled_frame = -1;
}

}  // namespace QV
