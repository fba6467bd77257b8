#include "game/mechanics/ek/rules/ek_board.h"

#include <gtest/gtest.h>

#include "game/mechanics/ek/rules/ek_orbits.h"

namespace QV::Policy {
namespace {

using Level = EKLadder::Level;

Level Plain() { return EKLadder::Row({.n = 50, .orbits = {{1.6f}}, .feeds = {{270, 5}}, .speed = 40}); }

TEST(EKOrbits, AreEllipsesThatTurnWithTheBoard) {
  auto level = EKLadder::Row({.n = 50, .orbits = {{2, 0.5f, 30}}, .feeds = {{270, 1}}, .precess = 0.5f});
  for (const auto& [deg, radius] : {std::pair{50, 2.0}, {230, 2.0}, {140, 1.0}, {95, 1.264911}})
    EXPECT_NEAR(EKOrbits::RadiusAt(level, 0, deg, 40), radius, 1e-5) << deg;
  for (const float circle : {0.0f, 1.0f, 1.5f, -0.3f}) {
    level.Orbits[0].Flat = circle;
    EXPECT_DOUBLE_EQ(EKOrbits::RadiusAt(level, 0, 77, 40), 2) << circle;
  }
  EXPECT_ANY_THROW(EKOrbits::RadiusAt(level, 1, 0, 0));
  EXPECT_NEAR(EKOrbits::InnerMin({}), 1.8, 1e-6);
  EXPECT_EQ(EKOrbits::OuterMax({}), 0);
}

TEST(EKOrbits, AShotMeetsTheOneFurthestOut) {
  auto level = EKLadder::Row({.n = 50, .orbits = {{1.75f, 0.6f, 0}, {1.75f, 0.6f, 90}}, .feeds = {{270, 1}}});
  EXPECT_EQ(EKOrbits::TargetAt(level, 270, 0), 1);
  EXPECT_EQ(EKOrbits::TargetAt(level, 180, 0), 0);
  EXPECT_EQ(EKOrbits::TargetAt(level, 45, 0), 0);  // as far: the first
}

TEST(EKBoard, LeavesRoomAroundTheOrbits) {
  auto level = Plain();
  EXPECT_NEAR(EKBoard::Front(level), 2.075, 1e-6);
  EXPECT_NEAR(EKBoard::SlotPosition(level, 0, 2).y, -2.975, 1e-6);
  const BoardFit bounds = EKBoard::Bounds(level);
  EXPECT_NEAR(bounds.xMax, 1.7495, 1e-5);
  EXPECT_NEAR(bounds.yMin, -2.4495, 1e-5);
  EXPECT_NEAR(bounds.OffsetY(), 0.26586, 1e-5);
  EXPECT_NEAR(bounds.Size(5.1f, 0.3f), 6.0317, 1e-4);
  EXPECT_EQ(bounds.Size(5.1f, 0), 5.1f);
  level.Feeds[0].Lay = 90;  // the queue runs to the right
  EXPECT_NEAR(EKBoard::SlotPosition(level, 0, 1).x, 0.45, 1e-6);
  level.Orbits[0].Blanks = {0};
  level.Orbits[0].BlankSizes = {1.5f};
  level.PulseEvery = 2;
  EXPECT_NEAR(EKBoard::Front(level), 2.14345, 1e-5);
}

TEST(EKBoard, ATouchMeansTheNearestQueueThatHasDots) {
  const auto level = EKLadder::Row({.n = 50, .orbits = {{1.6f}}, .feeds = {{0, 1}, {90, 2}, {180, 1}}, .choose = true});
  EXPECT_EQ(EKBoard::Area(level, 1, 1, {}), 0);  // between two: the first
  EXPECT_EQ(EKBoard::Area(level, 2, 0.1, std::array{1, 0, 0}), 1);
  EXPECT_EQ(EKBoard::Area(level, 2, 0.1, std::array{1, 2, 1}), -1);
}

TEST(MotionSchedule, ChangesPaceTurnsBackAndHalts) {
  using Motion = MotionSchedule::Motion;
  const struct {
    Motion motion;
    double t, at;
  } cases[] = {{{.speed = -30}, 10, -300},
               {{.speed = -30}, 700, -21000},
               {{.speed = -30}, -5, 0},
               {{.speed = 40, .stop = 5}, 12, 400},
               {{.speed = 40, .stop = 5}, 16, 440},
               {{.speed = 40, .stop = 5}, 36016, 720440},  // ten hours later as well
               {{.speed = 60, .vary = 2, .every = 4, .surge = true}, 6, 600},
               {{.speed = 60, .vary = 2, .every = 4}, 6, 240},
               {{.speed = 60, .vary = 2, .every = 4, .varied_first = false}, 6, 300},
               {{.speed = 10, .alter = 6, .stop = 6}, 15, 0},
               {{.speed = 10, .vary = 2, .every = 700, .surge = true}, 10, 200}};
  for (const auto& one : cases) EXPECT_NEAR(MotionSchedule(one.motion).At(one.t), one.at, 1e-6) << one.at;
  Level level = Plain();
  level.AlterEvery = 0.5f;  // too short to be meant
  EXPECT_NEAR(EKDifficulty::Turning(level).At(20), 400, 1e-6);
}

}  // namespace
}  // namespace QV::Policy
