#include "game/mechanics/thread/rules/thread_run.h"

#include <algorithm>
#include <cmath>

namespace QV::Policy {
namespace {

constexpr double kFastest = 11;         // units per second
constexpr double kSubStep = 0.04;       // longest way between two tests
constexpr double kSpacing = 0.06;       // of the thread's points
constexpr double kThreadReach = 0.235;  // the player's radius and half of the thread's width
constexpr double kGrace = 0.6;          // newest length of thread that is not tested
constexpr double kRemembered = 3;       // seconds

double Squared(double dx, double dy) { return dx * dx + dy * dy; }

}  // namespace

ThreadRun ThreadRun::Begin(const ThreadLadder::Level& level) {
  ThreadRun run;
  run.X = level.StartX;
  run.Y = level.StartY;
  run.trail.push_back({{run.X, run.Y}});
  run.history.push_back({0, {run.X, run.Y}});
  return run;
}

ThreadRun::Event ThreadRun::Advance(const ThreadBoard& board, double t, double dt, double dx, double dy) {
  if (Finished) return Event::None;
  const double drag = std::sqrt(Squared(dx, dy)), most = kFastest * dt;
  if (drag > most) {
    dx *= most / drag;
    dy *= most / drag;
  }
  const Point from{X, Y}, to{std::clamp(X + dx, kLeft, kRight), std::clamp(Y + dy, kBottom, kTop)};
  const double now = t + dt;
  const int steps = std::max(1, int(std::ceil(std::sqrt(Squared(to.x - from.x, to.y - from.y)) / kSubStep)));
  for (int i = 1; i <= steps; ++i) {
    const Point at{from.x + (to.x - from.x) * i / steps, from.y + (to.y - from.y) * i / steps};
    const auto touch = Touches(board, now, at.x, at.y);
    X = at.x;
    Y = at.y;
    if (touch) {
      HitPart = touch.part;
      HitItem = touch.item;
      HitX = touch.at.x;
      HitY = touch.at.y;
      Record(now);
      return Event::Hit;
    }
    Lay(at, now);
    if (Goal >= board.Goals()) continue;
    const Point goal = board.Goal(Goal, now);
    if (Squared(X - goal.x, Y - goal.y) >= kGoalReach * kGoalReach) continue;
    ++Goal;
    Record(now);
    Finished = Goal >= board.Goals();
    return Finished ? Event::Finished : Event::Arrived;
  }
  Record(now);
  return Event::None;
}

ThreadBoard::Touch ThreadRun::Touches(const ThreadBoard& board, double t, double x, double y) const {
  if (const auto peg = board.Touching(t, x, y)) return peg;
  return board.Level.TrailWall ? NearThread(x, y) : ThreadBoard::Touch{};
}

ThreadBoard::Touch ThreadRun::NearThread(double x, double y) const {
  const double tested = Laid() - kGrace;
  for (std::size_t i = 1; i < trail.size() && trail[i].length <= tested; ++i) {
    const Point a = trail[i - 1].at, b = trail[i].at;
    const double length = Squared(b.x - a.x, b.y - a.y);
    const double along =
        length > 0 ? std::clamp(((x - a.x) * (b.x - a.x) + (y - a.y) * (b.y - a.y)) / length, 0.0, 1.0) : 0;
    const Point nearest{a.x + (b.x - a.x) * along, a.y + (b.y - a.y) * along};
    if (Squared(x - nearest.x, y - nearest.y) < kThreadReach * kThreadReach) return {HitThread, -1, nearest};
  }
  return {};
}

void ThreadRun::Lay(Point at, double t) {
  const double apart = std::sqrt(Squared(at.x - trail.back().at.x, at.y - trail.back().at.y));
  if (apart >= kSpacing) trail.push_back({at, t, Laid() + apart});
}

void ThreadRun::Record(double t) {
  history.push_back({t, {X, Y}});
  const auto kept =
      std::find_if(history.begin() + 1, history.end(), [=](const Moment& m) { return m.t >= t - kRemembered; });
  history.erase(history.begin(), kept - 1);
}

void ThreadRun::Rewind(double to) {
  while (history.size() > 1 && history.back().t > to) history.pop_back();
  X = history.back().at.x;
  Y = history.back().at.y;
  while (trail.size() > 1 && trail.back().t > to) trail.pop_back();
  Finished = false;
  HitPart = HitItem = -1;
}

}  // namespace QV::Policy
