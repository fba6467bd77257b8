#include "game/mechanics/ww/rules/ww_board.h"

#include <algorithm>
#include <cmath>

#include "game/mechanics/kk/rules/kk_queues.h"
#include "game/rules/dot_size.h"

namespace QV::Policy {
namespace {

using Level = WWLadder::Level;

constexpr float kSlotPitch = 0.45f, kHalfSlot = 0.225f;
constexpr float kMinGap = 0.475f, kGapMargin = 0.08f;
constexpr float kFullDisc = 0.45f, kFullDiscRing = 1.6f;  // the largest hub, from that ring on
constexpr double kDiscRadius = 1.5;                       // at scale 1
constexpr double kTie = 1e-9, kTiny = 1e-12;

}  // namespace

float WWDifficulty::BaseScale(const Level& l) { return l.Size > 0 ? l.Size * 0.1f : 0.1f; }

double WWDifficulty::RadiusOf(const Level& l, double sizeFactor) { return BaseScale(l) * kDotRadius * sizeFactor; }

double WWDifficulty::FeedSize(const Level& l, int feed) {
  return feed >= 0 && feed < l.FeedCount() && l.Feeds[feed].Size > 0 ? l.Feeds[feed].Size : 1;
}

double WWDifficulty::FeedRadius(const Level& l, int feed) { return RadiusOf(l, FeedSize(l, feed)); }

double WWDifficulty::BlankSize(const WWLadder::Ring& ring, int blank) {
  return blank >= 0 && blank < int(ring.BlankSizes.size()) && ring.BlankSizes[blank] > 0 ? ring.BlankSizes[blank] : 1;
}

double WWDifficulty::BlankRadiusMax(const Level& l, int ring, int blank) {
  return RadiusOf(l, BlankSize(l.Rings.at(ring), blank)) * (l.PulseEvery > 0 ? kPulseSwell : 1);
}

double WWDifficulty::LargestQueuedRadius(const Level& l) {
  double largest = 0;
  for (int feed = 0; feed < l.FeedCount(); ++feed)
    if (l.CountOf(feed) > 0) largest = std::max(largest, FeedRadius(l, feed));
  return largest > 0 ? largest : RadiusOf(l, 1);
}

double WWDifficulty::LargestOnRing(const Level& l, int ring) {
  double largest = 0;
  for (int feed = 0; feed < l.FeedCount(); ++feed)
    if (l.Feeds[feed].Ring == ring && l.CountOf(feed) > 0) largest = std::max(largest, FeedRadius(l, feed));
  for (int blank = 0; blank < int(l.Rings.at(ring).Blanks.size()); ++blank)
    largest = std::max(largest, BlankRadiusMax(l, ring, blank));
  return largest > 0 ? largest : RadiusOf(l, 1);
}

float WWBoard::GapFor(const Level& l) {
  double on_ring = 0;
  for (int ring = 0; ring < l.RingCount(); ++ring) on_ring = std::max(on_ring, WWDifficulty::LargestOnRing(l, ring));
  return std::max(kMinGap, float(on_ring + WWDifficulty::LargestQueuedRadius(l) + kGapMargin));
}

int WWBoard::LayOf(const WWLadder::Feed& feed) { return feed.Lay == -1 ? feed.Side : feed.Lay; }

WWBoard::Point WWBoard::Entry(const Level& l, int feed) {
  const auto& f = l.Feeds.at(feed);
  const auto& ring = l.Rings.at(f.Ring);
  return {ring.X + ring.Radius * KKQueues::DirX(f.Side), ring.Y + ring.Radius * KKQueues::DirY(f.Side)};
}

WWBoard::Point WWBoard::SlotPosition(const Level& l, int feed, int back, float gap) {
  const auto& f = l.Feeds.at(feed);
  const auto& ring = l.Rings.at(f.Ring);
  const double out = ring.Radius + gap;
  const int lay = LayOf(f);
  return {ring.X + out * KKQueues::DirX(f.Side) + back * KKQueues::DirX(lay) * kSlotPitch,
          ring.Y + out * KKQueues::DirY(f.Side) + back * KKQueues::DirY(lay) * kSlotPitch};
}

std::vector<int> WWBoard::RingVolley(const Level& l, int ring, std::span<const int> fired) {
  std::vector<int> feeds;
  for (int feed = 0; feed < l.FeedCount(); ++feed)
    if (l.Feeds[feed].Ring == ring && (feed < int(fired.size()) ? fired[feed] : 0) < l.CountOf(feed))
      feeds.push_back(feed);
  return feeds;
}

int WWBoard::Area(double x, double y, std::span<const double> cx, std::span<const double> cy,
                  std::span<const double> radius) {
  int best = -1;
  double least = 0;
  const int rings = int(std::min({cx.size(), cy.size(), radius.size()}));
  for (int ring = 0; ring < rings; ++ring) {
    const double away = std::hypot(x - cx[ring], y - cy[ring]) - radius[ring];
    if (best >= 0 && away >= least - kTie) continue;
    best = ring;
    least = away;
  }
  return best;
}

BoardFit WWBoard::Bounds(const Level& l) {
  BoardFit bounds;
  for (int ring = 0; ring < l.RingCount(); ++ring)
    bounds.Include(l.Rings[ring].X, l.Rings[ring].Y, l.Rings[ring].Radius + WWDifficulty::LargestOnRing(l, ring));
  const float gap = GapFor(l);
  for (int feed = 0; feed < l.FeedCount(); ++feed) {
    if (l.CountOf(feed) == 0) continue;
    const Point head = SlotPosition(l, feed, 0, gap);
    const double radius = WWDifficulty::FeedRadius(l, feed), half = l.CountOf(feed) > 1 ? kHalfSlot : 0;
    const int lay = LayOf(l.Feeds[feed]);
    bounds.Include(head.x, head.y, radius);
    bounds.Include(head.x + half * KKQueues::DirX(lay), head.y + half * KKQueues::DirY(lay), radius);
  }
  return bounds;
}

WWBoard::Point WWBoard::Placement(const Level& l) {
  const BoardFit bounds = Bounds(l);
  return {bounds.OffsetX(), bounds.OffsetY()};
}

float WWBoard::FitSize(const Level& l, float baseSize, float aspect) { return Bounds(l).Size(baseSize, aspect); }

float WWBoard::DiscScale(float radius) {
  return radius <= 0 ? kFullDisc : std::min(kFullDisc, kFullDisc * radius / kFullDiscRing);
}

double WWBoard::DiscRadius(float radius) { return DiscScale(radius) * kDiscRadius; }

double WWBoard::Side(const Segment& s, double x, double y) {
  return (s[2] - s[0]) * (y - s[1]) - (s[3] - s[1]) * (x - s[0]);
}

bool WWBoard::Cross(const Segment& a, const Segment& b) {
  const auto parted = [](const Segment& line, const Segment& ends) {
    const double from = Side(line, ends[0], ends[1]), to = Side(line, ends[2], ends[3]);
    return (from > kTiny && to < -kTiny) || (from < -kTiny && to > kTiny);
  };
  return parted(b, a) && parted(a, b);
}

double WWBoard::PointSegment(double px, double py, const Segment& s) {
  const double dx = s[2] - s[0], dy = s[3] - s[1], length = dx * dx + dy * dy;
  const double t = length <= kTiny ? 0 : std::clamp(((px - s[0]) * dx + (py - s[1]) * dy) / length, 0.0, 1.0);
  return std::hypot(px - (s[0] + t * dx), py - (s[1] + t * dy));
}

double WWBoard::SegmentSegment(const Segment& a, const Segment& b) {
  if (Cross(a, b)) return 0;
  return std::min({PointSegment(a[0], a[1], b), PointSegment(a[2], a[3], b), PointSegment(b[0], b[1], a),
                   PointSegment(b[2], b[3], a)});
}

}  // namespace QV::Policy
