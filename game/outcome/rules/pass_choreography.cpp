/*
 * Works out the dots' dance after a pass, from the choice of style to each frame's angles, radii
 * and zoom. EnergyFor grades the pass, StyleFor picks a style and ShapeFor draws its numbers.
 * RanksFor and TargetsFor give each dot its place on the ring, and the stagger, burst and sort
 * times decide when it gets there. In a frame, ProgressFor feeds SortEase, whose ease fades out
 * the chaos and the burst. Randomness comes only from the seeds passed in, so the order of draws
 * is part of the result.
 */
#include "game/outcome/rules/pass_choreography.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "policy/rules/seeded.h"

namespace QV::Policy {
namespace {

constexpr float kPi = std::numbers::pi_v<float>, kTurn = 2 * kPi;
constexpr int kFirstEnergeticLevel = 11;

float Between(float lo, float hi, SeededGenerator& draw) { return lo + (hi - lo) * static_cast<float>(draw.Unit()); }

struct Range {
  float lo, hi;
};
struct DrawnRanges {
  Range spin_climax, zoom_point, overshoot, pulse_scale;
};

constexpr float kClimaxWeight = 0.8f;
// Indexed by style - 1, in step with kRanges. Fields left out keep the defaults of Shape, and
// those covered by kRanges are drawn in ShapeFor.
constexpr std::array<PassChoreography::Shape, 4> kShapes{{
    {.Style = 1,
     .ChaosSpinMin = 120,
     .ChaosSpinMax = 520,
     .BurstMax = 4.5f,
     .BurstRuleKind = 0,
     .BurstShare = 0.15f,
     .StaggerShare = 0.2f,
     .SortShare = 0.55f,
     .SpinOpen = 220,
     .Punch = true,
     .ClimaxWeight = kClimaxWeight},
    {.Style = 2,
     .BurstMin = 3.5f,
     .BurstMax = 3.5f,
     .BurstRuleKind = 1,
     .BurstShare = 0.2f,
     .StaggerShare = 0.04f,
     .SortShare = 0.5f,
     .SpinOpen = 180,
     .Punch = true,
     .ClimaxWeight = kClimaxWeight},
    {.Style = 3,
     .BurstMax = 1.6f,
     .BurstRuleKind = 0,
     .BurstShare = 0.05f,
     .StaggerShare = 0.45f,
     .SortShare = 0.35f,
     .SpinOpen = 200,
     .Punch = true,
     .ClimaxWeight = kClimaxWeight},
    {.Style = 4,
     .ResolveOrder = 1,
     .ChaosSpinMin = 60,
     .ChaosSpinMax = 200,
     .ChaosCoherent = true,
     .BurstMax = 4.5f,
     .BurstRuleKind = 2,
     .BurstShare = 0.15f,
     .StaggerShare = 0.25f,
     .SortShare = 0.55f,
     .SpinOpen = 150,
     .Punch = true,
     .ClimaxWeight = kClimaxWeight},
}};
constexpr std::array<DrawnRanges, 4> kRanges{{
    {{380, 460}, {1.5f, 1.7f}, {1.4f, 1.9f}, {1.3f, 1.45f}},
    {{330, 390}, {1.4f, 1.55f}, {1.1f, 1.4f}, {1.35f, 1.45f}},
    {{380, 440}, {1.45f, 1.65f}, {1.5f, 1.9f}, {1.3f, 1.4f}},
    {{440, 500}, {1.55f, 1.7f}, {1.3f, 1.7f}, {1.3f, 1.45f}},
}};

void Intensify(PassChoreography::Shape& shape) {
  shape.ChaosSpinMin *= 1.3f;
  shape.ChaosSpinMax *= 1.3f;
  // Scales only the part above 1, which is the resting radius: 4.5 becomes 5.55.
  shape.BurstMax = (shape.BurstMax - 1) * 1.3f + 1;
  shape.SpinClimax *= 1.25f;
  shape.ZoomPoint = std::min(shape.ZoomPoint + 0.15f, 1.9f);
  shape.PulseScale *= 1.1f;
  shape.ClimaxWeight = 1;
}

float BurstFor(int dot, int count, const PassChoreography::Shape& shape, std::span<const int> ranks,
               SeededGenerator& draw) {
  if (shape.BurstRuleKind == 1) return shape.BurstMax;
  if (shape.BurstRuleKind != 2) return Between(shape.BurstMin, shape.BurstMax, draw);
  // A dot without a rank uses its own index, so a short or empty span is allowed.
  const int place = dot < static_cast<int>(ranks.size()) ? ranks[dot] : dot;
  const float share = count < 2 ? 1 : static_cast<float>(place) / (count - 1);
  // The burst grows with place: rank 2 of 5 dots has share 0.5, which between 1 and 4.5 gives
  // 2.75.
  return shape.BurstMin + share * (shape.BurstMax - shape.BurstMin);
}

}  // namespace

float PassChoreography::HoldBaseFor(int level) { return level < kFirstEnergeticLevel ? 1.2f : 3.5f; }

float PassChoreography::HoldBonusFor(const Passed& passed) {
  if (passed.Replay || passed.PlusMode || passed.Level < kFirstEnergeticLevel) return 0;
  // A cleared wall takes precedence over the fail count; the bonuses don't add up.
  if (passed.ClearedWall) return 2.2f;
  return passed.FailCount >= 20 ? 1.6f : passed.FailCount >= 8 ? 0.8f : 0;
}

int PassChoreography::EnergyFor(const Passed& passed) {
  if (passed.Level < kFirstEnergeticLevel) return 0;
  // Any bonus means the highest energy, so changing the bonus rules also changes which passes are
  // intensified.
  return HoldBonusFor(passed) > 0 ? 2 : 1;
}

int PassChoreography::StyleFor(int energy, int seed, int last_style) {
  if (energy == 0) return 0;
  constexpr int kStyles = DrawnStyles.size();
  SeededGenerator draw(seed);
  const int style = DrawnStyles[draw.Below(kStyles)];
  if (style != last_style) return style;
  const auto last = std::ranges::find(DrawnStyles, last_style) - DrawnStyles.begin();
  // On a repeat, steps 1 to 3 places on from the last style, which can't land on it again. Last
  // style 3 is index 2, and a draw of 1 gives (2 + 1 + 1) % 4 = 0, so style 1.
  return DrawnStyles[(last + 1 + draw.Below(kStyles - 1)) % kStyles];
}

PassChoreography::Shape PassChoreography::ShapeFor(int style, int energy, int seed) {
  SeededGenerator draw(seed);
  // Drawn before the plain exit, so that plain shapes get a random direction too. Moving this or a
  // later draw changes every value after it for the same seed.
  const float spin_sign = draw.Below(2) != 0 ? 1 : -1;
  const bool plain = style < 1 || style > static_cast<int>(kShapes.size());
  Shape shape = plain ? Shape{} : kShapes[style - 1];
  shape.Energy = energy;
  shape.SpinSign = spin_sign;
  if (plain) return shape;

  const DrawnRanges& ranges = kRanges[style - 1];
  shape.SpinClimax = Between(ranges.spin_climax.lo, ranges.spin_climax.hi, draw);
  shape.ZoomPoint = Between(ranges.zoom_point.lo, ranges.zoom_point.hi, draw);
  shape.Overshoot = Between(ranges.overshoot.lo, ranges.overshoot.hi, draw);
  shape.PulseScale = Between(ranges.pulse_scale.lo, ranges.pulse_scale.hi, draw);
  if (style == 1) shape.ResolveOrder = draw.Below(4);
  if (style == 3) shape.ResolveOrder = std::array{0, 1, 3}[draw.Below(3)];
  // Runs after the draws because it scales the drawn values.
  if (energy == 2) Intensify(shape);
  return shape;
}

PassChoreography::Chaos PassChoreography::ChaosFor(int count, int seed, const Shape& shape,
                                                   std::span<const int> ranks) {
  SeededGenerator draw(seed);
  Chaos chaos;
  count = std::max(0, count);
  chaos.SpinDegPerSecond.reserve(count);
  chaos.Burst.reserve(count);
  for (int i = 0; i < count; ++i) {
    const float spin = Between(shape.ChaosSpinMin, shape.ChaosSpinMax, draw);
    // A coherent shape takes no draw for the sign, so its later bursts and spins use the sequence
    // differently.
    const float sign = shape.ChaosCoherent ? shape.SpinSign : draw.Below(2) != 0 ? 1.f : -1.f;
    chaos.SpinDegPerSecond.push_back(spin * sign);
    chaos.Burst.push_back(BurstFor(i, count, shape, ranks, draw));
  }
  return chaos;
}

// Ranks dots by angle within one turn, using sorted insertion. Angles pi, 0 and -pi/2 become pi, 0
// and 3pi/2, so the ranks are 1, 0 and 2. Upper bound puts equal angles in dot order, which gives
// each dot its own rank.
std::vector<int> PassChoreography::RanksFor(std::span<const float> angles) {
  const auto normal = [&](int i) {
    const float a = std::fmod(angles[i], kTurn);
    return a < 0 ? a + kTurn : a;
  };
  std::vector<int> order, ranks(angles.size());
  order.reserve(angles.size());
  for (int i = 0; i < static_cast<int>(angles.size()); ++i)
    order.insert(std::ranges::upper_bound(order, normal(i), {}, normal), i);
  for (int place = 0; place < static_cast<int>(order.size()); ++place) ranks[order[place]] = place;
  return ranks;
}

// Spaces the slots evenly, then rotates the whole ring to suit where the dots already are. Angles
// 0.1 and pi + 0.3 lie 0.1 and 0.3 past their slots, so the ring turns by 0.2.
std::vector<float> PassChoreography::TargetsFor(std::span<const float> angles) {
  if (angles.empty()) return {};
  const std::vector<int> ranks = RanksFor(angles);
  const double step = 2 * std::numbers::pi / static_cast<double>(angles.size());
  double sines = 0, cosines = 0;
  for (std::size_t i = 0; i < angles.size(); ++i) {
    // Sums sines and cosines because a plain mean of angles goes wrong where they wrap round.
    sines += std::sin(angles[i] - step * ranks[i]);
    cosines += std::cos(angles[i] - step * ranks[i]);
  }
  const double rotation = std::atan2(sines, cosines);
  std::vector<float> targets(angles.size());
  for (std::size_t i = 0; i < angles.size(); ++i) targets[i] = static_cast<float>(step * ranks[i] + rotation);
  return targets;
}

// Turns a rank into its turn in the locking order. For 5 dots, order 1 runs backwards, order 2
// gives 0, 3, 1, 4, 2 (even ranks first), and order 3 gives 0, 2, 4, 3, 1, closing in from both
// ends.
int PassChoreography::CascadeIndexFor(int rank, int count, int order) {
  if (count < 2) return 0;
  const int mirrored = count - 1 - rank;
  switch (order) {
    case 1:
      return mirrored;
    case 2:
      return rank % 2 == 0 ? rank / 2 : (count + 1) / 2 + rank / 2;
    case 3:
      return mirrored >= rank ? 2 * rank : 2 * mirrored + 1;
    default:
      return rank;
  }
}

float PassChoreography::StaggerFor(int cascade_index, int count, float stagger_max) {
  if (count < 2 || !(stagger_max > 0)) return 0;
  // The power bunches the first locks and spreads the last: index 2 of 5 waits about 0.33 of the
  // maximum, not half.
  return stagger_max * std::pow(std::clamp(static_cast<float>(cascade_index) / (count - 1), 0.f, 1.f), 1.6f);
}

float PassChoreography::BurstSecondsFor(float hold_seconds, const Shape& shape) {
  return std::clamp(shape.BurstShare * hold_seconds, 0.f, 0.6f);
}

float PassChoreography::StaggerMaxFor(float hold_seconds, const Shape& shape) {
  return std::clamp(shape.StaggerShare * hold_seconds, 0.f, shape.Style == 3 ? 1.2f : 0.3f);
}

float PassChoreography::SortSecondsFor(float hold_seconds, const Shape& shape) {
  return std::clamp(shape.SortShare * hold_seconds, shape.Style == 0 ? 0.4f : 0.6f, 2.f);
}

// This is when the last dot locks, as its stagger is the full maximum. Style 1 with a 3.5 s hold
// gives 0.525 + 0.3 + 1.925 = 2.75 s.
float PassChoreography::ClimaxSecondsFor(float hold_seconds, const Shape& shape) {
  return BurstSecondsFor(hold_seconds, shape) + StaggerMaxFor(hold_seconds, shape) +
         SortSecondsFor(hold_seconds, shape);
}

float PassChoreography::ProgressFor(float t, float burst_seconds, float stagger, float sort_seconds) {
  if (!(sort_seconds > 0)) return 1;
  const float progress = (t - burst_seconds - stagger) / sort_seconds;
  // Snaps to 1 so that rounding can't leave a dot just short of locked. Values below 0 mean that
  // its sort hasn't begun.
  return progress > 0.99999f && progress < 1 ? 1 : progress;
}

float PassChoreography::SortEase(float progress, float overshoot) {
  const float p = progress;
  if (p <= 0) return 0;
  if (p >= 1) return 1;
  if (overshoot <= 0) return p * p * (3 - 2 * p);
  // With overshoot the curve backs off before it starts and runs past the target before it
  // settles. For overshoot 1, p 0.25 gives about -0.03 and p 0.75 about 1.03.
  const float s = overshoot * 1.525f;
  if (p < 0.5f) return 2 * p * 2 * p * ((s + 1) * 2 * p - s) / 2;
  const float q = 2 * p - 2;
  return (q * q * ((s + 1) * q + s) + 2) / 2;
}

float PassChoreography::AngleAt(float start, float target, float progress, float spin, float overshoot) {
  // Wrapping the difference sends the dot the shorter way round, even if the target lies more than
  // a turn away.
  return start + Wrap(target - start) * SortEase(progress, overshoot) + spin;
}

float PassChoreography::ChaosOffset(float chaos_spin_deg_per_second, float t, float ease) {
  // The factor turns degrees into radians. Ease may pass 1 on an overshoot, and the floor at 0
  // keeps the chaos from then turning backwards.
  return chaos_spin_deg_per_second * 0.017453292f * t * std::max(0.f, 1 - ease);
}

float PassChoreography::RadialMultiplier(float burst, float ease) { return 1 + (burst - 1) * std::max(0.f, 1 - ease); }

float PassChoreography::RadiusAt(float own, float mean, float ease) {
  return own + (mean - own) * std::clamp(ease, 0.f, 1.f);
}

float PassChoreography::SpinSpeedAt(float t, float climax_seconds, const Shape& shape) {
  if (t <= 0) return shape.SpinOpen;
  if (climax_seconds <= 0 || t >= climax_seconds) return shape.SpinClimax;
  const float part = t / climax_seconds;
  // Squared, so most of the speed comes late: from 220 to 420, halfway gives 270.
  return shape.SpinOpen + part * part * (shape.SpinClimax - shape.SpinOpen);
}

float PassChoreography::ZoomAt(float t, float climax_seconds, const Shape& shape) {
  if (shape.Punch) return ZoomAt(t, climax_seconds, shape.ZoomPoint);
  if (t <= 0) return 1;
  if (climax_seconds <= 0 || t >= climax_seconds) return shape.ZoomPoint;
  const float left = 1 - t / climax_seconds;
  return 1 + (shape.ZoomPoint - 1) * (1 - left * left);
}

// Dips to 0.94 in the first 0.1 s, eases out to the zoom point, then dips by 5% and settles within
// 0.12 s of the climax. The pieces meet at the same values, so the camera doesn't jump.
float PassChoreography::ZoomAt(float t, float climax_seconds, float zoom_point) {
  constexpr float kDip = 0.1f, kSettle = 0.12f;
  if (t <= 0) return 1;
  if (climax_seconds <= 0) return zoom_point;
  if (t < kDip) return 1 + 0.06f * std::sin(-kPi * t / kDip);
  if (t >= climax_seconds) {
    const float v = (t - climax_seconds) / kSettle;
    return v > 0.9999f ? zoom_point : zoom_point * (1 + 0.05f * std::sin(-kPi * v));
  }
  // A climax of 0.1 s or less has already returned above, so this divisor is positive.
  const float left = 1 - (t - kDip) / (climax_seconds - kDip);
  return 1 + (zoom_point - 1) * (1 - left * left);
}

float PassChoreography::AngleFrom(float dx, float dy) { return std::atan2(dy, dx); }
float PassChoreography::RadiusFrom(float dx, float dy) { return std::sqrt(dx * dx + dy * dy); }

float PassChoreography::Wrap(float a) {
  a = std::fmod(a, kTurn);
  if (a > kPi) return a - kTurn;
  // The remainder keeps the sign of a, so both ends need a correction; -pi itself becomes pi.
  return a <= -kPi ? a + kTurn : a;
}

}  // namespace QV::Policy
