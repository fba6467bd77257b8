/*
 * Works out what a shot that rises in a straight line meets on a turning ring within one frame.
 * Moments are shares of the frame, from 0 to 1: FirstContact finds the obstacle touched first, and
 * LandingAt the stick that catches the shot at a given share. Ring angles come in as radians,
 * while windows and landings are in degrees. Nothing is kept between calls.
 */
#include "game/mechanics/pp/rules/pp_aim.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/rules/dot_size.h"

namespace QV::Policy {
namespace {

constexpr float kDegrees = 57.29578f, kRadians = 0.017453292f;
constexpr float kBottom = 270;
constexpr int kSteps = 8, kHalvings = 12;

// Brings an angle between -180 and 180: 350 becomes -10 and -190 becomes 170.
float Wrapped(float degrees) {
  const float turn = std::clamp(degrees - 360 * std::floor(degrees / 360), 0.0f, 360.0f);
  return turn > 180 ? turn - 360 : turn;
}

float Gap(const PPAim::Ring& ring, const PPAim::Shot& shot, const PPAim::Obstacle& obstacle, float t) {
  const PPAim::Point dot = PPAim::OnRing(ring, obstacle, t);
  return std::hypot(shot.x - dot.x, std::lerp(shot.y_prev, shot.y, std::clamp(t, 0.0f, 1.0f)) - dot.y);
}

// The share of the frame at which the two touch; FLT_MAX when they do not.
float TouchTime(const PPAim::Ring& ring, const PPAim::Shot& shot, const PPAim::Obstacle& obstacle) {
  const float reach = obstacle.radius + shot.radius;
  const auto touches = [&](float t) { return Gap(ring, shot, obstacle, t) <= reach; };
  if (touches(0)) return 0;
  // Sampled in steps first, as the two may touch and part again within a frame. The first step
  // that ends in a touch is halved 12 times, down to 1/32768 of a frame; hi stays on the touching
  // side throughout.
  for (int step = 1; step <= kSteps; ++step) {
    float lo = float(step - 1) / kSteps, hi = float(step) / kSteps;
    if (!touches(hi)) continue;
    for (int i = 0; i < kHalvings; ++i) {
      const float middle = (lo + hi) / 2;
      (touches(middle) ? hi : lo) = middle;
    }
    return hi;
  }
  return FLT_MAX;
}

}  // namespace

double PPDifficulty::BlockSizeOf(const PPLadder::Level& l, int block) {
  if (block < 0 || block >= int(l.BlockSizes.size())) return 1;
  return l.BlockSizes[block] > 0 ? l.BlockSizes[block] : 1;
}

double PPDifficulty::AlphaDeg(double scale, double radius, double precision) {
  const double r = radius > 0 ? radius : 2;
  // A reach of 0.1 on a ring of 2 gives asin(0.05), about 2.87 degrees. The cap at 1 keeps asin
  // defined.
  return std::asin(std::min(1.0, precision * kDotRadius * scale / r)) * 180 / std::numbers::pi;
}

float PPMiss::WindowHalfDegrees(float dotScale, float ringRadius, float precision) {
  return float(PPDifficulty::AlphaDeg(dotScale > 0 ? dotScale : 0.1f, ringRadius > 0 ? ringRadius : 2,
                                      precision > 0 ? precision : 0.65f));
}

float PPMiss::Severity(float nearest, float window) {
  if (window <= 0 || std::isnan(nearest)) return 1;
  // 0 up to the window's edge and 1 from three windows on: with a window of 4 degrees, 8 gives
  // 0.5.
  return float(std::clamp((double(nearest) - window) / (2.0 * window), 0.0, 1.0));
}

float PPAim::SpokeWidthScale(float precision) {
  if (!(precision > 0)) return 1;
  return std::clamp(precision / 0.65f, 0.6f, 2.0f);
}

PPAim::StuckPlace PPAim::StuckOffset(float across_at_contact, float r) {
  if (r <= 0) return {};
  // The clamp keeps the root above 0.43 r, so the dot's centre stays beyond the tip. For r = 0.2
  // and 0.12 across, the root is 0.16 and the centre sits 0.11 along, with the tip 0.05 inside the
  // dot's edge.
  const float across = std::clamp(across_at_contact, -0.9f * r, 0.9f * r);
  return {std::sqrt(r * r - across * across) - 0.25f * r, across};
}

double PPAim::AdvanceToDepth(double vx, double vy, double rSum, double depth, double maxAdvance) {
  const double distance = std::max(0.0, rSum - std::max(0.0, depth));
  const double root = vy * vy + distance * distance - (vx * vx + vy * vy);
  // The rise that leaves the centres exactly distance apart. A negative root means the shot passes
  // too far to the side for that, and it rises level with the obstacle, the closest it gets.
  double shift = root >= 0 ? -vy - std::sqrt(root) : -vy;
  if (!std::isfinite(shift) || shift < 0) shift = 0;
  return std::min(shift, std::max(0.0, maxAdvance));
}

PPAim::Point PPAim::OnRing(const Ring& ring, const Obstacle& o, float t) {
  // Takes the short way round, so a wrap from 350 to 10 degrees is a turn of 20 and not of 340
  // back.
  const float angle = o.prev_angle + t * Wrapped((o.angle - o.prev_angle) * kDegrees) * kRadians;
  const float r = ring.radius + o.place.along, across = o.place.across;
  return {ring.centre.x + r * std::cos(angle) - across * std::sin(angle),
          ring.centre.y + r * std::sin(angle) + across * std::cos(angle)};
}

PPAim::Contact PPAim::FirstContact(const Ring& ring, const Shot& shot, std::span<const Obstacle> obstacles) {
  Contact first;
  for (int i = 0; i < int(obstacles.size()); ++i) {
    const Obstacle& o = obstacles[i];
    if (std::sin(o.prev_angle) > 0 && std::sin(o.angle) > 0) continue;  // stays in the upper half
    const float t = TouchTime(ring, shot, o);
    if (t < first.t) first = {i, t, {shot.x, std::lerp(shot.y_prev, shot.y, t)}, OnRing(ring, o, t)};
  }
  return first;
}

PPAim::Landing PPAim::LandingAt(std::span<const Stick> sticks, float dot_scale, float ring_radius, float t) {
  Landing result;
  float best = FLT_MAX;
  for (int i = 0; i < int(sticks.size()); ++i) {
    const Stick& stick = sticks[i];
    const float from = stick.prev_angle * kDegrees;
    const float crossing = from + t * Wrapped(stick.angle * kDegrees - from);
    const float offset = std::abs(Wrapped(kBottom - crossing));
    const float window = PPMiss::WindowHalfDegrees(dot_scale, ring_radius, stick.precision);
    // Compared by share of the window, not by degrees: 2 out of 4 beats 1.5 out of 2.
    if (offset <= window && offset / window < best) {
      best = offset / window;
      result.stick = i;
      result.stick_degrees = crossing;
    }
    // Kept apart from the landing and by plain degrees, so that a miss has a stick and a window to
    // be measured against.
    if (offset < result.nearest_degrees) {
      result.nearest = i;
      result.nearest_degrees = offset;
      result.nearest_window = window;
    }
  }
  return result;
}

}  // namespace QV::Policy
