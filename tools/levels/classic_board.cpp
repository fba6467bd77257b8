/*
 * Measures a classic level: how many seconds a tap may be off, and how long a round takes.
 * ForgivesClassic lays out the blanks and the volleys in a player::Room, narrows the turns that
 * may be used if a second ring overlaps, and hands the room to Forgives with the speeds from Pace
 * and Approach. A result of -1 means that the level is ruled out before that search. SecondsNeeded
 * is a plain estimate that shares Pace.
 */
#include <algorithm>
#include <cmath>
#include <numbers>

#include "tools/levels/classic.h"
#include "tools/levels/room.h"

namespace levels {
namespace {

constexpr double kDot = 0.1495, kGap = 0.475, kFirstAngle = 4.712389;
constexpr int kCells = 720;  // half degrees of the ring
constexpr double kSwell = 1.5, kGrowth = 1.05, kCalmPhase = 0.8;
constexpr double kOverlapRadius = 3, kOverlapAbove = 4, kOverlapAside = 1.5;

double Pace(const ClassicLevel& l) {
  double slow = l.currentSpeed, fast = l.currentSpeed;
  if (l.speedVary > 0) {
    const double other = l.speed_varied ? l.currentSpeed / l.speedVary : l.currentSpeed * l.speedVary;
    slow = std::min(slow, other);
    fast = std::max(fast, other);
  }
  // In long phases a player waits for the calm one.
  return l.speedChange >= kCalmPhase ? (slow + fast) / 2 : fast;
}

double Approach(const ClassicLevel& l) {
  if (l.tapAndHoldForSpeed) return 60 * l.tapAndHoldForSpeed_move_time;
  return kGap / std::max(l.moveInTime, l.moveInSpeedChanges ? l.moveInTime2 : 0.0f);
}

// Degrees that a ring shows of itself which turns back and forth.
double Swept(const ClassicLevel& l) {
  double slowest = l.currentSpeed;
  if (l.speedVary > 0)
    slowest = std::min(slowest, double(l.speed_varied ? l.currentSpeed / l.speedVary : l.currentSpeed));
  // Speed 40, halved to 20 by a speedVary of 2, over 3 seconds shows 60 degrees, or 30 if the ring
  // also stops.
  return slowest * (l.alterVary < 1 ? 15 : l.alterVary) * (l.canStop ? 0.5 : 1);
}

// Places on the ring that no blank of the overlapping ring ever meets.
std::vector<bool> Unmet(const ClassicLevel& l) {
  std::vector<bool> safe(kCells, true);
  const double side = l.overlap_dir == 1 ? kOverlapAside : l.overlap_dir == 2 ? -kOverlapAside : 0;
  const double turn = l.normalDirection ? l.currentSpeed : -l.currentSpeed, touch = 2 * kDot + 0.02;
  for (double t = 0; t < 100; t += 0.02)
    for (int i = 0; i < l.overlappingDots; ++i) {
      const double a = (360.0 / l.overlappingDots * i + kFirstAngle + l.overlappingSpeed * t) * std::numbers::pi / 180;
      const double x = side + kOverlapRadius * std::cos(a), y = kOverlapAbove + kOverlapRadius * std::sin(a);
      const double far = std::hypot(x, y);
      if (std::abs(far - l.radius) >= touch) continue;
      // Law of cosines: half is the angle to either side of the blank within which a dot on the
      // ring would touch it.
      const double cosine = (far * far + l.radius * l.radius - touch * touch) / (2 * far * l.radius);
      const double half = std::acos(std::clamp(cosine, -1.0, 1.0)) * 180 / std::numbers::pi;
      // Taking off the ring's own turn gives the place in the ring's frame, where its dots keep
      // their angles.
      const double from = std::atan2(y, x) * 180 / std::numbers::pi - half - turn * t;
      // The stretch is 2 * half degrees, so 4 * half cells; the extra ones cover the rounding. A
      // half of 5 degrees marks 22 cells.
      for (int c = 0; c <= int(4 * half) + 1; ++c) {
        const int cell = int(std::floor(2 * from)) + c;
        safe[((cell % kCells) + kCells) % kCells] = false;
      }
    }
  return safe;
}

int Cell(double degrees) { return ((int(std::floor(2 * degrees)) % kCells) + kCells) % kCells; }

// The longest stretch of turns at which the queue meets a place that stays safe. False: a blank of the ring is met.
bool ApplyOverlap(const ClassicLevel& l, player::Room& room) {
  const auto safe = Unmet(l);
  if (!std::ranges::all_of(room.bodies, [&](const auto& blank) { return safe[Cell(blank.at)]; })) return false;
  int longest = 0;
  // At a turn of t degrees the queue below meets place 270 - t. Each start is followed for as long
  // as the places stay safe, at most once round.
  for (int from = 0; from < kCells; ++from) {
    int cells = 0;
    while (cells < kCells && safe[Cell(270 - (from + cells) / 2.0)]) ++cells;
    if (cells <= longest) continue;
    longest = cells;
    room.reach = {from / 2.0, (from + cells) / 2.0};
  }
  // With the whole ring safe there is nothing to restrict.
  if (longest == kCells) room.reach.reset();
  return longest > 0;
}

double ForgivesSticks(const ClassicLevel& l) {
  // At radius 1.5 the window is about 2.97 degrees, which at speed 60 is 0.05 seconds.
  const double window = std::asin(0.65 * 1.495 * 0.08 / l.radius) * 180 / std::numbers::pi;
  return l.emptySticks * 10 > 360 ? -1 : window / l.currentSpeed;
}

}  // namespace

ClassicLevel LevelOf(const ClassicPatch& patch) {
  ClassicLevel level;
  level.Reset();
  patch.ApplyTo(level);
  return level;
}

double ForgivesClassic(const ClassicLevel& l) {
  if (l.currentSpeed < 0.5 && l.totalDots > 1) return -1;  // a ring that stands still has one place
  if (l.ppMode) return ForgivesSticks(l);
  player::Room room{.ring = l.dynamic_radius ? std::min(l.radius_start, l.radius_end) : l.radius};
  for (int i = 0; i < l.blankDots; ++i)
    room.bodies.push_back(
        {360.0 / (l.diviThru + l.blankDots) * i + kFirstAngle, l.expandBlanks ? kDot * kSwell : kDot});
  const double turn = l.normalDirection ? l.currentSpeed : -l.currentSpeed;
  // A blank that drops at the top, at 90 degrees, after i intervals sits on the ring at 90 less
  // what the ring has turned by then.
  for (int i = 1; l.newBlankOnTimer && i <= l.totalDots; ++i)
    room.bodies.push_back({90 - turn * (i * l.newBlankTime + l.moveInTime), kDot});
  const double growth = !l.enlargeOnEntry ? 1 : l.enlargeScaleOnEntry < 1 ? l.enlargeScaleOnEntry : kGrowth;
  player::Volley volley{{0, 270, kDot, kDot * growth}};
  if (l.addNewBlankOnTop) volley.push_back({0, 90, kDot, kDot});
  room.volleys.assign(l.totalDots, volley);
  if (l.alternateDirection) Sweeps(room, Swept(l));
  if (l.overlappingCircle && !ApplyOverlap(l, room)) return -1;
  return Forgives(room, Pace(l), Approach(l));
}

double SecondsNeeded(const ClassicLevel& l) {
  const double pace = std::max(1.0, Pace(l)), places = l.totalDots + l.blankDots;
  // If each tap reverses the ring, the way grows with the square of the dots: 10 dots and 5 blanks
  // take 55 / 15, about 3.7 turns, instead of 1.25.
  const double turns = l.directionChangeTap ? l.totalDots * (l.totalDots + 1) / 2.0 / places : 1.25;
  const double wait = (l.slowTimeTap ? 1.4 : 1) * (l.alternateDirection ? 1.6 : 1) * (l.canStop ? 2 : 1);
  return 1 + l.totalDots * 0.25 + turns * 360 / pace * wait;
}

}  // namespace levels
