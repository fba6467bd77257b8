/*
 * Foresees by playing the board on whether a change of the hold would make dots meet. YVSettled
 * keeps the numbers that stay fixed, and runs share it by pointer, so a YVRun can be copied as a
 * snapshot. YVOutlook stores in ahead_ one run per frame for a finger that does nothing, and adds
 * to it when asked. Harms starts from the stored run at the given moment and plays the opposite
 * hold from there.
 */
#include "game/mechanics/yv/rules/yv_outlook.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/mechanics/kk/rules/kk_queues.h"

namespace QV::Policy {
namespace {

constexpr double kFrameRounding = 1e-9;
// At sixty frames a second that is ten seconds and two seconds.
constexpr int kAhead = 600, kAfter = 120;  // frames that are foreseen: without a move, and after one
constexpr int kBetween = 15, kOften = 6;   // frames from one move to the next, and between those that are tried
constexpr double kRadians = std::numbers::pi / 180;

// The run is taken by value, so the caller's snapshot stays as it was. Landing every dot counts as
// surviving.
bool Survives(YVRun run, bool held) {
  for (int i = 0; run.left() > 0 && i < kAfter; ++i)
    if (!run.Step(held)) return false;
  return true;
}

}  // namespace

YVSettled::YVSettled(const YVLadder::Level& level, float gap)
    : gap(gap),
      rise(YVFlow::RiseOf(level)),
      fall(YVFlow::FallOf(level)),
      fast(YVFlow::Target(level, true)),
      slow(YVFlow::Target(level, false)),
      choose(level.Choose) {
  for (int k = 0; k < level.RingCount(); ++k) {
    turning.push_back(YVDifficulty::Turning(level, k));
    radius.push_back(level.Rings[k].Radius);
  }
  for (int f = 0; f < level.LaneCount(); ++f) {
    auto& lane = lanes.emplace_back();
    lane = {level.Lanes[f].Ring,
            YVBoard::GroupOf(level, f),
            KKQueues::EntryDegrees(level.Lanes[f].Side),
            YVDifficulty::LaneRadius(level, f),
            level.PaceOf(f),
            {},
            {}};
    // Both lists are in dot order. landed[f] later serves as the index of the lane's next dot in
    // them.
    for (int dot = 0; dot < level.CountOf(f); ++dot) {
      lane.start.push_back(YVBoard::StartS(level, f, dot, gap));
      lane.arrive.push_back(YVBoard::ArriveU(level, f, dot, gap));
    }
  }
}

int YVRun::left() const {
  int left = 0;
  for (std::size_t lane = 0; lane < landed.size(); ++lane) left += int(level->lanes[lane].start.size()) - landed[lane];
  return left;
}

// Would a dot of that lane, so far from its ring, meet one on it?
bool YVRun::Touches(int f, double s) const {
  const auto& lane = level->lanes[f];
  const double ring = level->radius[lane.ring], away = ring + s;
  return std::ranges::any_of(rings[lane.ring], [&](const Body& body) {
    const double touch = lane.radius + body.radius;
    // The law of cosines gives the squared distance, so no root is needed. On a ring of 1.8, with
    // s = 0 and 10 degrees between them, two dots are about 0.31 apart.
    const double apart = away * away + ring * ring - 2 * away * ring * std::cos((body.angle - lane.entry) * kRadians);
    return apart < touch * touch;
  });
}

void YVRun::Land(int f) {
  const auto& lane = level->lanes[f];
  rings[lane.ring].push_back({lane.entry, lane.radius});
  ++landed[f];
}

bool YVRun::Step(bool held) {
  // Stays true after the first hold. Until then only the clock and the rings move.
  started = started || held;
  clock += kFrame;
  // A contact is noted but the frame is still played to its end.
  bool clear = true;
  for (int i = 0; started && i < int(groups.size()); ++i) {
    const bool heeds = held && (!level->choose || i == hold_ring);
    const auto crept =
        YVFlow::Step(groups[i].speed, heeds ? level->fast : level->slow, kFrame, level->rise, level->fall);
    groups[i] = {crept.speed, groups[i].distance + crept.distance};
  }
  for (int f = 0; started && f < int(landed.size()); ++f) {
    const auto& lane = level->lanes[f];
    const double u = groups[lane.group].distance;
    const auto waits = [&] { return landed[f] < int(lane.start.size()); };
    while (waits() && u + kFrameRounding >= lane.arrive[landed[f]]) {
      // The test comes before Land, since afterwards the dot would be on the ring and meet itself.
      clear = clear && !Touches(f, 0);
      Land(f);
    }
    if (!waits()) continue;
    // Only the lane's next dot is tested, and only within the gap, where it moves straight towards
    // the centre as Touches assumes. From a start of 2.55, a creep of 1 at pace 1.5 leaves 1.05.
    const double s = lane.start[landed[f]] - u * lane.pace;
    clear = clear && (s > level->gap || !Touches(f, s));
  }
  for (std::size_t k = 0; k < rings.size(); ++k) {
    // The rings turn last, so dots that landed in this frame turn along.
    const double turned = MotionSchedule::RateOf(level->turning[k], clock, clock, clock) * kFrame;
    for (Body& body : rings[k]) body.angle += turned;
  }
  return clear;
}

YVOutlook::YVOutlook(YVRun now, bool held) : held_(held) {
  hold = held;
  left = now.left();
  turn = 0;
  // The slowest ring decides: at 90 degrees a second, turn is 4 seconds.
  for (const auto& ring : now.level->turning) turn = std::max(turn, 360 / std::abs(ring.speed));
  ahead_.push_back(now);
  // Measures how long the opposite hold goes on before a dot lands or two meet, at most two
  // seconds. It uses up now, which is why left and ahead_ are taken first.
  for (flight = 0; flight < kAfter * kFrame && now.left() == left && now.Step(!held); flight += kFrame) continue;
}

bool YVOutlook::Foreseen(std::size_t frame) const {
  while (!ended_ && ahead_.size() <= frame) {
    YVRun next = ahead_.back();
    // A frame in which dots meet is not stored, so the last run in ahead_ is the one before the
    // contact.
    ended_ = int(ahead_.size()) >= kAhead || next.left() == 0 || !next.Step(held_);
    if (!ended_) ahead_.push_back(std::move(next));
  }
  return frame < ahead_.size();
}

// All must go well for a while, or another move must be able to help.
bool YVOutlook::Harms(double seconds, int choice) const {
  const auto frame = static_cast<std::size_t>(std::max(0.0, seconds / kFrame));
  // The foresight ended before that moment. If dots are left, a contact or the frame limit came
  // first and the answer is harm; if none are, all have landed.
  if (!Foreseen(frame)) return ahead_.back().left() > 0;
  YVRun run = ahead_[frame];
  // The choice counts only when the finger comes down; letting go keeps the ring.
  if (!held_) run.hold_ring = choice;
  std::vector<YVRun> turns;  // where the finger could change its mind
  for (int i = 0; run.left() > 0 && i < kAfter; ++i) {
    // The first snapshot is at i = 18, the first multiple of 6 from 15 on. A contact before that
    // leaves the list empty, and the move counts as harmful.
    if (i >= kBetween && i % kOften == 0) turns.push_back(run);
    if (!run.Step(!held_)) return std::ranges::none_of(turns, [&](const YVRun& turn) { return Survives(turn, held_); });
  }
  return false;
}

}  // namespace QV::Policy
