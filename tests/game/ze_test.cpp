// The maze of rotors, as it is played.
#include <gtest/gtest.h>

#include "core/preferences.h"
#include "game/mechanics/ze/ze_mechanic.h"
#include "tests/game/table.h"
#include "tests/player/player.h"

namespace QV {
namespace {

using Policy::ZELadder, Policy::ZEMaze, Policy::ZEPlan;
using Touch = ZEMaze::Kind;

class Maze : public LevelTable {
 protected:
  ZEMechanic& ze() { return Played<ZEMechanic>(); }
  ZEMaze::Touch Dash_Now() { return ZEMaze::Dash(ze().ze_level, ze().ze_at, ze().ze_clock); }
  void Wait_For(Touch kind) {
    for (int frames = 0; frames < 1800 && !Failed() && Dash_Now().Kind != kind; ++frames) phone.Play(Phone::kFrame);
  }
};

TEST_F(Maze, ATapDashesToTheNextStopAndTheLastOnePasses) {
  Begin(Kind::ZE, 5);
  for (int stops = 5; stops > 0; --stops) {
    ASSERT_EQ(game().totalDots, stops);
    Wait_For(Touch::Arrive);
    Tap({642, 900});
    Tap({642, 900});  // on the way it counts for nothing
    phone.Play(3.2);
    ASSERT_FALSE(Failed());
  }
  EXPECT_TRUE(Passed());
  EXPECT_EQ(phone.state().dots_shot, 5);
  EXPECT_EQ(phone.state().dots_landed, 5);
}

TEST_F(Maze, TheHubAloneComesInTheColourOfTheMenusBall) {
  Begin(Kind::ZE, 5);
  engine::Colour& hub = game().centre_dot->find<engine::Sprite>()->colour;
  const engine::Colour ink = std::exchange(hub, engine::Colour{1, 0, 0});
  phone.Play(Phone::kFrame);
  EXPECT_EQ(ze().ze_player->find<engine::Sprite>()->colour, ink);
}

TEST_F(Maze, WhatADashMeetsFailsItWhereItWasForetold) {
  for (const auto kind : {Touch::Dot, Touch::Spoke}) {
    Begin(Kind::ZE, 61);
    while (ze().ze_at < 2) Tap({642, 900}), phone.Play(0.5);
    Wait_For(kind);
    ASSERT_EQ(Dash_Now().Kind, kind);
    const double due = ze().ze_clock + Dash_Now().Seconds;
    Tap({642, 900});
    phone.Play(1);
    EXPECT_TRUE(Failed());
    EXPECT_NEAR(ze().ze_clock, due, 0.04);
    EXPECT_FALSE(ze().Can_Retry());
  }
}

TEST_F(Maze, ARestInASpokesPathEnds) {
  Begin(Kind::ZE, 4);
  while (ze().ze_at < 3 && !Failed()) {
    Wait_For(Touch::Arrive);
    Tap({642, 900});
    phone.Play(0.7);
  }
  phone.Play(5);
  EXPECT_TRUE(Failed());
}

TEST(MazeRules, ARotorHaltsSwingsAndSurges) {
  ZELadder::Rotor rotor{.Radius = 1, .Speed = 90, .Spokes = {0}, .Run = 1, .Pause = 1, .Swing = true};
  EXPECT_DOUBLE_EQ(ZEMaze::Theta(rotor, 1.5), 90);
  EXPECT_DOUBLE_EQ(ZEMaze::RateAt(rotor, 1.5), 0);
  EXPECT_DOUBLE_EQ(ZEMaze::Theta(rotor, 3), 0);
  EXPECT_DOUBLE_EQ(ZEMaze::RateAt(rotor, 2.5), -90);
  rotor.Swing = false;
  EXPECT_DOUBLE_EQ(ZEMaze::Theta(rotor, 3), 180);
  rotor.Run = 0, rotor.Surge = 1.5f, rotor.SurgeP = 2;
  EXPECT_NEAR(ZEMaze::Theta(rotor, 2), 180, 1e-9);
  EXPECT_LT(ZEMaze::RateAt(rotor, 1), 0);
}

TEST(MazeRules, ChambersStackToOneRoomWithOneWall) {
  const auto level = ZELadder::For(1);
  EXPECT_EQ(level.Moves(), 5);
  EXPECT_FLOAT_EQ(level.Rooms.back().Y1, 7.4f);
  const auto outlines = ZEPlan::Outlines(level);
  ASSERT_EQ(outlines.size(), 1u);
  EXPECT_EQ(outlines[0].size(), 21u);
  EXPECT_TRUE(ZEPlan::Closed(outlines[0]));
  EXPECT_NEAR(ZEPlan::FitSize(level, 5.1f, 0.5625f, 0), 5.3714, 1e-4);
  EXPECT_NEAR(ZEPlan::Placement(level, 5.3714, 0).y, -4.2371, 1e-4);
  EXPECT_EQ(ZELadder::For(300).Moves(), 19);
  for (int n = 1; n <= ZELadder::kLevels; ++n) {
    const auto one = ZELadder::For(n);
    EXPECT_EQ(one.Number, n);
    EXPECT_EQ(ZEPlan::Outlines(one).size(), 1u) << n;  // each chamber begins where the one below it ended
  }
}

}  // namespace
}  // namespace QV
