#include "progress/rules/phoenix.h"

#include <gtest/gtest.h>

#include "policy/rules/core_policy.h"

namespace QV::Policy {
namespace {

TEST(Phoenix, NumbersTheClimbAnew) {
  EXPECT_TRUE(MidnightThunder::ValidLadder(DerozedArodiv::Ladder()));
  const std::pair<int, int> shown[] = {{1, 1},   {5, 4},   {12, 7},   {15, 8}, {30, 15},
                                       {31, 16}, {32, 17}, {100, 85}, {0, 0},  {-3, -3}};
  for (const auto& [level, number] : shown) EXPECT_EQ(DerozedArodiv::DisplayLevel(level), number) << level;
  EXPECT_EQ(DerozedArodiv::DisplayText("LEVEL 12 - TAP TO SHOOT"), "LEVEL 7 - TAP TO SHOOT");
  for (const char* other : {"Level 12", "LEVEL X", "LEVEL ", "", "LEVEL -2"})
    EXPECT_EQ(DerozedArodiv::DisplayText(other), other);
}

TEST(Phoenix, ListsItsSteps) {
  EXPECT_EQ(DerozedArodiv::Sets(5), (DerozedArodiv::Step{5}));
  EXPECT_EQ(DerozedArodiv::Sets(19), (DerozedArodiv::Step{71, 7, -1, 60, true}));
  EXPECT_EQ(DerozedArodiv::Sets(28), (DerozedArodiv::Step{28, 13, 5, 65, true}));
  EXPECT_FALSE(DerozedArodiv::Sets(36).set);
}

TEST(Phoenix, SendsThePlayerToRestAtTheWall) {
  const auto due = [](int level, int fails) {
    return DerozedArodiv::RestCardDue(nullptr, true, level, fails, true, false);
  };
  EXPECT_FALSE(due(31, 19));
  EXPECT_TRUE(due(31, 20));
  EXPECT_FALSE(due(32, 99));
  CorePolicy never;
  never.phoenix_rest_fails = 0;
  EXPECT_FALSE(DerozedArodiv::RestCardDue(&never, true, 31, 99, true, false));
}

TEST(Phoenix, RunsOnlyInTheSimpleMode) {
  CorePolicy core;
  EXPECT_FALSE(DerozedArodiv::On(&core, "phoenix", false, true, "on", true));  // ships switched off
  core.phoenix_enabled = true;
  EXPECT_TRUE(DerozedArodiv::On(&core, "phoenix", false, true, "on", false));
  EXPECT_FALSE(DerozedArodiv::On(&core, "phoenix", false, true, "off", true));
  EXPECT_FALSE(DerozedArodiv::On(&core, "", false, true, "", true));
  EXPECT_FALSE(DerozedArodiv::On(&core, "phoenix", false, false, "on", true));
  EXPECT_FALSE(DerozedArodiv::On(&core, "phoenix", true, true, "on", true));
}

}  // namespace
}  // namespace QV::Policy
