#include "social/rules/reminders.h"

#include <gtest/gtest.h>

#include "policy/rules/core_policy.h"
#include "social/rules/punchy_push.h"

namespace QV::Policy {
namespace {

DateTime At(int day, int hour, int minute) { return DateTime::Of(2024, 10, day, hour, minute); }

TEST(AbandonmentPush, ComesInDaylight) {
  const std::pair<DateTime, DateTime> cases[] = {{At(4, 2, 0), At(4, 10, 30)},
                                                 {At(4, 3, 30), At(4, 9, 30)},
                                                 {At(4, 14, 59), At(4, 20, 59)},
                                                 {At(4, 15, 0), At(5, 10, 30)},
                                                 {At(4, 20, 0), At(5, 10, 30)}};
  for (const auto& [now, expected] : cases) EXPECT_EQ(AbandonmentPush::TargetFor(now), expected) << now.Hour();
  EXPECT_EQ(AbandonmentPush::BodyFor(31), "Only the best pass L31!");
  EXPECT_EQ(AbandonmentPush::BodyFor(36), AbandonmentPush::BodyFor(27));
  EXPECT_EQ(NotificationSchedule::TomorrowAt(At(4, 23, 10), 25, 70), At(5, 23, 59));
}

TEST(WinbackPush, SaysWhatIsTrueOnItsDay) {
  const struct {
    int streak, left, tomorrow;
    bool all_passed;
    const char* says;
  } cases[] = {{1, 1, 1, false, "L20 is still waiting... Come back and beat it."},
               {5, 5, 5, false, "L20 is still waiting... Your 5-day streak is safe today."},
               {5, 5, 4, true, "All. Your 5-day streak is safe today. Tomorrow it starts slipping."},
               {5, 4, 3, true, "All. Your streak has slipped to 4 days. Play today to hold it."},
               {5, 1, 0, true, "All. Your streak has slipped to 1 day. Play today to hold it."},
               {5, 0, 0, true, "jj 2 time! Your streak has run out. Start a new one today."}};
  for (const auto& c : cases)
    EXPECT_EQ(WinbackPush::TitleFor(20, c.all_passed ? "All." : "", c.left) + " " +
                  WinbackPush::BodyFor(c.streak, c.left, c.tomorrow),
              c.says);
}

TEST(InstallHour, IsNeverInTheNight) {
  const int cases[][3] = {{4, 50, 20}, {5, 0, 5}, {21, 45, 22}, {22, 30, 22}, {23, 0, 20}, {-3, 0, 20}};
  for (auto [hour, minute, expected] : cases) EXPECT_EQ(InstallHour::Resolve(hour, minute), expected);
  EXPECT_EQ(InstallHourRepair::HourAfterRepair(5, -1, 0, true, false), 20);
  EXPECT_EQ(InstallHourRepair::HourAfterRepair(5, 8, 0, true, false), 5);
}

TEST(PushSchedule, RestoresALostReminder) {
  using Verdict = PushSchedule::Verdict;
  EXPECT_EQ(PushSchedule::Decide(1, 0, true, true), (Verdict{true, 0}));
  EXPECT_EQ(PushSchedule::Decide(0, 0, true, true), (Verdict{false, 0}));
  EXPECT_EQ(PushSchedule::Decide(1, 1, true, true), (Verdict{false, 1}));
  EXPECT_EQ(PushSchedule::Decide(1, 2, true, true), (Verdict{false, -1}));
  EXPECT_FALSE(PushSchedule::CheckDue(false, false, 1, 1, 299));
  EXPECT_TRUE(PushSchedule::CheckDue(false, false, 1, 1, -1));

  using Time = PushSchedule::Time;
  EXPECT_EQ(PushSchedule::ResolveTime("7:5", 19), (Time{7, 5}));
  for (const char* wrong : {"24:00", "0700", "7:5:1", "7:60", ""})
    EXPECT_EQ(PushSchedule::ResolveTime(wrong, 19), (Time{19, 0})) << wrong;
  EXPECT_EQ(PushSchedule::ResolveTime("", 30), (Time{10, 0}));
}

TEST(PushAsk, KnowsItsPoints) {
  EXPECT_EQ(PushAskPoint::Soft(123456), "soft_L99999");
  for (const char* valid : {"launch", "settings", "soft_L12"}) EXPECT_TRUE(PushAskPoint::IsValid(valid)) << valid;
  for (const char* wrong : {"", "Launch", "soft_L", "soft_L1a", "soft_L000000000000000000000000001"})
    EXPECT_FALSE(PushAskPoint::IsValid(wrong)) << wrong;
  EXPECT_EQ(PushAsk::MaxAsks(true, 5), 2);
  EXPECT_EQ(PushAsk::MaxAsks(false, 5), 5);
  EXPECT_FALSE(PushLaunch::SoftCardAllowed(true, nullptr));
  EXPECT_TRUE(PushLaunch::SoftCardAllowed(false, nullptr));
}

TEST(PushDedupe, CountsAnOpenedNotificationOnce) {
  const std::string key = PushDedupe::KeyFor("5", PushDedupe::DiscriminatorFromFireTime(At(4, 10, 0)));
  EXPECT_TRUE(PushDedupe::ShouldCount(key, "5"));
  EXPECT_FALSE(PushDedupe::ShouldCount(key, key));
  EXPECT_FALSE(PushDedupe::ShouldCount(PushDedupe::KeyFor("", "1"), "5"));
  EXPECT_EQ(NotificationRoute::RouteFor(true, "4", true), "streak_repair");
  EXPECT_EQ(NotificationRoute::RouteFor(true, "5", true), "menu");
}

TEST(DailyReminder, FiresAtTheNextCivilTimeWithAnOpenDaily) {
  const DateTime morning = DateTime::Of(2024, 10, 4, 9), ten = DateTime::Of(2024, 10, 4, 10);
  EXPECT_EQ(DailyReminder::NextFireLocal(morning, 0, 10, 0, 0), ten);
  EXPECT_EQ(DailyReminder::NextFireLocal(morning, 0, 10, 0, 20000), ten.AddDays(1));
  EXPECT_EQ(DailyReminder::NextFireLocal(morning, 11 * 60, 10, 0, 19999), ten.AddDays(1));
  EXPECT_EQ(DailyReminder::NextFireLocal(DateTime::Of(2024, 10, 4, 23), 0, 3, 60, 0), DateTime::Of(2024, 10, 5, 8));
  EXPECT_TRUE(DailyReminder::DailyCarriesChallenge(morning, 10, 0, ten));
  EXPECT_FALSE(DailyReminder::SharesDailySlot(true, 0, 0, DateTime{}));
}

TEST(PunchyPush, NeverRepeatsALine) {
  const auto first = PunchyPush::Choose(nullptr, 0, 12, "");
  EXPECT_EQ(first.Id, "p_shame_on_you");
  EXPECT_EQ(first.Body, "Level 1 is still waiting.");
  EXPECT_EQ(PunchyPush::Choose(nullptr, 9, 0, first.Id).Id, "p_seriously");
  EXPECT_EQ(PunchyPush::Choose(nullptr, 9, -1, "").Title, "Unbelievable.");
  EXPECT_EQ(PunchyPush::IdFor("Don't ghost us."), "p_don_t_ghost_us");
  EXPECT_EQ(PunchyPush::IdFor("!?"), "p_line");
}

TEST(PunchyPush, TakesOnlyLinesThatFit) {
  const std::string title(28, 'x');
  EXPECT_EQ(PunchyPush::DefaultLines().size(), 12u);
  EXPECT_EQ(PunchyPush::Parse(PunchyPush::DefaultLines()[0]).size(), 1u);
  EXPECT_EQ(PunchyPush::Parse(" a~b | a~b |a~b~c|a\t~b|~b|" + title + "{L}~b"), std::vector<std::string>{"a~b"});
  EXPECT_EQ(PunchyPush::Parse(title + "{L}~b"), PunchyPush::DefaultLines());

  CorePolicy one;
  one.push_punchy_lines = "Hm?~Level {L}.";
  EXPECT_EQ(PunchyPush::Choose(&one, 7, 3, "p_hm").Id, "p_hm");
  EXPECT_FALSE(PunchyPush::Punchy(2, true));
}

}  // namespace
}  // namespace QV::Policy
