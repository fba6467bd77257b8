/*
 * Checks the weekly goal, the days its week covers and the weekly recap, all from plain numbers
 * passed in, without a clock.
 */
#include "progress/rules/week_goal.h"

#include <gtest/gtest.h>

namespace QV::Policy {
namespace {

TEST(WeekGoal, FollowsThePlayersPace) {
  EXPECT_EQ(WeekGoal::For(true, 3, 20, 12, 0).Target, 36);
  EXPECT_EQ(WeekGoal::For(true, 3, 20, 2, 0).Target, 24);
  EXPECT_EQ(WeekGoal::For(true, 7, 20, 2, 0).Target, 23);
  EXPECT_EQ(WeekGoal::For(true, 8, 20, 0, 10).Target, 3);
  EXPECT_EQ(WeekGoal::For(true, 8, 20, 0, 200).Target, 20);
  EXPECT_EQ(WeekGoal::For(true, 1, 20, 9, 9).Basis, "too_early");

  const WeekGoal::Goal goal{WeekGoal::Kind::ClearCount, 5, 0, "tenured"};
  // 47 less 40 is 7 clears, 2 over the target of 5; below the target the badge shows both numbers.
  EXPECT_EQ(WeekGoal::BadgeFor(goal, WeekGoal::ProgressFor(goal, 40, 47)), "WEEK +2");
  EXPECT_EQ(WeekGoal::BadgeFor(goal, 4), "WEEK 4/5");
  EXPECT_FALSE(WeekGoal::IsMet({}, 10));
}

TEST(WeekGoal, StartsOnMonday) {
  // Day 0 is 1 January 1970, a Thursday, so its Monday is -3 and the result must be allowed to go
  // below 0.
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
  // The lower end does not count but the upper does: 14 to 30 crosses both medals, 15 to 29
  // neither.
  EXPECT_EQ(WeeklyRecap::MedalsCrossed(std::vector{15, 30}, 14, 30), 2);
  EXPECT_EQ(WeeklyRecap::MedalsCrossed(std::vector{15, 30}, 15, 29), 0);
}

}  // namespace
}  // namespace QV::Policy
