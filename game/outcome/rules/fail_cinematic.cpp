#include "game/outcome/rules/fail_cinematic.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "policy/rules/core/fail.h"
#include "policy/rules/policy_decisions.h"
#include "progress/rules/medals.h"

namespace QV::Policy {
namespace {

using Plan = FailCinematic::Plan;

float Square(float value) { return value * value; }

// What every step of one plan looks at.
struct Beat : FailCinematic::Fail {
  float boost, offer_floor;
  const FailCore* core;

  bool Early() const { return Level <= FailLimits::LastEarlyLevel; }
  float Closeness2() const { return std::min(Square(Closeness), 1.f); }
};

void FitTogether(float& travel, float& dwell, float room) {
  const float sum = travel + dwell;
  if (sum <= 0 || sum <= room) return;
  const float scale = std::max(0.f, room) / sum;
  travel *= scale;
  dwell *= scale;
}

Plan Begin(const Beat& fail) {
  Plan plan;
  plan.Intensity = fail.Intensity;
  plan.Moment = fail.boost;
  plan.CardPush = fail.TimedOut;
  return plan;
}

Plan FastHold(const Beat& fail) {
  Plan plan;
  plan.Intensity = fail.Intensity;
  plan.FastHold = true;
  plan.Hold = FailHold::SimpleHoldSeconds(fail.Level, fail.TimedOut, fail.OfferPending, fail.core, fail.LastDot);
  plan.Cut = FailHold::CutSeconds(true, plan.Hold, fail.ImpactBeat, fail.OfferPending);
  plan.Ceiling = plan.Hold;
  return plan;
}

Plan Grown(const Beat& fail, bool zoom) {
  Plan plan = Begin(fail);
  plan.Hold = FailHold::ClassicHoldSeconds(fail, 0.5f, fail.offer_floor);
  plan.Cut = std::max(plan.Hold - fail.ImpactBeat, FailLimits::Shortest);
  plan.Ceiling = FailHold::CutCeiling(false, fail.Level, plan.Hold);
  plan.Travel = std::max(0.25f, FailHold::ZoomTravelSeconds(fail.Closeness) * fail.Taper);
  plan.Dwell = std::max(0.2f, FailHold::ZoomDwellSeconds(fail.Closeness) * fail.Taper);
  if (fail.SimpleMode && !fail.OfferPending) {
    const float longest = FailCinematic::JourneyMaxSeconds(fail.core);
    if (plan.Hold > longest) {
      if (zoom) FitTogether(plan.Travel, plan.Dwell, longest - (fail.ImpactBeat + fail.ShakeSeconds) * fail.Taper);
      plan.Cut = std::max(longest - fail.ImpactBeat, FailLimits::Shortest);
      plan.Hold = longest;
    }
    plan.Ceiling = std::min(plan.Ceiling, std::max(longest, plan.Hold));
  }
  plan.Zoom =
      zoom && (!fail.SimpleMode || FailCinematic::Arrives(plan, fail.ImpactBeat, fail.ShakeSeconds, fail.Taper));
  plan.Depth = plan.Zoom ? 1 : 0;
  return plan;
}

Plan GrowingZoom(const Beat& fail, float growth) {
  const FailCore& core = OrShipped(fail.core);
  const float longest = FailCinematic::JourneyMaxSeconds(fail.core), q = fail.Closeness2();
  const float cap = FailCinematic::Lerp(core.fail_cinematic_first_max_seconds, longest, growth);
  float travel = 0.6f + growth * (0.2f + 3.4f * q), dwell = 0.6f + growth * 4.7f * q;
  if (!fail.OfferPending)
    FitTogether(travel, dwell, cap / (fail.Taper > 0 ? fail.Taper : 1) - fail.ImpactBeat - fail.ShakeSeconds);

  Plan plan = Begin(fail);
  plan.Hold = FailCinematic::Finish((dwell + fail.ImpactBeat + fail.ShakeSeconds + travel) * fail.Taper,
                                    fail.OfferPending, fail.offer_floor);
  plan.Travel = std::max(0.25f, travel * fail.Taper);
  plan.Dwell = std::max(0.2f, dwell * fail.Taper);
  plan.Depth = FailCinematic::Lerp(FailCinematic::Clamp01(core.fail_zoom_first_depth), 1, growth);
  plan.Ceiling =
      std::min(std::max(cap, plan.Hold), fail.OfferPending ? FailLimits::Longest : std::max(longest, plan.Hold));
  plan.Cut = std::max(plan.Hold - fail.ImpactBeat, FailLimits::Shortest);
  plan.Zoom = true;
  return plan;
}

Plan GrowingHold(const Beat& fail, float growth) {
  const float base = FailHold::SimpleHoldSeconds(fail.Level, fail.TimedOut, false, fail.core, fail.LastDot);
  const float band = FailCinematic::BandHoldSeconds(fail.Level, fail.Closeness, fail.Taper);
  Plan plan = Begin(fail);
  plan.Hold = FailCinematic::Finish(FailCinematic::Lerp(base, band, growth), fail.OfferPending, fail.offer_floor);
  plan.Cut = std::max(plan.Hold - fail.ImpactBeat * (fail.OfferPending ? 1 : growth), FailLimits::Shortest);
  plan.Ceiling = FailHold::CutCeiling(false, fail.Level, plan.Hold);
  return plan;
}

}  // namespace

float FailCinematic::Clamp01(float value) { return Clamp(value, 0, 1); }
float FailCinematic::Clamp(float value, float low, float high) {
  return value > low ? std::min(value, high) : low;  // what is no number becomes the lower bound
}
float FailCinematic::Lerp(float a, float b, float t) { return a + (b - a) * t; }

float FailCinematic::Intensity(bool simple_mode, const FailCore* core, int days_played_index) {
  const FailCore& record = OrShipped(core);
  if (!simple_mode || record.fail_zoom) return 1;
  const int day = record.reveal_fail_animation_day, start = record.fail_cinematic_start_day;
  const int today = std::max(0, days_played_index);
  if (day < 0) return 0;
  if (today >= day) return 1;
  if (today < start) return 0;
  return static_cast<float>(today - start + 1) / static_cast<float>(day - start + 1);
}

Plan FailCinematic::For(const FailCore* core, const Fail& what) {
  const float offer_floor = what.SimpleMode ? FailHold::OfferHoldSeconds(core) : FailLimits::LeastOffer;
  Beat fail{what, 0, offer_floor, core};
  fail.Intensity = what.SimpleMode ? Clamp01(what.Intensity) : 1;
  fail.Closeness = Clamp01(what.Closeness);
  if (fail.Intensity <= 0) return FastHold(fail);

  if (fail.SimpleMode) fail.boost = fail.Intensity * Clamp01(fail.Moment) * Clamp01(OrShipped(core).fail_moment_boost);
  fail.Closeness += fail.boost * (1 - fail.Closeness);
  const bool zoom =
      !fail.TimedOut && fail.Closeness >= ZoomThreshold(fail.Intensity, core) && (!fail.SimpleMode || !fail.Early());
  if (fail.Intensity >= 1) return Grown(fail, zoom);

  const float strength = Strength(fail.Intensity), growth = strength + fail.boost * (1 - strength);
  if (zoom) {
    const Plan plan = GrowingZoom(fail, growth);
    if (Arrives(plan, fail.ImpactBeat, fail.ShakeSeconds, fail.Taper)) return plan;
  }
  return GrowingHold(fail, growth);
}

Plan FailCinematic::Maze(Plan plan, const Fail& fail) {
  if (fail.TimedOut) return plan;
  const float share = fail.Taper > 0 ? std::min(1.f, fail.Taper) : 1;
  plan.Zoom = true;
  plan.FastHold = false;
  plan.Depth = 0.75f;
  plan.Travel = std::max(0.25f, 0.45f * share);
  plan.Dwell = std::max(0.2f, 0.9f * share);
  const float need = plan.Dwell + fail.ImpactBeat + fail.ShakeSeconds + plan.Travel;
  plan.Hold = std::max(plan.Hold, need);
  plan.Cut = std::max(plan.Hold - fail.ImpactBeat, FailLimits::Shortest);
  plan.Ceiling = std::max(plan.Ceiling, need + FailZoom::OutSecondsFor(share) + 0.3f);
  return plan;
}

float FailCinematic::MomentWeight(bool last_dot, bool record, bool graze, bool stakes) {
  return std::min(1.f, (last_dot ? 1 : 0) + (record ? 0.6f : 0) + (graze ? 0.35f : 0) + (stakes ? 0.35f : 0));
}

bool FailCinematic::IsStakesLevel(int level) {
  return PolicyDecisions::IsProtectedWall(level) ||
         std::find(std::begin(MedalArc::Boundaries), std::end(MedalArc::Boundaries), level) !=
             std::end(MedalArc::Boundaries);
}

bool FailCinematic::IsRecord(int stored_level, int stored_dots, int level, int dots_landed) {
  return stored_level == level && dots_landed > stored_dots;
}

int FailCinematic::NextRecordDots(int stored_level, int stored_dots, int level, int dots_landed) {
  return std::max(dots_landed, stored_level == level ? stored_dots : 0);
}

float FailCinematic::ZoomThreshold(float intensity, const FailCore* core) {
  if (intensity <= 0) return std::numeric_limits<float>::infinity();
  return Lerp(OrShipped(core).fail_zoom_first_closeness, 0.5f, Clamp01(intensity));
}

float FailCinematic::JourneyMaxSeconds(const FailCore* core) {
  const float seconds = OrShipped(core).fail_journey_max_seconds;
  return seconds <= 0 ? FailLimits::Longest : Clamp(seconds, 1.2f, FailLimits::Longest);
}

bool FailCinematic::Arrives(const Plan& plan, float impact_beat, float shake_seconds, float taper) {
  const float until = taper >= 0.5f ? std::max(plan.Cut, plan.Ceiling) : plan.Cut;
  return until >= impact_beat + shake_seconds + plan.Travel + 0.2f;
}

float FailCinematic::Finish(float total, bool offer_pending, float offer_floor) {
  const float floor = offer_pending ? std::max(offer_floor, FailLimits::LeastOffer) : FailLimits::Shortest;
  return Clamp(std::max(total, floor), FailLimits::Shortest, FailLimits::Longest);
}

float FailCinematic::BandHoldSeconds(int level, float closeness, float taper) {
  const float t = Clamp01(2 * closeness);
  const float hold = level > FailLimits::LastEarlyLevel ? 0.85f + 2.15f * t : std::min(0.45f + 0.85f * t, 1.2f);
  return Clamp(hold * taper, 0.45f, FailLimits::Longest);
}

float FailCinematic::Strength(float intensity) { return Square(Clamp01(intensity)); }

}  // namespace QV::Policy
