/*
 * Builds a loop from a superellipse, a closed curve or a band, and measures everything on it by
 * arc length. The constructor makes a fine polygon, turns it counter-clockwise and resamples it at
 * even steps; the queries then work on those samples alone. The direction is vital, because the
 * outward normal and the sense of positive travel follow from it. SafeSpacing compares the samples
 * pair by pair and remembers its last answer.
 */
#include "game/mechanics/gv/rules/gv_path.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

namespace QV::Policy {
namespace {

constexpr double kPi = std::numbers::pi, kMost = std::numeric_limits<double>::max();
constexpr int kRound = 2880, kPerSegment = 96, kCap = 48;
constexpr double kPathStep = 0.005;  // of the safe spacing
constexpr float kTopReserve = 0.19f, kUnderCard = 0.012f;

struct XY {
  double x = 0, y = 0;
};
using Polygon = std::vector<XY>;

XY operator-(XY a, XY b) { return {a.x - b.x, a.y - b.y}; }
double Far(XY a, XY b) { return std::hypot(b.x - a.x, b.y - a.y); }
XY Mix(XY a, XY b, double u) { return {a.x + u * (b.x - a.x), a.y + u * (b.y - a.y)}; }

int Count(const std::vector<float>& points) { return static_cast<int>(points.size() / 2); }
XY Of(const std::vector<float>& points, int i) {
  return {points[static_cast<std::size_t>(2 * i)], points[static_cast<std::size_t>(2 * i + 1)]};
}
// Turns p by the angle of `unit`, which must have length 1, or the point would be scaled as well.
XY Turned(XY p, XY unit) { return {p.x * unit.x - p.y * unit.y, p.x * unit.y + p.y * unit.x}; }

// Centripetal, so that no loop or cusp appears between points that lie close together.
XY CatmullRom(XY p0, XY p1, XY p2, XY p3, double f) {
  // The lower limit keeps coinciding points from giving a zero interval, by which blend would
  // divide.
  const auto knot = [](XY a, XY b) { return std::max(1e-6, std::sqrt(Far(a, b))); };
  const double t0 = 0, t1 = knot(p0, p1), t2 = t1 + knot(p1, p2), t3 = t2 + knot(p2, p3);
  const double t = t1 + (t2 - t1) * f;
  const auto blend = [t](XY a, XY b, double ta, double tb) { return Mix(a, b, (t - ta) / (tb - ta)); };
  const XY a1 = blend(p0, p1, t0, t1), a2 = blend(p1, p2, t1, t2), a3 = blend(p2, p3, t2, t3);
  return blend(blend(a1, a2, t0, t2), blend(a2, a3, t1, t3), t1, t2);
}

Polygon Closed(const std::vector<float>& points) {
  Polygon outline;
  const int n = Count(points);
  const auto at = [&](int i) { return Of(points, (i + n) % n); };
  // Each segment stops short of its end, which the next one supplies, so no corner is doubled: 11
  // points give 1056 corners.
  for (int i = 0; i < n; ++i)
    for (int j = 0; j < kPerSegment; ++j)
      outline.push_back(CatmullRom(at(i - 1), at(i), at(i + 1), at(i + 2), double(j) / kPerSegment));
  return outline;
}

Polygon CentreLine(const std::vector<float>& spine) {
  const int n = Count(spine);
  // The line has no neighbour beyond its ends, so the inner point is reflected through the end:
  // end (0, 0) and inner (1, 2) give (-1, -2). This takes at least two points.
  const auto mirrored = [&](int end, int inner) {
    const XY e = Of(spine, end), i = Of(spine, inner);
    return XY{2 * e.x - i.x, 2 * e.y - i.y};
  };
  const auto at = [&](int i) { return i < 0 ? mirrored(0, 1) : i >= n ? mirrored(n - 1, n - 2) : Of(spine, i); };
  Polygon line;
  for (int i = 0; i + 1 < n; ++i)
    for (int j = 0; j < kPerSegment; ++j)
      line.push_back(CatmullRom(at(i - 1), at(i), at(i + 1), at(i + 2), double(j) / kPerSegment));
  line.push_back(at(n - 1));
  return line;
}

// Up the right side of the line, round its end, back down the left side and round its start.
Polygon Body(const std::vector<float>& spine, double half) {
  const Polygon line = CentreLine(spine);
  const std::size_t last = line.size() - 1;
  std::vector<XY> normals;
  for (std::size_t k = 0; k <= last; ++k) {
    // The direction is taken from the neighbours on both sides, or from one side at the ends; its
    // normal points to the right of travel.
    const XY d = line[std::min(last, k + 1)] - line[k == 0 ? 0 : k - 1];
    const double length = std::hypot(d.x, d.y);
    normals.push_back(length > 0 ? XY{d.y / length, -d.x / length} : XY{0, -1});
  }
  Polygon outline;
  const auto side = [&](std::size_t k, double by) {
    outline.push_back({line[k].x + by * normals[k].x, line[k].y + by * normals[k].y});
  };
  const auto cap = [&](XY end, double from) {
    // Both ends of the half circle are left out, since the sides have already added them. Adding
    // to the angle of the right-hand normal leads round the front of the end.
    for (int i = 1; i < kCap; ++i) {
      const double a = from + i * kPi / kCap;
      outline.push_back({end.x + half * std::cos(a), end.y + half * std::sin(a)});
    }
  };
  for (std::size_t k = 0; k <= last; ++k) side(k, half);
  cap(line[last], std::atan2(normals[last].y, normals[last].x));
  // The test comes before the decrement, so the unsigned index still handles 0 and then stops.
  for (std::size_t k = last + 1; k-- > 0;) side(k, -half);
  cap(line[0], std::atan2(-normals[0].y, -normals[0].x));
  return outline;
}

Polygon Raw(const GVLadder::Path& p) {
  Polygon outline;
  // A spine needs two points and a curve four; with less than that the superellipse is used. Point
  // applies the tilt itself, so this branch returns before the turn below.
  if (p.Spine.size() <= 3 && p.Points.size() <= 7) {
    for (int i = 0; i < kRound; ++i) {
      XY at;
      GVPath::Point(p, 2 * kPi * i / kRound, at.x, at.y);
      outline.push_back(at);
    }
    return outline;
  }
  outline = p.Spine.size() > 3 ? Body(p.Spine, p.Half) : Closed(p.Points);
  XY unit;
  GVGeometry::Unit(p.Tilt, unit.x, unit.y);
  for (XY& at : outline) at = Turned(at, unit);
  return outline;
}

void TurnCounterClockwise(Polygon& outline) {
  double area = 0;
  for (std::size_t i = 0; i < outline.size(); ++i) {
    const XY a = outline[i], b = outline[(i + 1) % outline.size()];
    // Sums twice the signed area, which is negative when the outline runs clockwise, as it may
    // after a mirrored row.
    area += a.x * b.y - b.x * a.y;
  }
  if (area < 0) std::reverse(outline.begin() + 1, outline.end());  // it still starts at its first point
}

}  // namespace

float GVGeometry::TopReserveFor(float card_bottom_from_top) {
  // Written as a negation so that NaN also takes the usual reserve, like 0 and anything above a
  // half. A card edge at 0.3 gives 0.312, one at 0.1 still 0.19.
  if (!(card_bottom_from_top > 0 && card_bottom_from_top <= 0.5f)) return kTopReserve;
  return std::max(kTopReserve, card_bottom_from_top + kUnderCard);
}

void GVGeometry::Unit(double degrees, double& x, double& y) {
  const double radians = degrees * kPi / 180;
  x = std::cos(radians);
  y = std::sin(radians);
}

void GVPath::Point(const GVLadder::Path& p, double theta, double& x, double& y) {
  const double e = p.Square > 0 ? p.Square : 2, c = std::cos(theta), s = std::sin(theta);
  // With exponent 2 this is 1 and leaves an ellipse. With 4, at 45 degrees, it is about 0.84,
  // which pushes the point from 0.71 to 0.84 of the half width.
  const double r = std::pow(std::pow(std::fabs(c), e) + std::pow(std::fabs(s), e), 1 / e);
  const double k = (1 + p.Wobble * std::cos(p.Lobes * theta + 2 * kPi * p.Phase)) / r;
  XY unit;
  GVGeometry::Unit(p.Tilt, unit.x, unit.y);
  const XY at = Turned({c * (p.Width / 2.0) * k, s * (p.Height / 2.0) * k}, unit);
  x = at.x;
  y = at.y;
}

GVPath::GVPath(const GVLadder::Path& p) {
  Polygon raw = Raw(p);
  TurnCounterClockwise(raw);
  // Repeating the first point gives the closing edge a length like the others.
  raw.push_back(raw.front());
  std::vector<double> along(raw.size());
  for (std::size_t i = 1; i < raw.size(); ++i) along[i] = along[i - 1] + Far(raw[i - 1], raw[i]);

  // The wanted distance only grows, so k never has to go back; the limit on it keeps k + 1 a valid
  // corner.
  std::size_t k = 0;
  for (std::size_t j = 0; j < Samples; ++j) {
    const double b = along.back() * double(j) / Samples;
    while (k + 2 < raw.size() && along[k + 1] <= b) ++k;
    const double span = along[k + 1] - along[k];
    const XY at = Mix(raw[k], raw[k + 1], span > 0 ? (b - along[k]) / span : 0);
    xs[j] = at.x;
    ys[j] = at.y;
  }
  // The copy of the first sample lets the last segment be read as i and i + 1 without wrapping.
  xs[Samples] = xs[0];
  ys[Samples] = ys[0];
  // Measured anew along the chords between samples, so that arc positions and Length agree with
  // what At interpolates.
  for (std::size_t i = 0; i < Samples; ++i) cum[i + 1] = cum[i] + std::hypot(xs[i + 1] - xs[i], ys[i + 1] - ys[i]);
  Length = cum[Samples];
}

double GVPath::Wrap(double s) const {
  // fmod keeps the sign of s, hence the correction: with a length of 20, -3 becomes 17 and 43
  // becomes 3.
  const double rest = std::fmod(s, Length);
  return rest < 0 ? rest + Length : rest;
}

int GVPath::Seg(double s) const {
  // The final entry is left out of the search, so an s that rounds up to Length still falls in the
  // last segment.
  const auto above = std::upper_bound(cum.begin(), cum.end() - 1, s);
  return above == cum.begin() ? 0 : static_cast<int>(above - cum.begin()) - 1;
}

void GVPath::At(double s, double& x, double& y) const {
  s = Wrap(s);
  const auto i = static_cast<std::size_t>(Seg(s));
  const double span = cum[i + 1] - cum[i], u = span > 0 ? (s - cum[i]) / span : 0;
  x = xs[i] + u * (xs[i + 1] - xs[i]);
  y = ys[i] + u * (ys[i + 1] - ys[i]);
}

void GVPath::Frame(double s, double& tx, double& ty, double& nx, double& ny) const {
  const auto i = static_cast<std::size_t>(Seg(Wrap(s)));
  const double dx = xs[i + 1] - xs[i], dy = ys[i + 1] - ys[i], length = std::hypot(dx, dy);
  tx = length > 0 ? dx / length : 1;
  ty = length > 0 ? dy / length : 0;
  // Right of the direction of travel is outside on a counter-clockwise loop: going up, (0, 1),
  // gives the normal (1, 0).
  nx = ty;
  ny = -tx;
}

void GVPath::Bounds(double& x_min, double& x_max, double& y_min, double& y_max) const {
  const auto [left, right] = std::minmax_element(xs.begin(), xs.end() - 1);
  const auto [low, high] = std::minmax_element(ys.begin(), ys.end() - 1);
  x_min = *left, x_max = *right, y_min = *low, y_max = *high;
}

void GVPath::Closest(double px, double py, double& s, double& dist) const {
  s = 0;
  dist = kMost;
  for (std::size_t i = 0; i < Samples; ++i) {
    const XY a{xs[i], ys[i]}, d{xs[i + 1] - a.x, ys[i + 1] - a.y};
    const double square = d.x * d.x + d.y * d.y;
    // The foot of the perpendicular, held within the segment; a segment without length uses its
    // start.
    const double u = square > 0 ? std::clamp(((px - a.x) * d.x + (py - a.y) * d.y) / square, 0.0, 1.0) : 0;
    const double away = std::hypot(px - a.x - u * d.x, py - a.y - u * d.y);
    // On a tie the earlier segment stays.
    if (away >= dist) continue;
    dist = away;
    s = cum[i] + u * (cum[i + 1] - cum[i]);
  }
}

double GVPath::SafeSpacing(double reach) const {
  // One answer is kept, for one reach; asking for another reach computes and replaces it, even
  // though the method is const.
  if (safe > 0 && std::fabs(safeFor - reach) < 1e-12) return safe;
  safeFor = reach;
  return safe = Spacing(reach);
}

// The nearest two samples for every arc distance between them, then the widest of those that is too near.
double GVPath::Spacing(double reach) const {
  const auto m = static_cast<std::size_t>(std::ceil(Length * 0.5 / kPathStep));
  std::vector<double> nearest(m + 1, kMost);
  for (std::size_t j = 0; j + 1 < Samples; ++j)
    for (std::size_t k = j + 1; k < Samples; ++k) {
      const double g = cum[k] - cum[j];
      // Sorted by the shorter way round the loop, in steps of 0.005. The bins hold squared
      // distances, so the root is taken just once for a bin.
      double& bin = nearest[std::min(m, static_cast<std::size_t>(std::min(g, Length - g) / kPathStep))];
      const double dx = xs[k] - xs[j], dy = ys[k] - ys[j];
      bin = std::min(bin, dx * dx + dy * dy);
    }
  // Goes down from the widest arc distance to the first bin that is too near; empty bins hold
  // kMost and pass. If bin 199 fails, b is 200 and the answer 201 * 0.005 = 1.005, a step beyond
  // that bin. If the widest bin fails, no spacing will do and the whole Length is returned.
  std::size_t b = m + 1;
  while (b > 0 && std::sqrt(nearest[b - 1]) >= reach + Air) --b;
  return b < m + 1 ? double(b + 1) * kPathStep : Length;
}

}  // namespace QV::Policy
