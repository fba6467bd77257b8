/*
 * Checks which streak days bring a reward and what the label for the next one says. The target
 * functions take their milestones from the policy passed in, so other days there change the
 * answers.
 */
#include "progress/rules/streak_rewards.h"

#include <gtest/gtest.h>

#include "policy/rules/retention_policies.h"

namespace QV::Policy {
namespace {

TEST(StreakReward, ComesOnMilestoneDays) {
  EXPECT_EQ(StreakReward::XpMultiplierForDay(21), 12);
  EXPECT_EQ(StreakReward::XpMultiplierForDay(22), 0);
  EXPECT_EQ(StreakReward::KindForDay(7, false), "cosmetic");
  EXPECT_EQ(StreakReward::KindForDay(7, true), "skip");
  EXPECT_EQ(StreakReward::KindForDay(21, true), "xp_only");
}

TEST(StreakTarget, SaysWhatComesNext) {
  const StreakPolicy policy;
  // Close to a reward the label counts down: 11 is 3 days from 14, while 10 is 4 days away and
  // still shows the streak.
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
  // Day 5 brings points alone and is passed over, so the count runs from 2 to 14, which is 12.
  EXPECT_EQ(StreakTarget::DaysRemaining(&remote, 2, true), 12);
}

}  // namespace
}  // namespace QV::Policy
