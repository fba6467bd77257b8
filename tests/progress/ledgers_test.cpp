#include <gtest/gtest.h>

#include "core/preferences.h"
#include "progress/own_level.h"
#include "progress/xp.h"
#include "social/rating_record.h"
#include "tests/phone.h"

namespace QV {
namespace {

class Ledgers : public testing::Test {
 protected:
  void SetUp() override { phone.Launch(Phone::kToMenu); }
  Phone phone;
  QVPreferences& state() { return phone.state(); }
};

TEST_F(Ledgers, XpIsCappedByTheDay) {
  const int before = state().skill_rating;  // for the day
  for (const int granted : {30, 20, 0}) EXPECT_EQ(QVXp::Award_Capped(state(), 30, 50, "level"), granted);
  phone.Set_Time(2026, 3, 7);
  EXPECT_EQ(QVXp::Award_Capped(state(), 30, 50, "level"), 30);
  EXPECT_EQ(state().skill_rating, before + 80);
  EXPECT_EQ(ZSecurePrefs::GetInt("skill_rating"), before + 80);
  EXPECT_EQ(QVXp::Award(state(), -5, "none"), 0);
}

TEST_F(Ledgers, MedalsLieOnTheLadder) {
  struct {
    int level, next, current;
  } const cases[] = {{1, 15, 0}, {14, 15, 0}, {15, 30, 15}, {30, 50, 30}, {1399, 0, 1300}, {1401, 0, 1400}};
  for (const auto& c : cases) {
    state().current_level = c.level;
    EXPECT_EQ(state().Next_Medal_Level(), c.next) << c.level;
    EXPECT_EQ(state().Current_Medal_Level(), c.current) << c.level;
  }
  EXPECT_EQ(state().Medal_Ladder().size(), 31u);
  EXPECT_EQ(state().Medal_Tiers().front(), 30);
  EXPECT_FALSE(state().Medal_Image(31));
}

TEST_F(Ledgers, AFailCountsOnceAnAttempt) {
  state().current_level = 9;
  state().fail_count = state().most_failed_level_count = 3;
  state().most_failed_level = 5;
  QVOwnLevel::Bank_Level_Fail(state());
  QVOwnLevel::Bank_Level_Fail(state());
  EXPECT_EQ(state().fail_count, 4);
  EXPECT_EQ(state().most_failed_level, 9);
  state().fail_count = 3;  // another level comes to as many fails
  state().current_level = 12;
  state().Reset_Fail_Banking();
  QVOwnLevel::Bank_Level_Fail(state());
  EXPECT_EQ(state().most_failed_level, 9);
  EXPECT_EQ(ZSecurePrefs::GetInt("fail_count"), 4);
}

TEST_F(Ledgers, RateAsksAreRememberedByDay) {
  EXPECT_EQ(QVRating::Days_Since_Last_Ask(), -1);
  ZSecurePrefs::SetInt("rate_asks_made", 2);  // of an install that kept no days
  EXPECT_EQ(QVRating::Asks_Made(30), 2);
  EXPECT_EQ(ZSecurePrefs::GetString("rate_ask_dates"), "06_03_2026,06_03_2026");
  phone.Set_Time(2026, 3, 16);
  EXPECT_EQ(QVRating::Asks_Made(10), 0);
  EXPECT_EQ(QVRating::Asks_Made(11), 2);
  EXPECT_EQ(QVRating::Days_Since_Last_Ask(), 10);
  QVRating::Note_Ask(state());
  EXPECT_EQ(QVRating::Days_Since_Last_Ask(), 0);
  EXPECT_EQ(ZSecurePrefs::GetInt("rate_asks_made"), 3);
  ZSecurePrefs::SetString("rate_ask_dates", "garbled,01_01_2020");
  EXPECT_EQ(QVRating::Asks_Made(5), 1) << "what cannot be read counts as an ask";
}

TEST_F(Ledgers, QueriesAnswerWithoutChangingAnything) {
  struct {
    int level;
    std::string_view first;
  } const colours[] = {{1, "#FF7F50"},  {3, "#1ABC9C"},  {50, "#FF69B4"},
                       {51, "#FF7F50"}, {98, "#ADFF2F"}, {100, "#1ABC9C"}};
  for (const auto& c : colours) {
    state().current_level = c.level;
    EXPECT_EQ(state().ReturnABTestColorSet().first, c.first) << c.level;
  }
  struct {
    int hour, minute;
    const char* label;
  } const hours[] = {{14, 10, "2pm"},  {14, 40, "3pm"}, {11, 31, "12pm"},
                     {23, 45, "12am"}, {12, 0, "12pm"}, {0, 0, "12am"}};
  for (const auto& h : hours) {
    phone.Set_Time(2026, 3, 6, h.hour, h.minute);
    EXPECT_EQ(state().RoundToNearestHour(), h.label);
  }
  EXPECT_FALSE(state().IsTablet());
  const float phones = std::exchange(engine::Device::Get().dots_per_inch, 264.f);
  EXPECT_TRUE(state().IsTablet());
  engine::Device::Get().dots_per_inch = phones;
}

}  // namespace
}  // namespace QV
