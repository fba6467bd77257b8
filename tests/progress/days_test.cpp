#include "progress/days.h"

#include <gtest/gtest.h>

#include "core/install.h"
#include "core/preferences.h"
#include "core/today.h"
#include "progress/daily_challenge_state.h"
#include "social/own_promos.h"
#include "tests/phone.h"

namespace QV {
namespace {

TEST(Days, FollowTheCalendar) {
  Phone phone;
  phone.Set_Time(2025, 12, 31, 23, 55);
  phone.Launch(Phone::kToMenu);
  struct {
    int year, month, day, hour, minute, day_of_life, flag;  // flag: 0 the install day, -1 none
  } const cases[] = {{2026, 1, 1, 0, 5, 1, 1},
                     {2026, 1, 30, 9, 0, 30, 30},
                     {2026, 1, 31, 9, 0, 31, -1},
                     {2025, 12, 30, 9, 0, 0, 0}};  // the clock was set back
  QVPreferences& state = phone.state();
  for (const auto& c : cases) {
    phone.Set_Time(c.year, c.month, c.day, c.hour, c.minute);
    QVDays::Set_What_Day_Flag_User_Is(state);
    EXPECT_EQ(state.day_user, c.day_of_life);
    EXPECT_EQ(state.first_session, c.flag == 0);
    for (int day = 1; day <= 30; ++day) EXPECT_EQ(state.day_session[day], c.flag == day) << day;
  }
}

TEST(Days, CountPlayDatesOnceAndRepairThem) {
  Phone phone;
  phone.Launch(Phone::kToMenu);
  QVPreferences& state = phone.state();
  EXPECT_FALSE(QVDays::Save_Today_Play_Date(state)) << "the load counted today";
  ZSecurePrefs::SetString("played_dates", "01_02_2026,01_02_2026,,01_03_2026");
  EXPECT_EQ(QVDays::Get_Total_Play_Dates(state), 2);
  EXPECT_EQ(ZSecurePrefs::GetString("played_dates"), "01_02_2026,01_03_2026");
  EXPECT_TRUE(QVDays::Save_Today_Play_Date(state));
  EXPECT_EQ(state.total_play_dates, 3);
}

TEST(Days, CountPromotionsByDay) {
  Phone phone;
  phone.Launch(Phone::kToMenu);
  ZSecurePrefs::SetString("daily_promo_any", "03_06_2026|2");
  EXPECT_EQ(QVPromos::Shown_Today(), 2);
  phone.Set_Time(2026, 3, 7);
  EXPECT_EQ(QVPromos::Shown_Today(), 0);
  QVPromos::Open(&phone.state(), "zoom");
  phone.Play(0.5);
  EXPECT_EQ(ZSecurePrefs::GetString("daily_promo_any"), "03_07_2026|1");
}

TEST(Days, CountersInKeysAreDroppedOnceNobodyReadsThem) {
  Phone phone;
  phone.Launch(Phone::kToMenu);
  const char* const read[] = {"levels_passed_06_03_2026", "levels_passed_09_02_2026", "d2_ad_phasing",
                              "d1_session_level"};
  const char* const old[] = {"levels_passed_08_02_2026", "xp_cap_dots_28_02_2025", "d0_ad_phasing", "d1_ad_phasing"};
  for (const auto* keys : {&read, &old})
    for (const char* key : *keys) ZSecurePrefs::SetInt(key, 3);
  phone.Set_Time(2036, 3, 8);
  phone.Launch(Phone::kToMenu);
  phone.Set_Time(2026, 3, 8);
  phone.Launch(Phone::kToMenu);
  for (const char* key : read) EXPECT_TRUE(ZSecurePrefs::HasKey(key)) << key;
  for (const char* key : old) EXPECT_FALSE(ZSecurePrefs::HasKey(key)) << key;
}

TEST(Days, AnInstallDayAheadIsPutRight) {
  Phone phone;
  const auto age = [&](int year, int day) {
    phone.Set_Time(year, 3, day);
    phone.Launch(Phone::kToMenu);
    return QVInstall::Day_Of_Life();
  };
  EXPECT_EQ(age(2027, 1), 0);
  EXPECT_EQ(age(2026, 6), 0);
  EXPECT_EQ(age(2026, 8), 2) << "since the first day of a clock that is right";
  EXPECT_FALSE(phone.state().first_session);
  EXPECT_EQ(age(2016, 1), 2) << "no clock that is right says so: it is still the last day played";
  EXPECT_EQ(age(2026, 9), 3);
}

// One day with the clock ahead must not hold until that day comes.
TEST(Days, ADayStoredAheadCountsAsUnset) {
  Phone phone;
  phone.Set_Time(2027, 1, 1);
  phone.Launch(Phone::kToMenu);
  QVDailyChallengeState::Note_Engaged(FindPreferences(), "opened");
  QVDailyChallengeState::Note_Passed(FindPreferences());
  EXPECT_TRUE(QVDailyChallengeState::PassedToday());
  phone.Set_Time(2026, 3, 6);
  EXPECT_EQ(Stored_Day("daily_last_passed_day", Utc_Day()), 0);
  QVDailyChallengeState::Note_Passed(FindPreferences());
  EXPECT_TRUE(QVDailyChallengeState::PassedToday());
  EXPECT_EQ(QVDailyChallengeState::Scorecard(1).back(), "passed");
}

// And one on which it was wrong must not cost what was played until then.
TEST(Days, AClockThatWasWrongTakesNoDailyAway) {
  Phone phone;
  const auto passes = [&](int year, int day) {
    phone.Set_Time(year, 3, day);
    phone.Launch(Phone::kToMenu);
    QVDailyChallengeState::Note_Engaged(FindPreferences(), "opened");
    QVDailyChallengeState::Note_Passed(FindPreferences());
  };
  passes(2026, 6), passes(2026, 7), passes(2016, 1);
  EXPECT_TRUE(QVDailyChallengeState::PassedToday()) << "it is still the last day played";
  passes(2027, 1);
  passes(2026, 8);
  EXPECT_EQ(QVDailyChallengeState::Read().Streak, 3);
  EXPECT_EQ(QVDailyChallengeState::Scorecard(3), (std::vector<std::string_view>(3, "passed")));
}

}  // namespace
}  // namespace QV
