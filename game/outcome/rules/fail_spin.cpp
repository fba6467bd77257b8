/*
 * Plans the camera swing that shows a collision in the 3D view: its length, framing, direction and
 * progress. Hold stretches the cinematic plan to fit the swing and its dwell. ChooseSweep scores
 * candidate angles with Apart, for how well the two dots separate, and Blocked, for how much other
 * dots hide them. Amount then gives the share of the swing to apply as it plays and is released.
 */
#include "game/outcome/rules/fail_spin.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

#include "policy/rules/core/fail.h"
#include "policy/rules/iso_view.h"

namespace QV::Policy {
namespace {

double Radians(double degrees) { return degrees * std::numbers::pi / 180; }

}  // namespace

bool FailSpin::Applies(bool view_live, const FailCore* core, bool collided, bool timed_out) {
  return view_live && collided && !timed_out && OrShipped(core).fail_spin_enabled;
}

float FailSpin::ReadingSeconds(std::string_view verdict) { return verdict == "FAILED" ? 0 : 0.55f; }

// A taper outside 0 to 1, zero included, counts as full length.
float FailSpin::Share(float taper) { return taper > 0 && taper < 1 ? taper : 1; }

float FailSpin::SpinSeconds(const FailCore* core, float taper) {
  return std::max(0.45f, Share(taper) * OrShipped(core).fail_spin_seconds);
}

float FailSpin::DwellSeconds(const FailCore* core, float taper) {
  return std::max(0.2f, Share(taper) * OrShipped(core).fail_spin_dwell_seconds);
}

FailCinematic::Plan FailSpin::Hold(FailCinematic::Plan plan, const FailCore* core, float taper) {
  const float need = SpinSeconds(core, taper) + DwellSeconds(core, taper);
  plan.Hold = std::max(plan.Hold, need);
  plan.Cut = std::max(plan.Cut, need);
  // Must follow the change to Cut, so that the ceiling never lies before the cut.
  plan.Ceiling = std::max(plan.Ceiling, plan.Cut);
  return plan;
}

double FailSpin::Ease(double p) {
  p = std::clamp(p, 0.0, 1.0);
  const double rest = 2 - 2 * p;
  // Two cubic halves meet at 0.5: p 0.25 gives 0.0625 and p 0.75 gives 0.9375.
  return p < 0.5 ? 4 * p * p * p : 1 - rest * rest * rest / 2;
}

double FailSpin::Amount(double spin_progress, double release_progress) {
  // Ease clamps, so a negative release leaves the swing whole.
  return Ease(spin_progress) * (1 - Ease(release_progress));
}

double FailSpin::Reach(double distance_a, double radius_a, double distance_b, double radius_b) {
  if (radius_a <= 0 && radius_b <= 0) return 0.5;
  if (radius_b <= 0) return distance_a + radius_a;
  if (radius_a <= 0) return distance_b + radius_b;
  const double smaller = std::min(radius_a, radius_b);
  const auto part = [&](double distance, double radius) {  // a large disc is not framed whole
    // Distances 1 and 4 with radii 1 and 4 give a reach of 2 rather than 8, so a small dot isn't
    // lost beside a huge one.
    return radius > 2.5 * smaller ? 2 * smaller : distance + radius;
  };
  return std::max(part(distance_a, radius_a), part(distance_b, radius_b));
}

double FailSpin::FrameHalfHeight(double reach, double aspect, double share, double home_half) {
  const double narrow = aspect > 0 && aspect < 1 ? aspect : 1;
  // A portrait picture is narrower than it is high, so the height must grow for the width to fit.
  // Reach 2, aspect 0.5 and share 0.8 give 2 / 0.4 = 5, which a home half of 4 would cap.
  const double half = (reach > 0 ? reach : 0.5) / (narrow * std::clamp(share, 0.2, 0.95));
  return home_half > 0 && home_half < half ? home_half : half;
}

double FailSpin::Blocked(double yaw, const Focus& focus, std::span<const Ball> others) {
  const double camera = IsoView::CameraDistance(focus.Half);
  const double sin_yaw = std::sin(Radians(yaw)), cos_yaw = std::cos(Radians(yaw));
  const double cos_elevation = std::cos(Radians(focus.Elevation));
  double sum = 0;
  for (const Ball& ball : others) {
    const double dx = ball.X - focus.X, dy = ball.Y - focus.Y;
    const double depth = cos_elevation * (sin_yaw * dx + cos_yaw * dy);
    if (depth >= 0 || camera + depth <= 0) continue;  // behind the collision, or behind the camera
    const auto [sx, sy] = IsoView::Project(dx, dy, yaw, focus.Half, focus.Elevation);
    // Perspective enlarges a nearer ball by camera / (camera + depth), where depth is negative
    // towards the camera. Positive overlap means its disc meets the focus circle on screen.
    const double overlap = camera * ball.R / (camera + depth) + focus.Reach - std::hypot(sx, sy);
    // One ball counts for at most 1, reached when the overlap spans the focus circle's diameter.
    if (overlap > 0) sum += std::min(1.0, overlap / (2 * focus.Reach));
  }
  return sum;
}

// Gives the part of the axis between the dots that stays visible after projection. At yaw 0 and
// elevation 30, an axis along x gives 1 and one along y gives 0.5. Coinciding dots give 1, since
// no angle can part them.
double FailSpin::Apart(double yaw, double elevation, double axis_x, double axis_y) {
  const double length = std::hypot(axis_x, axis_y);
  if (length < 1e-6) return 1;
  const double s = std::sin(Radians(yaw)), c = std::cos(Radians(yaw));
  const double across = c * axis_x - s * axis_y;
  const double along = std::sin(Radians(elevation)) * (s * axis_x + c * axis_y);
  return std::hypot(across, along) / length;
}

// Tries both directions in steps of 15 degrees from the least sweep up to 180. A fully hiding ball
// costs 6, more than the 2.85 that separation can earn, so a clear view comes first. Effort only
// favours the shorter of similar sweeps.
double FailSpin::ChooseSweep(std::span<const Ball> others, const Focus& focus, double board_yaw, double axis_x,
                             double axis_y, double min_sweep) {
  const double least = std::clamp(min_sweep, 0.0, 180.0);
  double best = -std::numeric_limits<double>::infinity(), result = least;
  for (const double direction : {1.0, -1.0}) {
    for (double sweep = least; sweep <= 180; sweep += 15) {
      const double yaw = board_yaw + direction * sweep;
      const double effort = least < 180 ? (sweep - least) / (180 - least) : 0;
      const double score = 3 * std::min(0.95, Apart(yaw, focus.Elevation, axis_x, axis_y)) -
                           6 * Blocked(yaw, focus, others) - 0.5 * effort;
      // The margin stops rounding noise from deciding ties, which stay with the earlier candidate:
      // positive direction, smaller sweep.
      if (score <= best + 1e-9) continue;
      best = score;
      result = direction * sweep;
    }
  }
  return result;
}

}  // namespace QV::Policy
