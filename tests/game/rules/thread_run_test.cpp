// A thread level's board in motion, and an attempt at it.
#include "game/mechanics/thread/rules/thread_run.h"

#include <gtest/gtest.h>

#include <cmath>

#include "game/mechanics/thread/rules/thread_framing.h"

namespace QV::Policy {
namespace {

using L = ThreadLadder;
using RunEvent = ThreadRun::Event;

constexpr double kDragStep = 1 / 240.0;

ThreadLadder::Level MadeOf(std::vector<L::Part> parts) {
  ThreadLadder::Level level;
  level.TrailWall = true;
  level.Parts = std::move(parts);
  return level;
}

class ThreadPlay : public testing::Test {
 protected:
  void Begin(std::vector<L::Part> parts) {
    board.emplace(MadeOf(std::move(parts)));
    run = ThreadRun::Begin(board->Level);
    t = 0;
  }
  // Until something happens or the way is done.
  RunEvent Drag(double x, double y) {
    const double step = 0.02, length = std::hypot(x, y);
    for (double done = 0; done < length; done += step, t += kDragStep)
      if (const RunEvent event = run.Advance(*board, t, kDragStep, x / length * step, y / length * step);
          event != RunEvent::None)
        return event;
    return RunEvent::None;
  }
  std::optional<ThreadBoard> board;
  ThreadRun run;
  double t = 0;
};

TEST(ThreadBoard, MovesItsParts) {
  const ThreadBoard board(MadeOf({L::Slider(1, 0, 0.5, 0, 4), L::Orbit(0, 0, 1, 3, 180, 90, 0, 0.2, 4),
                                  L::Spoke(0, 0, 0, 2, 0.5, 90), L::Blink(0, 3, 1, 0.5, 0.25), L::Goal(0, 2)}));
  const auto near = [](ThreadBoard::Point a, double x, double y) { return std::hypot(a.x - x, a.y - y) < 1e-9; };
  EXPECT_TRUE(near(board.Peg(0, 0, 1), 1.5, 0));
  EXPECT_TRUE(near(board.Peg(1, 1, 0), 0, 1)) << "90 degrees from the first";
  EXPECT_TRUE(near(board.Peg(1, 0, 1), 0, 1.2)) << "a quarter turn, at full breath";
  EXPECT_TRUE(near(board.Peg(2, 1, 1), 0, 0.5));
  EXPECT_TRUE(board.IsStill(2, 0) && !board.IsStill(2, 1));
  for (const auto& [at, solid] : {std::pair(0.0, true), {0.2, true}, {0.3, false}, {0.7, false}, {0.8, true}})
    EXPECT_EQ(board.Solid(3, 0, at), solid) << at;
  EXPECT_FALSE(board.Touching(0, 0, 2)) << "a goal is no obstacle";
  EXPECT_FALSE(board.Touching(0, 0, 3.3801));
  EXPECT_EQ(board.Touching(0, 0, 3.3799).part, 3);
}

TEST_F(ThreadPlay, IsNoFasterThanItsLimitAndSlidesAlongTheEdge) {
  Begin({});
  run.Advance(*board, 0, kDragStep, 0.3, 0.4);
  EXPECT_NEAR(std::hypot(run.X, run.Y), 11 * kDragStep, 1e-12);
  for (int i = 0; i < 100; ++i) run.Advance(*board, 0, kDragStep, 0.03, 0.001);
  EXPECT_EQ(run.X, 2.04);
  EXPECT_GT(run.Y, 0.1);
}

TEST_F(ThreadPlay, ReachesItsGoalsInOrder) {
  Begin({L::Goal(1, 0), L::Goal(1.5, 0)});
  EXPECT_EQ(Drag(2, 0), RunEvent::Arrived);
  EXPECT_NEAR(run.X, 0.56, 0.02);
  EXPECT_EQ(Drag(2, 0), RunEvent::Finished);
  const double rest = run.X;
  EXPECT_EQ(Drag(-1, 0), RunEvent::None);
  EXPECT_EQ(run.X, rest);
}

TEST_F(ThreadPlay, IsCaughtByWhatComesWhileItRests) {
  Begin({L::Slider(0.9, 0, 0.9, 0, 2, 0)});
  RunEvent event = RunEvent::None;
  for (; t < 2 && event == RunEvent::None; t += kDragStep) event = run.Advance(*board, t, kDragStep, 0, 0);
  EXPECT_EQ(event, RunEvent::Hit);
  EXPECT_EQ(run.HitPart, 0);
}

TEST_F(ThreadPlay, NeverCrossesItsThread) {
  Begin({L::Goal(2, 2.6)});
  EXPECT_EQ(Drag(0, -1.5), RunEvent::None);
  EXPECT_EQ(Drag(0.7, 0), RunEvent::None);
  EXPECT_EQ(Drag(0, 0.8), RunEvent::None);
  EXPECT_EQ(Drag(-1, 0), RunEvent::Hit);
  EXPECT_EQ(run.HitPart, ThreadRun::HitThread);
  EXPECT_NEAR(run.HitX, 0, 1e-9);
  // Back by a second: the thread of that second is gone, and the way is free again.
  const double before = run.Laid();
  run.Rewind(t - 0.3);
  EXPECT_LT(run.Laid(), before - 0.5);
  EXPECT_EQ(run.HitPart, -1);
  EXPECT_EQ(Drag(0.3, 0), RunEvent::None);
  run.Rewind(0);
  EXPECT_EQ(run.TrailCount(), 1);
  EXPECT_EQ(run.Y, 0);
}

TEST(ThreadFraming, ShowsTheWholeBoxBetweenWhatCoversTheScreen) {
  const struct {
    double aspect, bottom, top, least, half, centre;
  } cases[] = {
      {0.5, 0, 0, 0, 5.04, -0.75},      {0.5, 0.12, 0.173, 5.1, 5.5446, -0.4561},  {0.75, 0.2, 0.1, 0, 5.6, -1.31},
      {0.5, 0.45, 0.45, 0, 9.8, -0.75}, {0.5, std::nan(""), 9, 0, 7.1273, 2.4573}, {0.005, 0, 0, 0, 3.92, -0.75},
      {0.5, 0, 0, 7, 7, -0.75}};
  for (const auto& c : cases) {
    const auto fit = ThreadFraming::Fit(c.aspect, c.bottom, c.top, c.least);
    EXPECT_NEAR(fit.halfHeight, c.half, 1e-3);
    EXPECT_NEAR(fit.centreY, c.centre, 1e-3);
  }
}

}  // namespace
}  // namespace QV::Policy
