#include "progress/rules/midnight.h"

#include <gtest/gtest.h>

#include "policy/rules/core_policy.h"

using namespace QV::Policy;

TEST(Midnight, ClimbsItsLadderAndThenLevelByLevel) {
  EXPECT_EQ(MidnightThunder::ParseLadder("1, 15 ,30"), (std::vector{1, 15, 30}));
  for (const char* text : {"", "1,15,30,x", "1,2,30", "1,15,15,30", "1,15,31", "2,15,30"})
    EXPECT_EQ(MidnightThunder::ParseLadder(text), std::nullopt) << text;

  const auto ladder = MidnightThunder::ParseLadder(CorePolicy().midnight_ladder);
  ASSERT_TRUE(ladder);
  for (const auto& [passed, next] : {std::pair{6, 8}, {15, 19}, {30, 31}, {45, 46}})
    EXPECT_EQ(MidnightThunder::NextLevel(&*ladder, passed), next);
  for (const auto& [current, previous] : {std::pair{19, 15}, {31, 30}, {40, 39}, {1, 0}})
    EXPECT_EQ(MidnightThunder::PreviousLevel(&*ladder, current), previous);
  for (const auto& [current, passed] : {std::pair{19, 11}, {31, 20}, {40, 29}, {0, 0}})
    EXPECT_EQ(MidnightThunder::LevelsPassed(&*ladder, current), passed);
  EXPECT_EQ(MidnightThunder::LevelsPassed(nullptr, 19), 18);
}

TEST(Midnight, RunsForItsArmOrWhenForced) {
  EXPECT_TRUE(MidnightThunder::On(nullptr, "thunder", false, true, "off", false));
  EXPECT_FALSE(MidnightThunder::On(nullptr, "thunder", false, true, "off", true));
  EXPECT_TRUE(MidnightThunder::On(nullptr, "", false, true, "on", true));
  EXPECT_FALSE(MidnightThunder::On(nullptr, "", false, false, "on", true));
  EXPECT_FALSE(MidnightThunder::On(nullptr, "thunder", true, true, "", false));
  EXPECT_TRUE(MidnightThunder::FreeSkipDue(80, 80, 12, 0));
  EXPECT_FALSE(MidnightThunder::FreeSkipDue(80, 80, 12, 12));
  EXPECT_FALSE(MidnightThunder::FreeSkipDue(0, 500, 12, 0));
}
