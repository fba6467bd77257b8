#include "game/mechanics/kk/rules/kk_queues.h"

#include <gtest/gtest.h>

namespace QV::Policy {
namespace {

KKLadder::Level Queued(int bottom, int left, int top, int right) {
  return KKLadder::Row({.n = 50, .bottom = bottom, .left = left, .top = top, .right = right});
}

TEST(KKLadder, SpecFillsWhatFollowsFromIt) {
  const auto plain = KKLadder::Row({.n = 2, .bottom = -1, .top = 2, .blankSizes = {1}});
  EXPECT_EQ(plain.Mechanics, "");
  EXPECT_EQ(plain.Layout, "none");
  EXPECT_EQ(plain.Pattern, "all");
  EXPECT_TRUE(plain.BlankSizes.empty());
  EXPECT_EQ(plain.Dots(), 2);
  EXPECT_EQ(plain.QueueCount(4), 0);
  const auto full = KKLadder::Row({.n = 9,
                                   .cw = true,
                                   .vary = 2,
                                   .clock = 9,
                                   .ring = 1.5,
                                   .sizes = {{1.3}, {}, {}, {}},
                                   .blanks = {10},
                                   .card = "LEVEL",
                                   .slots = {"o", "", "", ""}});
  EXPECT_EQ(full.Mechanics, "clockwise speed clock ring sizes ring_dots gaps");
  EXPECT_EQ(full.Layout, "even");
  EXPECT_TRUE(full.CardIsMilestone);
  EXPECT_FALSE(KKLadder::Row({.n = 9, .card = "NEW!", .teaches = "big"}).CardIsMilestone);
  EXPECT_FALSE(KKLadder::Row({.n = 1, .card = "TAP"}).CardIsMilestone);
}

TEST(KKQueues, AColumnFiresTogether) {
  auto level = Queued(2, 1, 0, 0);
  level.Slots = {"o.o", ".o", "", ""};
  const std::vector<int> bottom{0}, left{1};
  std::array<int, 4> fired{};
  for (const auto& sides : {bottom, left, bottom}) {
    EXPECT_EQ(level.Volleys().NextVolley(fired), sides);
    ++fired[sides[0]];
  }
  EXPECT_EQ(level.Volleys().NextColumn(fired), -1);
  EXPECT_TRUE(level.Volleys().NextVolley(fired).empty());
  EXPECT_EQ(Queued(1, 0, 1, 0).Volleys().NextVolley({}), (std::vector<int>{0, 2}));

  EXPECT_EQ(VolleyQueues::SlotIn("o.o", 2), 3);
  EXPECT_EQ(level.Volleys().SlotsBack(0, 1, std::array{1, 0, 0, 0}), 1);
  level.Choose = true;
  EXPECT_EQ(level.Volleys().SlotOf(0, 1), 1);
  EXPECT_EQ(level.Volleys().SlotsBack(0, 1, std::array{1, 0, 0, 0}), 0);
}

TEST(KKQueues, ATouchMeansTheSideOfItsTriangle) {
  const auto area = [](double x, double y) { return KKQueues::Area(x, y, 500, 1000, 1000, 2000); };
  EXPECT_EQ(area(500, 1000), 0);
  EXPECT_EQ(area(500, 1100), 2);
  EXPECT_EQ(area(100, 1000), 1);
  EXPECT_EQ(area(900, 1100), 3);
  EXPECT_EQ(area(600, 100), 0);
  EXPECT_EQ(area(0, 2000), 1);  // on the line to a corner the lower side wins
  EXPECT_EQ(area(1000, 0), 0);
  EXPECT_EQ(KKQueues::Area(10, 10, 0, 0, 0, 100), 0);
  const bool full[] = {true, true, false, true};
  EXPECT_EQ(KKQueues::Pick(1, full), 1);
  for (int none : {-1, 2, 4}) EXPECT_EQ(KKQueues::Pick(none, full), -1);
}

TEST(KKQueues, QueuesStandClearOfTheRing) {
  EXPECT_FLOAT_EQ(KKQueues::GapFor(Queued(1, 1, 1, 1)), 0.475f);
  EXPECT_FLOAT_EQ(KKQueues::Offset(0.475f, 2), 1.375f);
  auto big = Queued(1, 0, 0, 0);
  big.Size = 1.1f;
  big.QueueSizes[0] = {1.3f};
  EXPECT_NEAR(KKQueues::GapFor(big), 0.50757, 1e-5);
  big.BlankAngles = {10};
  big.PulseEvery = 1;
  EXPECT_NEAR(KKDifficulty::LargestRingRadius(big), 0.11 * 1.495 * 1.4, 1e-6);
  EXPECT_NEAR(KKDifficulty::LargestQueuedRadius(Queued(0, 0, 0, 0)), 0.1495, 1e-6);
}

TEST(KKQueues, TheCameraOnlyWidens) {
  const KKQueues::Room room{
      .Radius = 1.8f, .Gap = 0.5f, .DotRadius = 0.15f, .Sides = true, .Top = true, .Bottom = true};
  EXPECT_EQ(KKQueues::FitSize(5, 0, room), 5);
  EXPECT_EQ(KKQueues::FitSize(50, 0.5f, room), 50);
  EXPECT_NEAR(KKQueues::FitSize(1, 0.5f, room), 5.47, 1e-4);
  for (auto [from, to] : {std::pair{180, -180}, {-180, -180}, {190, -170}, {-190, 170}, {540, -180}})
    EXPECT_DOUBLE_EQ(KKQueues::Wrap(from), to) << from;
}

}  // namespace
}  // namespace QV::Policy
