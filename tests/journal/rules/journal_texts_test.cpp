#include "journal/rules/journal_texts.h"

#include <gtest/gtest.h>

#include "base/numbers.h"

namespace QV::Policy {
namespace {

TEST(JourneyMap, KeepsItsOrderAndItsLatestDays) {
  auto days = JourneyMap::Parse("3:7,2,0,1,30|x:1,2,3,4,5|4:1,2|0:12,3,1,0,0,1,11,0,0,0,0,0,0,0|3:8,2,0,1,30");
  EXPECT_EQ(JourneyMap::Format(days), "3:8,2,0,1,30|0:12,3,1,0,0,1,11,0,0,0,0,0,0,0");
  days.erase(3);
  EXPECT_EQ(JourneyMap::Json(days), R"({"0":{"lvl":12,"f":3,"ads":1,"s":0,"sec":0,"l0":1,"p":11,"k":0,"dp":0,)"
                                    R"("fz":0,"fk":0,"fr":0,"fq":0,"fa":0}})");
  EXPECT_EQ(JourneyMap::Json({}), "{}");

  for (int day = 121; day > 0; --day) days[day] = LevelCurve::NewDay(1, 0);
  JourneyMap::Trim(days);
  EXPECT_EQ(days.size(), 120u);
  EXPECT_FALSE(days.find(0) || days.find(1));
}

TEST(JourneyMap, CountsWholeDaysOfLife) {
  const DateTime today = DateTime::Of(2026, 3, 6, 0, 5);
  EXPECT_EQ(JourneyMap::DayOfLife("05_03_2026", today), 1);
  for (const char* unknown : {"", "07_03_2026", "2026-03-05"}) EXPECT_EQ(JourneyMap::DayOfLife(unknown, today), 0);
}

TEST(PassHistory, ForgetsTheEasiestLevels) {
  auto levels = PassHistory::Parse("12:3:95:80:0:1:1,13:0:20:1:1,7,x:1:2");
  EXPECT_EQ(PassHistory::Format(levels), "12:3:95:80:0:1:1,13:0:20");
  EXPECT_EQ(PassHistory::Json(levels), R"({"12":[3,95,80,0,1,1],"13":[0,20]})");
  for (int level = 1000; levels.size() < 302; ++level) levels[level] = {1, 0};
  PassHistory::Trim(levels);
  EXPECT_FALSE(levels.find(13) || levels.find(1000));
  EXPECT_TRUE(levels.find(12) && levels.find(1001));
}

TEST(Milestones, AreMarkedByLevelAndStreak) {
  EXPECT_EQ(Milestones::ForLevel(35).size(), 4u);
  EXPECT_EQ(Milestones::ForLevel(36).back(), "l35_passed");
  EXPECT_EQ(Milestones::ForStreak(1), "streak_d3");
  EXPECT_EQ(Milestones::ForStreak(15), "");
  const std::string stored = Milestones::With(Milestones::With("", "l5", 0), "shared", 3);
  EXPECT_EQ(stored, "l5:0|shared:3");
  EXPECT_TRUE(Milestones::Has(stored, "shared"));
  EXPECT_FALSE(Milestones::Has(stored, "l15"));
  EXPECT_EQ(Milestones::Json(stored + "|odd|rated:x"), R"({"l5":0,"shared":3,"rated":0})");
}

TEST(ActionTrail, KeepsTheLatestActions) {
  std::string trail;
  for (int i = 1; i <= 25; ++i) trail = ActionTrail::With(trail, "fail:" + Text(i));
  EXPECT_TRUE(trail.starts_with("fail:2>"));
  EXPECT_EQ(ActionTrail::Json("reach:31>>fa\"il:31"), R"(["reach:31","fail:31"])");
  EXPECT_EQ(ActionTrail::Json(""), "[]");
}

TEST(JourneyStage, PutsWallsBeforeDays) {
  const struct {
    int level, fails, day;
    const char* stage;
  } cases[] = {{31, 20, 9, "stuck_hard_l31"}, {31, 8, 0, "at_wall_l31"}, {31, 7, 0, "d0_at_the_wall"},
               {5, 0, 0, "d0_first_steps"},   {16, 0, 0, "d0_invested"}, {32, 0, 0, "d0_past_the_wall"},
               {40, 7, 1, "d1_returned"},     {40, 0, 6, "week_1_l40"},  {40, 0, 7, "habit_forming_l40"},
               {40, 0, 30, "veteran_l40"}};
  for (const auto& c : cases) EXPECT_EQ(JourneyStage::Derive(c.level, c.fails, c.day), c.stage);
}

TEST(Counts, ReadWhatIsThere) {
  EXPECT_EQ(CountsText(ReadCounts<8>("0,0,3,x,-5")), "0,0,3,0,-5,0,0,0");
  EXPECT_EQ(CountsText(ReadCounts<8>("1,2,3,4,5,6,7,8,9,10")), "1,2,3,4,5,6,7,8");
}

TEST(PushKind, IsReadFromTheNotificationsId) {
  const std::pair<const char*, const char*> cases[] = {{"12", "winback_3"},
                                                       {"notification_12", "winback_3"},
                                                       {"notification_winback_12", "winback_3"},
                                                       {" 1 ", "daily"},
                                                       {"notification_winback_3", "other"},
                                                       {"95", "other"},
                                                       {"", "other"},
                                                       {"5", "first_day"}};
  for (const auto& [id, kind] : cases) EXPECT_EQ(PushKind::Resolve(id), kind) << id;
  EXPECT_EQ(PushKind::CopyForOpen("first_day", "jj 2 time!", ""), "standard");
  EXPECT_EQ(PushKind::CopyForOpen("daily", "jj 2 time!", "x"), "jj_time");
}

}  // namespace
}  // namespace QV::Policy
