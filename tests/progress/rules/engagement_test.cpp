#include "progress/rules/engagement.h"

#include <gtest/gtest.h>

namespace QV::Policy {
namespace {

TEST(PlayGamesIds, AwardsWhatIsMissingInOrder) {
  EXPECT_EQ(PlayGamesIds::AchievementAt(12), "");
  EXPECT_EQ(PlayGamesIds::FirstMissing(27, [](auto) { return false; }), "jj2_achievement_10");
  const auto up_to_20 = [](std::string_view id) { return id <= "jj2_achievement_20"; };
  EXPECT_EQ(PlayGamesIds::FirstMissing(27, up_to_20), "jj2_achievement_25");
  EXPECT_EQ(PlayGamesIds::FirstMissing(24, up_to_20), "");
}

TEST(RateRoute, OpensTheStoreSoonAfterASheet) {
  const DateTime today = DateTime::Of(2024, 3, 5, 8);
  EXPECT_EQ(RateRoute::DaysSince("06_03_2024", today), 0);
  EXPECT_EQ(RateRoute::DaysSince("28_02_2024", today), 6);
  EXPECT_EQ(RateRoute::DaysSince("2024-03-05", today), -1);
  EXPECT_TRUE(RateRoute::Android(nullptr, true, 30));
  EXPECT_FALSE(RateRoute::Android(nullptr, true, 31));
  EXPECT_FALSE(RateRoute::Android(nullptr, true, -1));
  EXPECT_FALSE(RateRoute::Android(nullptr, false, 1));
}

TEST(StoryAge, GrowsWithTheGame) {
  EXPECT_EQ(StoryAge::MonthsSinceRelease(DateTime::Of(2014, 8, 1)), 0);
  EXPECT_EQ(StoryAge::MonthsSinceRelease(DateTime::Of(2015, 9, 1)), 13);
  EXPECT_EQ(StoryAge::WithOpening("Founded by us. Then more.", 13), StoryAge::Opening(13) + " Then more.");
  EXPECT_TRUE(StoryAge::Opening(13).ends_with(" 2 years ago."));
  EXPECT_EQ(StoryAge::WithOpening("Created by us", 13), "Created by us");
}

TEST(SmallRules, AskAtTheRightMoment) {
  EXPECT_FALSE(ComebackCard::ShouldShow(true, nullptr, 2, 30, false));
  EXPECT_TRUE(ComebackCard::ShouldShow(true, nullptr, 3, 7, false));
  EXPECT_FALSE(ComebackCard::ShouldShow(true, nullptr, 3, 6, false));
  EXPECT_TRUE(AnnounceMilestones::RungDue(251, 250, 500, false));
  EXPECT_FALSE(AnnounceMilestones::RungDue(501, 250, 500, false));
  EXPECT_GT(LegendArchive::LevelForPastDay(19970, 20000, 500), 0);
  EXPECT_EQ(LegendArchive::LevelForPastDay(19969, 20000, 500), 0);
  EXPECT_EQ(LegendArchive::LevelForPastDay(20001, 20000, 500), 0);
  EXPECT_TRUE(EarlyMilestone::AskIsEligible(15, false, "denied"));
  EXPECT_FALSE(EarlyMilestone::AskIsEligible(15, false, ""));
}

}  // namespace
}  // namespace QV::Policy
