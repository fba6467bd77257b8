/*
 * Works out how long a passed level stays on show and what taps do to that time. A base hold comes
 * from the level, PassJourney scales it by days played, and PassAdapt shortens it for a streak of
 * skips. PassTap moves the exit time and spins things up while the hold runs. Nothing is kept
 * between calls: the caller carries the streak, the exit time and the rev from one to the next.
 */
#include "game/outcome/rules/pass_hold.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "game/outcome/rules/pass_choreography.h"
#include "policy/rules/core/pass.h"

namespace QV::Policy {
namespace {

// Level 10 still counts as quick; level 11 is the first to get the longer flat hold and the
// journey curve.
constexpr int kLastQuickLevel = 10;

struct Curve {
  std::vector<float> days, scale, max;
};

std::optional<Curve> CurveOf(const PassCore& policy) {
  const auto days = PassJourney::Floats(policy.pass_journey_days);
  const auto scale = PassJourney::Floats(policy.pass_journey_scale);
  const auto max = PassJourney::Floats(policy.pass_journey_max);
  // The lists are read in parallel, one entry per day mark, so unequal lengths reject the whole
  // curve.
  if (!days || !scale || !max || days->size() != scale->size() || days->size() != max->size()) return std::nullopt;
  const auto positive = [](float value) { return value > 0; };
  // Equal neighbours count as a fault too: strictly rising days keep Interpolate from dividing by
  // zero.
  const auto not_ascending = [](float a, float b) { return !(a < b); };
  if (!std::ranges::all_of(*scale, positive) || !std::ranges::all_of(*max, positive) ||
      std::ranges::adjacent_find(*days, not_ascending) != days->end())
    return std::nullopt;
  return Curve{*days, *scale, *max};
}

}  // namespace

float PassHold::BaseSecondsFor(bool flat_hold, const PassCore* policy, int level) {
  if (!flat_hold) return PassChoreography::HoldBaseFor(level);
  const PassCore& core = OrShipped(policy);
  return level > kLastQuickLevel ? core.pass_hold_seconds : core.pass_hold_early_seconds;
}

float PassHold::SecondsFor(bool flat_hold, const PassCore* policy, const PassChoreography::Passed& passed) {
  return BaseSecondsFor(flat_hold, policy, passed.Level) + (flat_hold ? 0 : PassChoreography::HoldBonusFor(passed));
}

float PassJourney::SecondsFor(const PassCore* policy, float base_seconds, int level, int days_played_index,
                              bool flat_hold) {
  const PassCore& core = OrShipped(policy);
  if (level <= kLastQuickLevel || flat_hold || !core.pass_journey) return base_seconds;
  const auto curve = CurveOf(core);
  if (!curve) return base_seconds;
  const auto day = static_cast<float>(std::max(0, days_played_index));
  // The ceiling binds the scaled hold: base 3 with scale 1.5 gives 4.5, and a maximum of 4 cuts it
  // to 4.
  return std::min(Interpolate(curve->days, curve->max, day),
                  Interpolate(curve->days, curve->scale, day) * base_seconds);
}

bool PassJourney::Valid(const PassCore* policy) { return CurveOf(OrShipped(policy)).has_value(); }

// Needs xs and ys of one length, not empty, with xs rising. Outside the marks the end values hold.
float PassJourney::Interpolate(std::span<const float> xs, std::span<const float> ys, float x) {
  if (x <= xs.front()) return ys.front();
  if (x >= xs.back()) return ys.back();
  // The two returns above leave x strictly inside, so i is at least 1 and i - 1 is a valid index.
  // With xs 0, 10 and ys 1, 2, an x of 5 gives 1.5.
  const auto i = std::ranges::lower_bound(xs, x) - xs.begin();
  return ys[i - 1] + (x - xs[i - 1]) / (xs[i] - xs[i - 1]) * (ys[i] - ys[i - 1]);
}

std::optional<std::vector<float>> PassJourney::Floats(std::string_view text) {
  std::vector<float> values;
  for (const std::string& part : Split(text, ',')) {
    const auto value = ParseFloat(part);
    if (!value || !std::isfinite(*value)) return std::nullopt;
    values.push_back(*value);
  }
  return values;
}

float PassAdapt::Damp(const PassCore* policy, int streak) {
  const PassCore& core = OrShipped(policy);
  if (!core.pass_adapt) return 1;
  // The hard limit is tested first, since a streak that reaches it has normally passed the soft
  // one as well.
  return streak >= core.pass_skip_streak_hard ? 0.5f : streak >= core.pass_skip_streak_soft ? 0.75f : 1;
}

float PassAdapt::Apply(const PassCore* policy, float seconds, int streak) {
  // Damping stops at pass_hold_seconds, and a hold already below that is left as it is. With a
  // floor of 3 and a damp of 0.5, 8 becomes 4, 4 becomes 3 and 2 stays 2.
  return std::max(Damp(policy, streak) * seconds, std::min(seconds, OrShipped(policy).pass_hold_seconds));
}

// Clamping before adding keeps the streak within 1 to 50 and rules out overflow.
int PassAdapt::AfterSkip(int streak) { return std::min(std::max(0, streak), 49) + 1; }
int PassAdapt::AfterWatched(int streak) { return std::max(1, streak) - 1; }

bool PassTap::SkipAllowed(const PassCore* policy, bool simple_mode, bool midnight_thunder, int days_played_index,
                          float elapsed_seconds) {
  const PassCore& core = OrShipped(policy);
  return core.pass_tap_skip && simple_mode && !midnight_thunder && days_played_index >= core.pass_tap_skip_from_day &&
         elapsed_seconds >= core.pass_tap_skip_min_seconds;
}

float PassTap::NextExitSeconds(const PassCore* policy, float exit_seconds, float elapsed_seconds) {
  const PassCore& core = OrShipped(policy);
  if (!core.pass_tap_enabled) return exit_seconds;
  // Time is added to the later of the planned exit and now. The cap is never below the planned
  // exit, so a tap can't shorten the hold: exit 3, elapsed 2, extension 1 and maximum 3.5 give
  // 3.5.
  return std::min(std::max(exit_seconds, elapsed_seconds) + std::max(0.f, core.pass_tap_extend_seconds),
                  std::max(exit_seconds, core.pass_tap_max_seconds));
}

float PassTap::RevAfterTap(const PassCore* policy, float rev) {
  const PassCore& core = OrShipped(policy);
  if (!core.pass_tap_enabled) return 0;
  return std::min(std::max(0.f, rev) + std::max(0.f, core.pass_tap_rev_per_tap), std::max(0.f, core.pass_tap_rev_max));
}

// Rev fades by 0.6 a second and stops at zero; a dt of zero or less changes nothing.
float PassTap::RevAfter(float rev, float dt) { return std::max(0.f, rev > 0 && dt > 0 ? rev - 0.6f * dt : rev); }

float PassTap::SpinDegPerSecond(float base_deg_per_second, float rev) {
  // Rev both adds speed and multiplies the base: base 30 gives 30 at rev 0 and 120 at rev 1.
  const float r = std::max(0.f, rev);
  return 60 * r + (1 + r) * base_deg_per_second;
}

}  // namespace QV::Policy
