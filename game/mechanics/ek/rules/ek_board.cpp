#include "game/mechanics/ek/rules/ek_board.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

#include "game/mechanics/ek/rules/ek_orbits.h"
#include "game/mechanics/kk/rules/kk_queues.h"
#include "game/rules/dot_size.h"

namespace QV::Policy {
namespace {

constexpr double kSlotPitch = 0.45f, kMinGap = 0.475f, kGapMargin = 0.08f;
constexpr double kSame = 1e-9;
constexpr float kShortestAlternation = 1, kUsualAlternation = 15;  // seconds

int Feeds(const EKLadder::Level& l) { return static_cast<int>(l.Feeds.size()); }

}  // namespace

double EKDifficulty::BaseScale(const EKLadder::Level& l) { return l.Size > 0 ? l.Size * 0.1f : 0.1f; }

double EKDifficulty::RadiusOf(const EKLadder::Level& l, double sizeFactor) {
  return BaseScale(l) * kDotRadius * sizeFactor;
}

double EKDifficulty::FeedSize(const EKLadder::Level& l, int feed) {
  return feed >= 0 && feed < Feeds(l) && l.Feeds[feed].Size > 0 ? l.Feeds[feed].Size : 1;
}

double EKDifficulty::FeedRadius(const EKLadder::Level& l, int feed) { return RadiusOf(l, FeedSize(l, feed)); }

double EKDifficulty::BlankSize(const EKLadder::Orbit& orbit, int blank) {
  return blank < static_cast<int>(orbit.BlankSizes.size()) && orbit.BlankSizes[blank] > 0 ? orbit.BlankSizes[blank] : 1;
}

double EKDifficulty::BlankRadiusMax(const EKLadder::Level& l, int orbit, int blank) {
  return RadiusOf(l, BlankSize(l.Orbits.at(orbit), blank)) * (l.PulseEvery > 0 ? kPulseSwell : 1);
}

double EKDifficulty::LargestQueued(const EKLadder::Level& l) {
  double largest = 0;
  for (int f = 0; f < Feeds(l); ++f)
    if (l.CountOf(f) > 0) largest = std::max(largest, FeedRadius(l, f));
  return largest > 0 ? largest : RadiusOf(l, 1);
}

double EKDifficulty::Largest(const EKLadder::Level& l) {
  double largest = LargestQueued(l);
  for (int k = 0; k < static_cast<int>(l.Orbits.size()); ++k)
    for (int i = 0; i < static_cast<int>(l.Orbits[k].Blanks.size()); ++i)
      largest = std::max(largest, BlankRadiusMax(l, k, i));
  return largest;
}

MotionSchedule::Motion EKDifficulty::MotionOf(const EKLadder::Level& l) {
  return {.speed = l.Clockwise ? -l.Speed : l.Speed,
          .vary = l.SpeedVary,
          .every = l.SpeedEvery,
          .surge = l.Surge,
          .alter = l.AlterEvery > 0 && l.AlterEvery < kShortestAlternation ? kUsualAlternation : l.AlterEvery,
          .stop = l.StopEvery};
}

EKBoard::Point EKBoard::Polar(double radius, double deg) {
  const double a = deg * std::numbers::pi / 180;
  return {radius * std::cos(a), radius * std::sin(a)};
}

double EKBoard::Front(const EKLadder::Level& l) {
  const double clear = EKDifficulty::Largest(l) + EKDifficulty::LargestQueued(l) + kGapMargin;
  return EKOrbits::OuterMax(l) + std::max(kMinGap, clear);
}

EKBoard::Point EKBoard::SlotPosition(const EKLadder::Level& l, int feed, int back) {
  const EKLadder::Feed& f = l.Feeds.at(feed);
  const Point front = Polar(Front(l), f.Angle), behind = Polar(back * kSlotPitch, f.Angle + f.Lay);
  return {front.x + behind.x, front.y + behind.y};
}

int EKBoard::Area(const EKLadder::Level& l, double x, double y, std::span<const int> fired) {
  const double toward = std::atan2(y, x) * 180 / std::numbers::pi;
  double nearest = std::numeric_limits<double>::max();
  int found = -1;
  for (int f = 0; f < Feeds(l); ++f) {
    if ((f < static_cast<int>(fired.size()) ? fired[f] : 0) >= l.CountOf(f)) continue;
    const double away = std::abs(KKQueues::Wrap(toward - l.Feeds[f].Angle));
    if (away < nearest - kSame) nearest = away, found = f;
  }
  return found;
}

BoardFit EKBoard::Bounds(const EKLadder::Level& l) {
  BoardFit bounds;
  bounds.Include(0, 0, EKOrbits::OuterMax(l) + EKDifficulty::Largest(l));
  for (int f = 0; f < Feeds(l); ++f) {
    if (l.CountOf(f) == 0) continue;
    const Point front = SlotPosition(l, f, 0);
    const Point behind = Polar(l.CountOf(f) > 1 ? kSlotPitch / 2 : 0, l.Feeds[f].Angle + l.Feeds[f].Lay);
    bounds.Include(front.x, front.y, EKDifficulty::FeedRadius(l, f));
    bounds.Include(front.x + behind.x, front.y + behind.y, EKDifficulty::FeedRadius(l, f));
  }
  return bounds;
}

}  // namespace QV::Policy
