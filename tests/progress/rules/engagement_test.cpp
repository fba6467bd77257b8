#include "progress/rules/engagement.h"

#include <gtest/gtest.h>

#include <regex>

#include "policy/rules/retention_policies.h"
#include "progress/rules/launch_cards.h"
#include "progress/rules/stats_card.h"
#include "progress/rules/streak_rewards.h"
#include "progress/rules/week_goal.h"

namespace QV::Policy {
namespace {

TEST(LaunchCards, OnlyTheStreakCardDisplacesAnother) {
  for (int holder = 0; holder <= 9; ++holder)
    for (int card = 0; card <= 9; ++card)
      EXPECT_EQ(LaunchCards::MayShow(holder, card), card != 0 && (holder == 0 || (card == 1 && holder != 1)));
  EXPECT_EQ(LaunchCards::NameFor(9), "promo");
  EXPECT_EQ(LaunchCards::NameFor(10), "");
}

TEST(StreakReward, ComesOnMilestoneDays) {
  EXPECT_EQ(StreakReward::XpMultiplierForDay(21), 12);
  EXPECT_EQ(StreakReward::XpMultiplierForDay(22), 0);
  EXPECT_EQ(StreakReward::KindForDay(7, false), "cosmetic");
  EXPECT_EQ(StreakReward::KindForDay(7, true), "skip");
  EXPECT_EQ(StreakReward::KindForDay(21, true), "xp_only");
}

TEST(StreakTarget, SaysWhatComesNext) {
  const StreakPolicy policy;
  const std::pair<int, const char*> labels[] = {{1, "Your Stats"},     {3, "3 day streak"},  {6, "Reward in 1d"},
                                                {10, "10 day streak"}, {11, "Reward in 3d"}, {150, "Streak 150"}};
  for (const auto& [days, label] : labels) EXPECT_EQ(StreakTarget::NavLabelFor(&policy, days, false), label);
  EXPECT_EQ(StreakTarget::TargetFor(&policy, 6, false), "zoom");
  EXPECT_EQ(StreakTarget::TargetFor(&policy, 150, false), "none");

  StreakPolicy remote;
  remote.milestone_days = {5, 10, 40};
  EXPECT_EQ(StreakTarget::TargetFor(&remote, 2, true), "none") << "these days bring points alone";
  remote.milestone_days = {5, 14, 40};
  EXPECT_EQ(StreakTarget::TargetFor(&remote, 2, true), "milestone");
  EXPECT_EQ(StreakTarget::DaysRemaining(&remote, 2, true), 12);
}

TEST(WeekGoal, FollowsThePlayersPace) {
  EXPECT_EQ(WeekGoal::For(true, 3, 20, 12, 0).Target, 36);
  EXPECT_EQ(WeekGoal::For(true, 3, 20, 2, 0).Target, 24);
  EXPECT_EQ(WeekGoal::For(true, 7, 20, 2, 0).Target, 23);
  EXPECT_EQ(WeekGoal::For(true, 8, 20, 0, 10).Target, 3);
  EXPECT_EQ(WeekGoal::For(true, 8, 20, 0, 200).Target, 20);
  EXPECT_EQ(WeekGoal::For(true, 1, 20, 9, 9).Basis, "too_early");

  const WeekGoal::Goal goal{WeekGoal::Kind::ClearCount, 5, 0, "tenured"};
  EXPECT_EQ(WeekGoal::BadgeFor(goal, WeekGoal::ProgressFor(goal, 40, 47)), "WEEK +2");
  EXPECT_EQ(WeekGoal::BadgeFor(goal, 4), "WEEK 4/5");
  EXPECT_FALSE(WeekGoal::IsMet({}, 10));
}

TEST(WeekGoal, StartsOnMonday) {
  EXPECT_EQ(WeekGoal::WeekStartDayFor(0), -3);
  const int monday = WeekGoal::WeekStartDayFor(20000);
  EXPECT_EQ(WeekGoal::WeekStartDayFor(monday + 6), monday);
  EXPECT_FALSE(WeekGoal::WindowIsOver(monday, monday + 6));
  EXPECT_TRUE(WeekGoal::WindowIsOver(monday, monday + 7));
  EXPECT_TRUE(WeekGoal::WindowIsOver(0, monday));
}

TEST(WeeklyRecap, ShowsOnlyAWeekWithSomethingInIt) {
  EXPECT_EQ(WeeklyRecap::For(true, 7, 0, 0, 14).Reason, "shown");
  EXPECT_EQ(WeeklyRecap::For(true, 7, 0, -1, 15).Reason, "empty_week");
  EXPECT_EQ(WeeklyRecap::For(true, 6, 9, 1, 0).Reason, "too_new");
  EXPECT_FALSE(WeeklyRecap::For(false, 7, 9, 1, 0).Show);
  EXPECT_EQ(WeeklyRecap::MedalsCrossed(std::vector{15, 30}, 14, 30), 2);
  EXPECT_EQ(WeeklyRecap::MedalsCrossed(std::vector{15, 30}, 15, 29), 0);
}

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

TEST(StatsCard, ShowsOnlyWhatThereIs) {
  const auto shown = [](const StatsCard::Facts& facts) {
    const std::string rows = std::regex_replace(StatsCard::Compose(facts), std::regex("<pos=[^>]*>"), ": ");
    return std::regex_replace(rows, std::regex("<[^>]*>"), "");
  };
  EXPECT_EQ(shown({}), "PROGRESS\nLevels passed: 0");
  EXPECT_EQ(shown({.RewardTarget = "skip",
                   .RewardDays = 1,
                   .NextMedalLevel = 30,
                   .LevelsPassed = 20,
                   .DotsShot = 3,
                   .DotsLanded = 2,
                   .DaysPlayed = 12345,
                   .StartedOn = ""}),
            "NEXT UP\nFree skip: in 1 day\nNext medal: level 30\n\n"
            "PROGRESS\nLevels passed: 20\nAccuracy: 66.7%\nDots shot: 3\nDots landed: 2\n\n"
            "STREAK\nDays played: 12,345");
}

}  // namespace
}  // namespace QV::Policy
