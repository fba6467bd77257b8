#include <gtest/gtest.h>

#include <cmath>

#include "game/mechanics/yv/rules/yv_board.h"
#include "game/mechanics/yv/rules/yv_outlook.h"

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

// The first level with ring dots: whoever holds on meets them, whenever the hold begins.
TEST(YVTable, TeachesToLetGo) {
  const auto level = YVLadder::For(3);
  YVRun board;
  board.level = std::make_shared<YVSettled>(level, WWBoard::GapFor(level.Ww()));
  board.groups.resize(1);
  board.landed.resize(1);
  auto& ring = board.rings.emplace_back();
  for (const float angle : level.Rings[0].Blanks) ring.push_back({angle, YVDifficulty::LaneRadius(level, 0)});
  for (double turned = 0; turned < 360; turned += level.Rings[0].Speed * kFrame, board.Step(false)) {
    YVRun held = board;
    bool clear = true;
    while (clear && held.left() > 0) clear = held.Step(true);
    EXPECT_FALSE(clear) << "held from " << turned << " degrees on";
  }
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
