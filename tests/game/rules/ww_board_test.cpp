#include "game/mechanics/ww/rules/ww_board.h"

#include <gtest/gtest.h>

#include <cmath>

namespace QV::Policy {
namespace {

using WWL = WWLadder;

WWLadder::Level Board(std::vector<WWLadder::Ring> rings, std::vector<WWLadder::Feed> feeds) {
  WWLadder::Level level;
  level.Number = 9;
  level.Board = "stack";
  level.Rings = std::move(rings);
  level.Feeds = std::move(feeds);
  level.ShotTime = 0.1f;
  return level;
}

TEST(WWLadder, TagsTellWhatALevelUses) {
  auto level = Board({WWL::C(0, 0, 1, 50, true), WWL::C(0, -3, 1, 50, true)}, {WWL::Q(0, 0, 1), WWL::Q(1, 2, 1)});
  EXPECT_EQ(WWLadder::Tags(level), "");
  level.Board = "pair";
  EXPECT_EQ(WWLadder::Tags(level), "side");
  level.Board = "stack_big";
  level.Rings[1].Clockwise = false;
  level.TimeLimit = 30;
  EXPECT_EQ(WWLadder::Tags(level), "counter clock");
  auto one = Board({WWL::C(0, 0, 1, 50)}, {WWL::Q(0, 0, 3), WWL::Q(0, 2, 4)});
  one.Choose = true;
  one.Size = 1.3f;
  EXPECT_EQ(WWLadder::Tags(one), "one_circle choose more_feeds uneven big");
}

TEST(WWBoard, AChosenRingFiresAllItsQueues) {
  const auto level =
      Board({WWL::C(0, 0, 1, 50), WWL::C(0, -3, 1, 50)}, {WWL::Q(0, 0, 2), WWL::Q(1, 2, 2), WWL::Q(0, 2, 1)});
  EXPECT_EQ(WWBoard::RingVolley(level, 0, {}), (std::vector{0, 2}));
  EXPECT_EQ(WWBoard::RingVolley(level, 0, std::vector{1, 0, 1}), (std::vector{0}));
  EXPECT_TRUE(WWBoard::RingVolley(level, 1, std::vector{0, 2}).empty());
}

TEST(WWBoard, QueuesStandClearOfEveryRing) {
  auto level = Board({WWL::C(0, 0, 1, 50), WWL::C(0, -3, 1, 50)}, {WWL::Q(0, 0, 3, 3)});
  EXPECT_FLOAT_EQ(WWBoard::GapFor(level), 0.475f);
  EXPECT_NEAR(WWDifficulty::LargestOnRing(level, 1), 0.1495, 1e-6);  // bare
  const auto third = WWBoard::SlotPosition(level, 0, 2, 0.475f), entry = WWBoard::Entry(level, 0);
  EXPECT_NEAR(third.x, 0.9, 1e-6);
  EXPECT_NEAR(third.y, -1.475, 1e-6);
  EXPECT_EQ(entry.y, -1);
  level.Feeds[0].Size = 1.5f;
  EXPECT_NEAR(WWBoard::GapFor(level), 0.5285, 1e-5);
  level.Rings[1] = WWL::C(0, -3, 1, 50, true, {10, 90}, {2});
  level.PulseEvery = 1;
  EXPECT_NEAR(WWDifficulty::LargestOnRing(level, 1), 0.1495 * 2 * 1.4, 1e-5);
}

TEST(WWBoard, ATouchMeansTheNearestRing) {
  const double x[] = {0, 4}, y[] = {0, 0}, small_and_large[] = {1, 3}, equal[] = {1, 1};
  EXPECT_EQ(WWBoard::Area(2, 0, x, y, equal), 0);  // in the middle the lower number wins
  EXPECT_EQ(WWBoard::Area(0.9, 0, x, y, small_and_large), 0);
  EXPECT_EQ(WWBoard::Area(2, 0, x, y, small_and_large), 1);  // inside a large one
  EXPECT_EQ(WWBoard::Area(0, 0, {}, {}, {}), -1);
}

TEST(WWBoard, FitsBetweenLogosAndEdge) {
  const auto level =
      Board({WWL::C(0, 0, 1.2f, 50), WWL::C(0, -3.75f, 1.2f, 50)}, {WWL::Q(0, 0, 4, 1), WWL::Q(1, 2, 4, 3)});
  const auto bounds = WWBoard::Bounds(level);
  EXPECT_NEAR(bounds.yMax, 1.3495, 1e-5);
  EXPECT_NEAR(bounds.xMax, 1.3495, 1e-5);
  const auto place = WWBoard::Placement(level);
  const float size = WWBoard::FitSize(level, 1, 0.462f);
  EXPECT_LE(bounds.xMax + place.x, size * 0.462 - 0.0599);
  const float tall = WWBoard::FitSize(level, 1, 10);  // height alone decides, and leaves the same above and below
  EXPECT_NEAR(bounds.yMax + place.y, 0.74 * tall - 0.06, 1e-5);
  EXPECT_NEAR(bounds.yMin + place.y, -0.8 * tall + 0.06, 1e-5);
  EXPECT_EQ(WWBoard::FitSize(level, 7, 0), 7);
  EXPECT_EQ(WWBoard::FitSize(level, 70, 0.5f), 70);
  const auto none = WWBoard::Bounds(WWLadder::Level{});
  EXPECT_TRUE(none.xMin == 0 && none.yMax == 0);
}

TEST(WWBoard, HubsGrowWithTheirRing) {
  for (auto [radius, scale] : {std::pair{0.8f, 0.225f}, {1.6f, 0.45f}, {2.4f, 0.45f}, {0, 0.45f}, {-1, 0.45f}})
    EXPECT_FLOAT_EQ(WWBoard::DiscScale(radius), scale) << radius;
  EXPECT_NEAR(WWBoard::DiscRadius(1.6f), 0.675, 1e-6);
}

TEST(WWBoard, MeasuresSegments) {
  const WWBoard::Segment across{0, 0, 1, 0}, up{0.5, -1, 0.5, 1}, corner{1, 0, 1, 1}, beside{0, 0.5, 1, 0.5};
  EXPECT_TRUE(WWBoard::Cross(across, up));
  EXPECT_FALSE(WWBoard::Cross(across, corner));
  EXPECT_EQ(WWBoard::SegmentSegment(across, up), 0);
  EXPECT_EQ(WWBoard::SegmentSegment(across, corner), 0);
  EXPECT_EQ(WWBoard::SegmentSegment(across, beside), 0.5);
  EXPECT_NEAR(WWBoard::PointSegment(2, 1, across), std::sqrt(2), 1e-12);
  EXPECT_EQ(WWBoard::PointSegment(3, 4, {0, 0, 0, 0}), 5);
}

}  // namespace
}  // namespace QV::Policy
