#include "game/mechanics/yv/rules/yv_outlook.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/mechanics/kk/rules/kk_queues.h"

namespace QV::Policy {
namespace {

constexpr double kFrame = 1 / 60.0, kRounding = 1e-9;
constexpr int kAhead = 600, kAfter = 60;  // frames that are foreseen, and after which another move can still help
constexpr double kWidestEdge = 4;
constexpr double kRadians = std::numbers::pi / 180;

double RateOf(const YVLadder::Level& level, int ring, double t) {
  return MotionSchedule::RateOf(YVDifficulty::Turning(level, ring), t, t, t);
}

}  // namespace

int YVRun::left() const {
  int left = 0;
  for (int lane = 0; lane < level->LaneCount(); ++lane) left += level->CountOf(lane) - landed[lane];
  return left;
}

// Would a dot of that lane, so far from its ring, meet one on it?
bool YVRun::Touches(int lane, double s) const {
  const auto& path = level->Lanes[lane];
  const double ring = level->Rings[path.Ring].Radius, away = ring + std::min<double>(s, gap);
  const double radius = YVDifficulty::LaneRadius(*level, lane), entry = KKQueues::EntryDegrees(path.Side);
  return std::ranges::any_of(rings[path.Ring], [&](const Body& body) {
    const double apart = away * away + ring * ring - 2 * away * ring * std::cos((body.angle - entry) * kRadians);
    return apart < (radius + body.radius) * (radius + body.radius);
  });
}

void YVRun::Land(int lane) {
  const auto& path = level->Lanes[lane];
  const double entry = KKQueues::EntryDegrees(path.Side), radius = YVDifficulty::LaneRadius(*level, lane);
  const double rate = std::max(1.0, std::abs(RateOf(*level, path.Ring, clock)));
  for (const Body& body : rings[path.Ring])
    edge = std::min(edge, std::abs(std::remainder(body.angle - entry, 360)) / rate);
  rings[path.Ring].push_back({entry, radius});
  ++landed[lane];
  ++landings;
}

bool YVRun::Step(bool held) {
  started = started || held;
  clock += kFrame;
  bool clear = true;
  for (int i = 0; started && i < int(groups.size()); ++i) {
    const double target = YVFlow::Target(*level, held && (!level->Choose || i == hold_ring));
    const auto crept = YVFlow::Step(groups[i].speed, target, kFrame, YVFlow::RiseOf(*level), YVFlow::FallOf(*level));
    groups[i] = {crept.speed, groups[i].distance + crept.distance};
  }
  for (int lane = 0; started && lane < level->LaneCount(); ++lane) {
    const double u = groups[YVBoard::GroupOf(*level, lane)].distance;
    while (landed[lane] < level->CountOf(lane) && u + kRounding >= YVBoard::ArriveU(*level, lane, landed[lane], gap)) {
      clear = clear && !Touches(lane, 0);
      Land(lane);
    }
    if (landed[lane] >= level->CountOf(lane)) continue;
    const double s = YVBoard::StartS(*level, lane, landed[lane], gap) - u * level->PaceOf(lane);
    clear = clear && (s > gap || !Touches(lane, s));
  }
  for (int ring = 0; ring < int(rings.size()); ++ring) {
    const double turned = RateOf(*level, ring, clock) * kFrame;
    for (Body& body : rings[ring]) body.angle += turned;
  }
  return clear;
}

YVOutlook::YVOutlook(YVRun now, bool held) : held_(held) {
  hold = held;
  left = now.left();
  for (const auto& ring : now.level->Rings) turn = std::max(ahead_.empty() ? 0.0 : turn, 360.0 / ring.Speed);
  for (const auto& ring : now.rings) taken += int(ring.size());
  now.landings = 0;
  ahead_.push_back(now);
}

bool YVOutlook::Foreseen(std::size_t frame) const {
  while (!ended_ && ahead_.size() <= frame) {
    YVRun next = ahead_.back();
    ended_ = int(ahead_.size()) >= kAhead || next.left() == 0 || !next.Step(held_);
    if (!ended_) ahead_.push_back(std::move(next));
  }
  return frame < ahead_.size();
}

// What comes at once after the move must go well; later the finger can help again.
Outlook::Move YVOutlook::At(double seconds, int choice) const {
  const auto frame = static_cast<std::size_t>(std::max(0.0, seconds / kFrame));
  if (!Foreseen(frame)) return {.harm = ahead_.back().left() > 0, .edge = kWidestEdge};
  YVRun run = ahead_[frame];
  run.landings = 0;
  run.edge = kWidestEdge;
  if (!held_) run.hold_ring = choice;
  for (int i = 0; run.left() > 0 && i < kAfter; ++i)
    if (!run.Step(!held_)) return {.harm = true, .edge = 0};
  return {.harm = false, .edge = run.edge};
}

}  // namespace QV::Policy
