/*
 * Works out how fast lanes creep, where each dot stands on its way, and how closely dots may
 * follow one another. Places on a lane are one distance s from the ring's circle: StartS gives it
 * for a dot at the start, PathPoint turns it into a board point, and ArriveU into the group's
 * creep at which the dot lands. Resolve finds the spacing by trying LinesClear between a floor and
 * a wish. StartS reads the spacing stored in the level, so it must be resolved before.
 */
#include "game/mechanics/yv/rules/yv_board.h"

#include <algorithm>
#include <cmath>

#include "game/mechanics/kk/rules/kk_queues.h"
#include "game/rules/dot_size.h"

namespace QV::Policy {
namespace {

using Level = YVLadder::Level;

constexpr float kSlow = 0.3f, kFast = 3.6f, kRise = 0.8f, kFall = 1, kHeavy = 1.6f;
constexpr float kHead = 0.25f;  // from a lane's bend to its first slot
constexpr float kAir = 0.08f;   // between what must not touch
constexpr double kRounding = 1e-6, kFine = 0.001;
constexpr float kWide = 1.5f, kUsual = 0.9f, kClose = 0.6f, kClosest = 0.5f;  // spacings at levels 3, 30, 100 and 300
constexpr int kWideTo = 3, kUsualAt = 30, kCloseAt = 100, kClosestAt = 300;

float Or(float value, float usual) { return value > 0 ? value : usual; }
// A lane that lies on its own side runs straight on, just as with -1.
bool Bent(const YVLadder::Lane& lane) { return lane.Lay != -1 && lane.Lay != lane.Side; }

}  // namespace

double YVDifficulty::LaneSize(const Level& l, int lane) {
  return lane >= 0 && lane < l.LaneCount() && l.Lanes[lane].Size > 0 ? l.Lanes[lane].Size : 1;
}

double YVDifficulty::LaneRadius(const Level& l, int lane) {
  return (l.Size > 0 ? l.Size * 0.1f : 0.1f) * kDotRadius * LaneSize(l, lane);
}

MotionSchedule::Motion YVDifficulty::Turning(const Level& l, int ring) {
  const auto& turning = l.Rings.at(ring);
  // Without alternation clockwise is negative. With it the signs are taken relative to the main
  // ring, which then counts as positive: a clockwise main ring at 90 and a counter-clockwise one
  // at 60 give 90 and -60, but -90 and 60 without alternation.
  const bool reference = l.AlterEvery > 0 && l.Rings[0].Clockwise;
  // An alternation time between 0 and 1 is replaced by 15; 0 stays 0 and means none.
  return {.speed = turning.Clockwise == reference ? turning.Speed : -turning.Speed,
          .vary = l.SpeedVary,
          .every = l.SpeedEvery,
          .surge = l.Surge,
          .alter = l.AlterEvery > 0 && l.AlterEvery < 1 ? 15 : l.AlterEvery,
          .stop = l.StopEvery};
}

// Falls by a constant factor per level from 3 to 30, then in straight lines. Level 65 gets 0.9 -
// 0.3 * 35 / 70 = 0.75, level 200 gets 0.55.
double YVFlow::SpacingFor(int n) {
  if (n <= kWideTo) return kWide;
  if (n <= kUsualAt) return kWide * std::pow(double(kUsual) / kWide, double(n - kWideTo) / (kUsualAt - kWideTo));
  if (n <= kCloseAt) return kUsual + double((n - kUsualAt) * (kClose - kUsual)) / (kCloseAt - kUsualAt);
  if (n < kClosestAt) return kClose + double((n - kCloseAt) * (kClosest - kClose)) / (kClosestAt - kCloseAt);
  return kClosest;
}

double YVFlow::SpacingFloor(const Level& l) {
  double floor = 0;
  // Two dots equally far from a right-angled bend, one on each leg, are closer than their distance
  // along the lane by the root of 2. A bent lane needs that much more room.
  for (int lane = 0; lane < l.LaneCount(); ++lane)
    floor =
        std::max(floor, (2 * YVDifficulty::LaneRadius(l, lane) + 0.02) * (Bent(l.Lanes[lane]) ? std::sqrt(2.0) : 1));
  return floor;
}

double YVFlow::RiseOf(const Level& l) { return Or(l.Rise, kRise) * (l.Heavy ? kHeavy : 1); }
double YVFlow::FallOf(const Level& l) { return Or(l.Fall, kFall) * (l.Heavy ? kHeavy : 1); }
// Brake swaps the two speeds: holding then leads to the minimum and letting go to the maximum.
double YVFlow::Target(const Level& l, bool held) { return held != l.Brake ? Or(l.Max, kFast) : Or(l.Min, kSlow); }

// The gap to the target shrinks exponentially, and the distance is the integral of that curve, so
// one long step equals many short ones towards the same target. From 0.3 to 3.6 with a rise of
// 0.8, after 0.8 seconds the speed is about 2.39 and the distance 1.21.
YVFlow::Crept YVFlow::Step(double speed, double target, double seconds, double rise, double fall) {
  if (seconds <= 0) return {speed, 0};
  const double slack = speed < target ? rise : fall;
  // Jumps to the target, which also avoids dividing by zero below.
  if (slack <= 1e-6) return {target, target * seconds};
  const double left = std::exp(-seconds / slack);
  return {target + (speed - target) * left, target * seconds + (speed - target) * slack * (1 - left)};
}

int YVBoard::Groups(const Level& l) { return l.Choose ? std::max(1, l.RingCount()) : 1; }
// With Choose the group number is the ring number, and callers compare it with the touched ring.
int YVBoard::GroupOf(const Level& l, int lane) { return l.Choose ? l.Lanes.at(lane).Ring : 0; }

WWBoard::Point YVBoard::PathPoint(const Level& l, int lane, double s, float gap) {
  const auto& path = l.Lanes.at(lane);
  const auto& ring = l.Rings.at(path.Ring);
  // The first gap runs out along Side, the rest along the lay. With a gap of 0.475, s = 1 goes
  // 0.475 one way and 0.525 the other. A negative s stays on the circle.
  const double straight = ring.Radius + std::clamp<double>(s, 0, gap), beyond = std::max(0.0, s - gap);
  const int lay = path.Lay == -1 ? path.Side : path.Lay;
  return {ring.X + straight * KKQueues::DirX(path.Side) + beyond * KKQueues::DirX(lay),
          ring.Y + straight * KKQueues::DirY(path.Side) + beyond * KKQueues::DirY(lay)};
}

double YVBoard::StartS(const Level& l, int lane, int dot, float gap) {
  // Spacing 0.9, slot 2 and gap 0.5 give 1.8 + 0.75 = 2.55. At a pace of 1.5 that dot arrives when
  // its group has crept 1.7.
  return double(l.Spacing) * l.SlotOf(lane, dot) + (gap + kHead);
}

double YVBoard::ArriveU(const Level& l, int lane, int dot, float gap) {
  return StartS(l, lane, dot, gap) / l.PaceOf(lane);
}

bool YVBoard::LinesClear(const Level& l, double spacing) {
  const auto ring_level = l.Ww();
  const float gap = WWBoard::GapFor(ring_level);
  const auto stretch = [&](int lane, double from, double to) -> WWBoard::Segment {
    const auto a = PathPoint(l, lane, from, gap), b = PathPoint(l, lane, to, gap);
    return {a.x, a.y, b.x, b.y};
  };
  const auto inner = [&](int lane) { return stretch(lane, 0, gap); };
  const auto outer = [&](int lane) {
    const int count = l.CountOf(lane);
    // Ends at the last dot's slot; a lane without dots shrinks to its bend.
    return stretch(lane, gap, count == 0 ? gap : gap + kHead + l.SlotOf(lane, count - 1) * spacing);
  };
  for (int lane = 0; lane < l.LaneCount(); ++lane) {
    // The air is counted once per pair, as the other lane adds only its bare radius. The rounding
    // lets lanes pass that lie exactly at the limit.
    const double radius = YVDifficulty::LaneRadius(l, lane) + kAir - kRounding;
    for (int k = 0; k < l.RingCount(); ++k) {
      const double reach = l.Rings[k].Radius + WWDifficulty::LargestOnRing(ring_level, k);
      if (WWBoard::PointSegment(l.Rings[k].X, l.Rings[k].Y, outer(lane)) < reach + radius) return false;
    }
    for (int other = lane + 1; other < l.LaneCount(); ++other) {
      const double apart = std::min({WWBoard::SegmentSegment(outer(lane), outer(other)),
                                     WWBoard::SegmentSegment(outer(lane), inner(other)),
                                     WWBoard::SegmentSegment(inner(lane), outer(other))});
      if (apart < radius + YVDifficulty::LaneRadius(l, other)) return false;
    }
  }
  return true;
}

double YVBoard::Resolve(const Level& l) {
  double clear = YVFlow::SpacingFloor(l), wanted = std::max(YVFlow::SpacingFor(std::max(1, l.Number)), clear);
  // The wish wins if it is clear. If even the floor is not, the floor is returned all the same, so
  // a result need not pass LinesClear.
  if (LinesClear(l, wanted) || !LinesClear(l, clear)) return LinesClear(l, wanted) ? wanted : clear;
  // Halves the range while clear passes and wanted fails; a range of 1 takes ten rounds. The
  // passing end is returned.
  while (wanted - clear > kFine) {
    const double middle = (clear + wanted) / 2;
    (LinesClear(l, middle) ? clear : wanted) = middle;
  }
  return clear;
}

}  // namespace QV::Policy
