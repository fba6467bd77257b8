/*
 * Checks the rules for players who are stuck or just starting: how effort on a level is graded,
 * which help is offered and the lines they read. The grade is a word such as stuck or stale, and
 * the last shot and the menu line take that word as input. A null policy gives the built-in
 * settings, and a policy object can override single values.
 */
#include <gtest/gtest.h>

#include "policy/rules/core_policy.h"
#include "progress/rules/first_days.h"
#include "progress/rules/jump_ahead.h"
#include "progress/rules/sticky_monkey.h"

namespace QV::Policy {
namespace {

TEST(StuckPlayers, AreRecognisedByTheirEffort) {
  StickyMonkey::Input effort{2, 2, 40, 600, 10, 0, 0, 5, 60};
  EXPECT_FLOAT_EQ(StickyMonkey::Score(nullptr, effort), 4.5f);
  EXPECT_EQ(StickyMonkey::State(nullptr, effort), "stuck") << "nobody is stale on the second day";
  // The same effort object is changed step by step, so each check includes the changes before it:
  // three days make it stale, a recent best overrides that, and one day on the level is still
  // fresh.
  effort.PlayDaysOnLevel = 3;
  EXPECT_EQ(StickyMonkey::State(nullptr, effort), "stale");
  effort.FailsSinceBest = 2;
  EXPECT_EQ(StickyMonkey::State(nullptr, effort), "working") << "still improving";
  effort.PlayDaysOnLevel = 1;
  EXPECT_EQ(StickyMonkey::State(nullptr, effort), "fresh");
  EXPECT_EQ(StickyMonkey::FromRank(7), "stale");
  EXPECT_EQ(StickyMonkey::FromRank(-1), "fresh");
  EXPECT_EQ(StickyMonkey::Rank("lost"), 0);
  EXPECT_FALSE(StickyMonkey::Eligible(nullptr, true, false, 0)) << "off until switched on";
}

TEST(StuckPlayers, GetALastShotAfterThePaidOffer) {
  // The cases differ little from the first: the last shot waits for the paid offer only if one is
  // available, stuck allows one use and stale a second, 2 left passes while 0 and 3 do not, and
  // 0.75 is enough where 0.7 is not.
  const auto allowed = [](const char* state, int used, int left, float progress, bool offered, bool available) {
    return StickyMonkey::LastShotAllowed(nullptr, state, {true, used, left, progress, offered, available});
  };
  EXPECT_TRUE(allowed("stuck", 0, 2, 0.75f, true, true));
  EXPECT_FALSE(allowed("stuck", 0, 2, 0.75f, false, true));
  EXPECT_TRUE(allowed("stuck", 0, 2, 0.75f, false, false));
  EXPECT_FALSE(allowed("stuck", 1, 2, 0.75f, true, true));
  EXPECT_TRUE(allowed("stale", 1, 2, 0.75f, true, true));
  EXPECT_FALSE(allowed("working", 0, 2, 0.75f, true, true));
  for (int left : {0, 3}) EXPECT_FALSE(allowed("stale", 0, left, 0.9f, true, true)) << left;
  EXPECT_FALSE(allowed("stale", 0, 1, 0.7f, true, true));
}

TEST(StuckPlayers, AreToldTheirBest) {
  EXPECT_EQ(StickyMonkey::BestLabel(12, 10), "BEST 10/10");
  EXPECT_EQ(StickyMonkey::BestLabel(0, 10), "");
  EXPECT_EQ(StickyMonkey::MenuLine(nullptr, "stuck", true, 8, 10), "Your best: 8 of 10. Finish it tomorrow.");
  EXPECT_EQ(StickyMonkey::MenuLine(nullptr, "working", true, 8, 10), "Your best: 8 of 10.");
  EXPECT_EQ(StickyMonkey::ReminderBody(31, 8, 10), "Level 31 is waiting - your best is 8 of 10.");

  struct Case {
    const char* csv;
    float value;
    int keep;
    const char* result;
  };
  const Case cases[] = {
      {"1,2,3", 4, 3, "2,3,4"}, {"", -5, 10, "0"}, {"x,-1,2.5", 1.25f, 10, "2.5,1.25"}, {"7", 8, 0, "8"}};
  // Unreadable and negative old values are dropped, a negative new one counts as 0, and the newest
  // is kept even if keep is 0.
  for (const Case& c : cases) EXPECT_EQ(StickyMonkey::AppendRecent(c.csv, c.value, c.keep), c.result);
  EXPECT_EQ(StickyMonkey::Median(std::vector<float>{4, 1, 3, 2}), 2.5f);
}

TEST(StuckPlayers, AreSentToAnEasierLevelEachDay) {
  EXPECT_EQ(StuckLevel::For(16, 19787), 0);
  EXPECT_EQ(StuckLevel::For(17, 19787), 16);
  for (int day = 19787; day < 19900; ++day) {
    const int today = StuckLevel::For(100, day), tomorrow = StuckLevel::For(100, day + 1);
    ASSERT_TRUE(today >= 60 && today < 100);
    // Adding 40 keeps the remainder positive when the level wraps round, as from 95 to 62: -33 +
    // 40 is 7. Since 7 and 40 share no factor, 40 days pass before a level comes again.
    ASSERT_EQ((tomorrow - today + 40) % 40, 7);
  }
  const auto route = [](int level, int days, int after, bool daily) {
    return StuckRoute::For(
        nullptr,
        {.CurrentLevel = level, .DaysOnThisLevel = days, .DailyAvailable = daily, .ClearableAfterDays = after});
  };
  EXPECT_EQ(route(15, 3, 2, true), "none");
  EXPECT_EQ(route(40, 3, 2, true), "clearable");
  // With 0 days the clearable level is switched off instead of being offered at once, so the daily
  // is next in line.
  EXPECT_EQ(route(40, 3, 0, true), "daily");
  EXPECT_EQ(route(40, 1, 0, true), "none");
}

TEST(JumpAhead, GreetsAFlawlessFirstDay) {
  const auto why = [](const CorePolicy* core, int level, int fails) {
    return JumpAhead::WhyNot(core, {.Treatment = true, .InstallDay = true, .CurrentLevel = level, .FailsSoFar = fails});
  };
  EXPECT_EQ(why(nullptr, 9, 0), "");
  EXPECT_EQ(why(nullptr, 10, 0), "on L10 - it greets the arrival at L9");
  EXPECT_EQ(why(nullptr, 9, 1), "1 fails so far (allowed 0)");
  CorePolicy core;
  core.jump_ahead_offer_level = 19;
  EXPECT_EQ(why(&core, 19, 0), "nothing to skip from here");
  core.jump_ahead_attempts = -3;
  EXPECT_EQ(JumpAhead::Sub(&core), "Pass this challenge in 1 try.");
  EXPECT_EQ(JumpAhead::TriesLeft(nullptr, 5), 1);
  EXPECT_EQ(JumpAhead::TriesLeft(nullptr, -2), 3);

  // The start does not count but the landing does, and of several medals the highest is told, so 1
  // to 60 gives 50.
  const int skipped[][3] = {{9, 20, 15}, {9, 14, 0}, {9, 15, 15}, {15, 20, 0}, {1, 60, 50}};
  for (const auto& [from, landing, medal] : skipped) EXPECT_EQ(JumpAhead::MedalSkipped(from, landing), medal) << from;
  EXPECT_EQ(JumpAhead::SkippedMedalLine(15, 15), "You skipped past Level 15. Tin is yours.");
  EXPECT_EQ(JumpAhead::AttemptLine(1, 3), "3 tries - go!");
  EXPECT_EQ(JumpAhead::AttemptLine(2, 3), "2 tries left");
  EXPECT_EQ(JumpAhead::AttemptLine(3, 3), "Last try!");
}

TEST(FirstDays, RecapAndInviteBack) {
  EXPECT_EQ(D0Recap::RecapLine(4, 1, 3), "Level 4 cleared in 3 minutes.");
  EXPECT_EQ(D0Recap::RecapLine(4, 3, 1), "3 levels in 1 minute.");
  EXPECT_EQ(D0Recap::StreakLine(1, 5), "");
  EXPECT_EQ(D0Recap::StreakLine(2, 0), "Day 1 of your streak.");
  // 25 is 5 short of the medal at 30, but 18 is 12 short, which leaves the streak of 3 as the
  // goal.
  EXPECT_EQ(SecondSession::GoalFor(25, 0, 10), "next_medal");
  EXPECT_EQ(SecondSession::GoalFor(18, 3, 10), "streak_day");
  EXPECT_EQ(SecondSession::GoalFor(500, 0, 10), "none");
  EXPECT_TRUE(SecondSession::ShouldShowCard(true, 1, false, 21, "next_medal"));
  EXPECT_FALSE(SecondSession::ShouldShowCard(true, 1, false, 22, "next_medal"));
  EXPECT_FALSE(SecondSession::CandidateFor(3, "none").Eligible);
}

}  // namespace
}  // namespace QV::Policy
