// Months of play with flights round the world and clocks that were wrong: whoever plays keeps what they have earned.
#include <algorithm>
#include <random>
#include <set>

#include "base/date_stamps.h"
#include "core/install.h"
#include "core/last_exit.h"
#include "core/today.h"
#include "engine/device.h"
#include "policy/rules/policy_store.h"
#include "progress/daily_challenge_state.h"
#include "progress/days.h"
#include "progress/own_level.h"
#include "progress/streak.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"
#include "tests/player.h"

namespace QV {
namespace {

using Policy::DateTime;

// Gives each test a player under the shipped rules, with helpers that set the clock and then do
// what a launch does, so a test reads as a sequence of days.
class Travel : public PlayerTest {
 protected:
  void SetUp() override {
    PlayerTest::SetUp();
    state->qv_firebase_manager = engine::Object::Make("client").add_off<QVFirebaseManager>();  // with the shipped rules
    // The build day lies before the March 2026 days played here. The device is shared, so TearDown
    // sets it back to 0.
    engine::Device::Get().built_on = DateTime::Of(2026, 1, 1).DayNumber();
  }
  void TearDown() override {
    engine::Device::Get().built_on = 0;
    PlayerTest::TearDown();
  }

  // What the game does at every launch and arrival; true: it was the first of a day.
  bool Arrive() {
    if (!QVInstall::Begun()) QVInstall::Begin();
    // The day is saved before To_Greet is asked, and the answer picks the call: the first arrival
    // of a day counts it, a later one only follows the days.
    QVDays::Save_Today_Play_Date(state);
    const bool greeted = QVDays::To_Greet();
    greeted ? static_cast<void>(QVStreak::Count_Today(state)) : static_cast<void>(QVStreak::Follow_Days(state));
    return greeted;
  }
  void Pass_Daily() {
    QVDailyChallengeState::Note_Engaged(state, "attempted");
    QVDailyChallengeState::Note_Passed(state);
  }
  bool On(int year, int month, int day) {
    At(DateTime::Of(year, month, day, 12));
    return Arrive();
  }
  void Store(const char* key, const std::string& value) { ZSecurePrefs::SetString(key, value); }
};

// Works out the streak from the played days alone, as a model to hold the game's count against.
// Two missed days in a row are free and each further one takes a day off, not below 0, before the
// new day adds 1: three days, then four missed, give 3 - 2 + 1 = 2. Day number 0 cannot be used,
// since it marks that none came before.
int Streak_Of(const std::set<int>& days) {
  int streak = 0, last = 0;
  for (const int day : days) {
    const int missed = last ? day - last - 1 : 0;
    streak = std::max(0, streak - std::max(0, missed - 2)) + 1;
    last = day;
  }
  return streak;
}

// Counts back from the last day while the days are unbroken, so 3, 5 and 6 give 2. The set must
// not be empty, as there would be no last day to read.
int Run_Of(const std::set<int>& days) {
  int run = 0;
  while (days.contains(*days.rbegin() - run)) ++run;
  return run;
}

TEST_F(Travel, LosesNoDayInHundredsOfHistories) {
  for (unsigned history = 0; history < 300; ++history) {
    SCOPED_TRACE(history);
    // GoogleTest has already called SetUp, so each history takes that player down before it starts
    // a new one.
    TearDown();
    SetUp();
    // Seeded with the history's number, the generator repeats the same play, so the number in the
    // trace is enough to reproduce a failure.
    std::mt19937 dice(history);
    const auto any = [&](int low, int high) { return low + static_cast<int>(dice() % (high - low + 1u)); };
    std::set<int> local, utc, claimed;  // the days on which they really played, and what the clock said besides
    int zone = 60 * any(-11, 13), greeted = 0;
    DateTime now = DateTime::Of(2026, 3, 6, any(0, 23));
    for (int visit = 0; visit < 60; ++visit) {
      now = now.AddSeconds(3600 * (any(0, 4) ? any(4, 30) : any(30, 150)));
      if (any(0, 9) == 0) zone = 60 * any(-11, 13);
      // About one visit in eight comes after one with the clock moved; now itself stays right, so
      // the real visit follows at its proper time.
      if (visit > 2 && any(0, 7) == 0) {
        const int off[] = {-3650, -40, -3, -1, 1, 2, 9, 400, 3650};
        At(now.AddDays(off[any(0, 8)]), zone);
        greeted += Arrive();
        if (!Clock_Is_Wrong()) claimed.insert(Calendar_Day());
        if (any(0, 1)) Pass_Daily();
      }
      At(now, zone);
      greeted += Arrive();
      Pass_Daily();
      local.insert(Calendar_Day()), claimed.insert(Calendar_Day()), utc.insert(Utc_Day());
      // The two bounds frame the streak: it may not fall below what the days really played earn,
      // and days the clock claimed may raise it only up to tomorrow.
      ASSERT_GE(state->play_streak, Streak_Of(local)) << "on visit " << visit;
      ASSERT_LE(state->play_streak, Streak_Of({claimed.begin(), claimed.upper_bound(Calendar_Day() + 1)}));
      // The dailies go by UTC days and the streak by local ones, so each has its own set.
      ASSERT_GE(QVDailyChallengeState::Read().Streak, Run_Of(utc));
      ASSERT_TRUE(QVDailyChallengeState::PassedToday());
      ASSERT_EQ(QVInstall::Date(), Policy::DateStamps::Day(DateTime::FromDayNumber(*local.begin())));
    }
    EXPECT_EQ(greeted, static_cast<int>(claimed.size())) << "each day once";
  }
}

TEST_F(Travel, HoursAreAsLongOnAFlight) {
  At(DateTime::Of(2026, 3, 6, 12), 9 * 60);
  QVOwnLevel::Note_Attempt(state);
  QVLastExit::Note();
  At(DateTime::Of(2026, 3, 6, 13, 30), -10 * 60);
  // The clock is set in UTC. Local time went from 21:00 back to 03:30 on the same date, yet 1.5
  // hours passed, which is 5400 seconds.
  EXPECT_EQ(engine::Clock::Local().SecondsSince(*QVOwnLevel::Started(state)), 5400);
  EXPECT_EQ(QVLastExit::Seconds_Away(), 5400);
  state->level_first_attempt_date = "06_03_2026 02_30_00";  // as the version before wrote it, in local time
  EXPECT_EQ(engine::Clock::Local().SecondsSince(*QVOwnLevel::Started(state)), 3600);
}

TEST_F(Travel, AnAttemptThatWasLeftIsNotTheFirst) {
  for (const int day : {5, 6}) At(DateTime::Of(2026, 3, day, 12)), QVOwnLevel::Note_Attempt(state);
  At(DateTime::Of(2026, 3, 6, 12, 1));
  QVOwnLevel::Passed(state);
  const auto pass = QVOwnLevel::Last_Pass(state);
  // With no failed try in between, the second attempt starts the time anew: one minute, not a day
  // and a minute.
  EXPECT_EQ(pass->passed.SecondsSince(pass->started), 60);
}

// Whatever a wrong clock wrote down, nobody is told of 3720 days.
TEST_F(Travel, AWrongClockTellsNoDurations) {
  // Plays a level from begun to passed and returns the minutes, or -1 if no pass is told. The fail
  // count of 3 makes the second attempt a continued one, which must not start the time anew. The
  // clock is right again before the pass is asked for.
  const auto minutes = [&](DateTime begun, DateTime passed) {
    state->fail_count = 0;
    state->level_first_attempt_date = "";
    At(begun);
    QVOwnLevel::Note_Attempt(state);
    state->fail_count = 3;
    At(passed);
    QVOwnLevel::Note_Attempt(state);
    const bool dated = QVOwnLevel::Started(state).has_value();
    QVOwnLevel::Passed(state);
    At(DateTime::Of(2026, 3, 6, 13));
    const auto pass = QVOwnLevel::Last_Pass(state);
    EXPECT_EQ(pass.has_value(), dated && passed < DateTime::Of(2036, 1, 1));
    return pass ? pass->passed.SecondsSince(pass->started) / 60 : -1;
  };
  const DateTime noon = DateTime::Of(2026, 3, 6, 12), behind = DateTime::Of(2016, 1, 1),
                 ahead = DateTime::Of(2036, 1, 1);
  EXPECT_EQ(minutes(noon, noon.AddSeconds(300)), 5);
  for (const auto& [begun, passed] : {std::pair{behind, noon}, {noon, behind}, {ahead, noon}, {noon, ahead}})
    EXPECT_EQ(minutes(begun, passed), -1);
}

// As the version before left them, on 6 March 2026.
TEST_F(Travel, OldSavesComeOverWhole) {
  struct {
    const char *of, *installed;
    // The dates come in two orders: played_dates puts the month first, the other keys the day, so
    // 03_04_2026 in that list is 4 March.
    std::vector<std::pair<const char*, const char*>> stored;
    // The values expected on 6 March. In the last case the 12 kept from 1 March and the five days
    // from 2 to 6 March make 17; the day in 2036 adds nothing.
    int streak, age;
  } const cases[] = {
      {"forty days, the last one yesterday",
       "02_05_2024",
       {{"play_streak", "40"}, {"last_streak_date", "05_03_2026"}},
       41,
       673},
      {"played this morning",
       "04_03_2026",
       {{"play_streak", "40"}, {"last_streak_date", "06_03_2026"}, {"played_dates", "03_04_2026,03_06_2026"}},
       40,
       2},
      {"given back for an ad, of which the days know nothing",
       "01_02_2026",
       {{"play_streak", "25"}, {"last_streak_date", "04_03_2026"}, {"played_dates", "02_01_2026,03_04_2026"}},
       26,
       33},
      {"held up by a day in 2036",
       "01_03_2026",
       {{"play_streak", "1"},
        {"last_streak_date", "01_01_2036"},
        {"streak_gap_from", "01_03_2026"},
        {"streak_before_absence", "12"},
        {"played_dates", "03_01_2026,01_01_2036,03_02_2026,03_03_2026,03_04_2026,03_05_2026"}},
       17,
       5}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.of);
    TearDown();
    SetUp();
    Store("install_date", c.installed);
    for (const auto& [key, value] : c.stored) Store(key, value);
    // SetUp built the state before these values were stored, so the streak is copied into it by
    // hand.
    state->play_streak = ZSecurePrefs::GetInt("play_streak");
    On(2026, 3, 6);
    EXPECT_EQ(state->play_streak, c.streak);
    On(2026, 3, 6);
    EXPECT_EQ(state->play_streak, c.streak) << "the same day again";
    EXPECT_EQ(QVInstall::Day_Of_Life(), c.age);
    On(2026, 3, 7);
    EXPECT_EQ(state->play_streak, c.streak + 1);
  }
}

TEST_F(Travel, AStreakGivenBackStays) {
  for (int day = 1; day <= 9; ++day) On(2026, 3, day);
  On(2026, 3, 25);
  // Fifteen days were missed and two are free; the other 13 cost more than the 9 there were, so
  // only the new day is left.
  ASSERT_EQ(state->play_streak, 1);
  QVStreak::Grant_Streak_Repair(state);
  On(2036, 1, 1);
  On(2026, 3, 25);
  EXPECT_EQ(state->play_streak, 9);
  On(2026, 3, 26);
  EXPECT_EQ(state->play_streak, 10);
}

// A stricter rule is for the days to come.
TEST_F(Travel, TheRulesOfADayRuleItForGood) {
  for (const int day : {1, 2, 4, 5}) On(2026, 3, day);
  auto& rules = state->qv_firebase_manager->policy_bridge->Snapshot.Streak;
  rules.pause_enabled = false;
  On(2026, 3, 6);
  EXPECT_EQ(state->play_streak, 5);
  On(2026, 3, 8);
  EXPECT_EQ(state->play_streak, 1);
  rules.pause_enabled = true;  // a record that came late
  On(2026, 3, 8);
  EXPECT_EQ(state->play_streak, 6);
}

TEST_F(Travel, OldDailiesComeOverWhole) {
  At(DateTime::Of(2026, 3, 6, 12));
  const int today = Utc_Day();
  const auto store = [](const char* key, int value) { ZSecurePrefs::SetInt(key, value); };
  store("daily_last_passed_day", today - 1), store("daily_streak", 30), store("daily_best_streak", 31);
  store("daily_history_base", today - 1);
  Store("daily_history", "1");
  EXPECT_EQ(QVDailyChallengeState::Read().Streak, 30) << "longer than the days were kept";
  Pass_Daily();
  EXPECT_EQ(QVDailyChallengeState::Read().Streak, 31);
  EXPECT_EQ(QVDailyChallengeState::Read().Best, 31);

  // Left while the clock stood in 2036, with the true record put by.
  store("daily_last_passed_day", today + 3600), store("daily_streak", 1), store("daily_history_base", today + 3600);
  store("daily_last_passed_day_put_by", today - 1), store("daily_streak_put_by", 2);
  store("daily_history_base_put_by", today - 2);
  // Read as bits counted up from the base day, 3 marks the two days before today, which agrees
  // with the streak of 2.
  Store("daily_history_put_by", "3");
  EXPECT_EQ(QVDailyChallengeState::Read().Streak, 2);
}

}  // namespace
}  // namespace QV
