#include <gtest/gtest.h>

#include <cmath>

#include "game/mechanics/yv/rules/yv_board.h"

namespace QV::Policy {
namespace {

TEST(YVTable, LanesKeepClearAtTheSpacingOfTheirLevel) {
  int milestones = 0;
  ASSERT_EQ(YVLadder::Table().size(), 300u);
  for (const auto& level : YVLadder::Table()) {
    EXPECT_TRUE(YVBoard::LinesClear(level, level.Spacing)) << level.Number;
    milestones += level.CardIsMilestone;
  }
  EXPECT_EQ(milestones, 9);
  EXPECT_NEAR(YVLadder::For(6).Spacing, 1.4172, 1e-4);
  EXPECT_NEAR(YVLadder::For(99).Spacing, 0.6043, 1e-4);
  EXPECT_EQ(YVLadder::For(121).Mechanics, "brake ring_dots");
  EXPECT_EQ(YVLadder::For(300).Mechanics, "two side alternate");
}

TEST(YVFlow, GathersAndLosesSpeedAlikeAtEveryFrameRate) {
  const auto once = YVFlow::Step(0, 3.6, 0.8, 0.8, 1);
  EXPECT_NEAR(once.speed, 3.6 * (1 - std::exp(-1)), 1e-9);
  YVFlow::Crept many;
  for (int i = 0; i < 80; ++i) {
    const auto step = YVFlow::Step(many.speed, 3.6, 0.01, 0.8, 1);
    many = {step.speed, many.distance + step.distance};
  }
  EXPECT_NEAR(many.distance, once.distance, 1e-9);
  EXPECT_EQ(YVFlow::Step(2, 0.3, 0, 0.8, 1).distance, 0);
}

}  // namespace
}  // namespace QV::Policy
