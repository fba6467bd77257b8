#include <gtest/gtest.h>

#include "base/numbers.h"
#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "core/testers.h"
#include "journal/first_session_state.h"
#include "journal/journey_funnel.h"
#include "progress/daily_challenge_state.h"
#include "progress/journey_day_state.h"
#include "progress/jump_ahead.h"
#include "progress/midnight.h"
#include "progress/phoenix.h"
#include "progress/skips.h"
#include "progress/sticky_monkey.h"
#include "progress/week_goal_state.h"
#include "tests/player.h"

namespace QV {
namespace {

using Policy::DateTime;

class ProgressTest : public PlayerTest {
 protected:
  void SetUp() override {
    PlayerTest::SetUp();
    On(6);
    ZSecurePrefs::SetString("install_date", "06_03_2026");
    state->current_level = 31;
    QVTesters::Compiled_On = true;
  }
  void TearDown() override {
    QVTesters::Compiled_On = false;
    PlayerTest::TearDown();
  }
  void On(int day_of_march) { At(DateTime::Of(2026, 3, day_of_march, 9, 0)); }
};

// --- the daily challenge

TEST_F(ProgressTest, KeepsADailyPassThroughTheDay) {
  using Daily = QVDailyChallengeState;
  EXPECT_TRUE(Daily::ShouldOfferToday(state));
  Daily::Note_Engaged(state, "win_rate");  // how well players do is never measured
  EXPECT_FALSE(Daily::AlreadyEngagedToday());
  Daily::Note_Engaged(state, "attempted");
  Daily::Note_Try();
  Daily::Note_Try();
  EXPECT_EQ(Daily::Tries_Today(), 2);
  Daily::Note_Passed(state);
  Daily::Note_Passed(state);
  EXPECT_TRUE(Daily::PassedToday());
  EXPECT_EQ(Daily::Read().Passed, 1);

  On(7);
  EXPECT_FALSE(Daily::PassedToday());
  Daily::Note_Try();  // begun before midnight
  EXPECT_EQ(Daily::Tries_Today(), 0);
  Daily::Note_Engaged(state, "attempted");
  On(8);
  EXPECT_EQ(Daily::Tracked_Days(), 3);
  EXPECT_EQ(Daily::Scorecard(3), (std::vector<std::string_view>{"passed", "attempted", "today"}));
  On(2);
  EXPECT_EQ(Daily::Tracked_Days(), 1);
}

TEST_F(ProgressTest, BeginsTheDailyHistoryWithWhatIsKnown) {
  const int today = QVDailyChallengeState::TodayUtcDay();
  ZSecurePrefs::SetInt("daily_last_passed_day", today - 3);
  ZSecurePrefs::SetInt("daily_last_engaged_day", today - 1);
  EXPECT_EQ(QVDailyChallengeState::Scorecard(4),
            (std::vector<std::string_view>{"passed", "missed", "attempted", "today"}));
}

// --- stuck players

TEST_F(ProgressTest, TracksTheEffortOnALevel) {
  ASSERT_TRUE(QVStickyMonkey::Set_Override("on"));
  QVStickyMonkey::Note_Fail(state, 9, 14);
  QVStickyMonkey::Note_Fail(state, 9, 14);
  EXPECT_EQ(ZSecurePrefs::GetInt("sm_fails_today"), 2);
  QVStickyMonkey::Note_Session(state);
  for (int fail = 0; fail < 2; ++fail) QVStickyMonkey::Current_State(state);
  EXPECT_EQ(ZSecurePrefs::GetInt("sm_sessions"), 2) << "each session counts once";
  EXPECT_EQ(ZSecurePrefs::GetInt("sm_since_best"), 1);
  EXPECT_EQ(QVStickyMonkey::Fail_Label(state), "");  // never on the first day
  state->Choose_Attempt(Whose::Replay, 1);
  QVStickyMonkey::Note_Fail(state, 14, 14);
  state->Choose_Attempt(Whose::OwnLevel);
  EXPECT_EQ(ZSecurePrefs::GetInt("sm_best"), 9);

  On(7);
  QVStickyMonkey::Note_Fail(state, 11, 14);
  EXPECT_EQ(ZSecurePrefs::GetInt("sm_days"), 2);
  EXPECT_EQ(ZSecurePrefs::GetInt("sm_fails_today"), 1);
  EXPECT_EQ(ZSecurePrefs::GetInt("sm_since_best"), 0);

  QVStickyMonkey::Prime_For_Test(state, true);
  EXPECT_EQ(QVStickyMonkey::Current_State(state), "stale");
  EXPECT_EQ(QVStickyMonkey::Fail_Label(state), "BEST 11/14");
  EXPECT_TRUE(QVStickyMonkey::Extra_Continue_Due(state));
  QVStickyMonkey::Note_Continue_Offered(state);
  EXPECT_TRUE(QVStickyMonkey::Last_Shot(state, 1, 0.9f, true));
  EXPECT_TRUE(QVStickyMonkey::Last_Shot(state, 1, 0.9f, true));
  EXPECT_FALSE(QVStickyMonkey::Last_Shot(state, 1, 0.9f, true));  // two a day

  QVStickyMonkey::Note_Fail(state, 10, 14);
  EXPECT_EQ(QVJourneyFunnel::Journey_Map().find(1)->Sm, 3);
  EXPECT_NE(QVStickyMonkey::Reminder_Body(state), "");
  EXPECT_EQ(QVStickyMonkey::Note_Pass(state), "3 DAYS. BEATEN.");
  EXPECT_TRUE(QVStickyMonkey::Beaten_For(state, 31));
  EXPECT_EQ(QVStickyMonkey::Reminder_Body(state), "");

  ASSERT_TRUE(QVStickyMonkey::Set_Override("off"));
  EXPECT_FALSE(QVStickyMonkey::Beaten_For(state, 31));
}

// --- experiences

TEST_F(ProgressTest, StagesAJourneyDayForTesters) {
  state->stored_play_dates_count = 4;
  EXPECT_EQ(QVJourneyDayState::Days_Played_Index(state), 3);
  ZSecurePrefs::SetInt("admin_journey_day", 5);  // no stage
  QVJourneyDayState::Forget_Cache();
  EXPECT_FALSE(QVJourneyDayState::Active());
  ZSecurePrefs::SetInt("admin_journey_day", 14);
  QVJourneyDayState::Forget_Cache();
  EXPECT_EQ(QVJourneyDayState::Days_Played_Index(state), 14);
  EXPECT_EQ(QVJourneyDayState::Play_Dates(4), 15);
  QVTesters::Compiled_On = false;
  EXPECT_EQ(QVJourneyDayState::Days_Played_Index(state), 3);
}

TEST_F(ProgressTest, SkipsAheadByTheChallenge) {
  state->current_level = 9;
  state->first_session = true;
  EXPECT_FALSE(QVJumpAhead::Maybe_Offer(state));  // ships switched off
  QVJumpAhead::Set_Override("on");
  EXPECT_FALSE(QVJumpAhead::Maybe_Offer(state, [] { return false; }));
  EXPECT_TRUE(QVJumpAhead::Maybe_Offer(state));

  state->Choose_Attempt(Whose::JumpAhead, 15);
  QVJumpAhead::Taken(state);
  EXPECT_TRUE(QVJumpAhead::Failed(state));
  EXPECT_TRUE(QVJumpAhead::Failed(state));
  EXPECT_EQ(QVJumpAhead::Tries_Left(state), 1);
  EXPECT_FALSE(QVJumpAhead::Failed(state));
  EXPECT_EQ(QVJumpAhead::Take_Hand_Back_Line(state), "No harm done - back to Level 9.");

  QVJumpAhead::Taken(state);
  EXPECT_EQ(QVJumpAhead::Tries_Left(state), 3) << "each challenge has its own";
  QVJumpAhead::Won(state);
  QVJumpAhead::Lost(state);
  EXPECT_EQ(state->current_level, 20);
  EXPECT_EQ(ZSecurePrefs::GetInt("currentLevel"), 20);
  EXPECT_EQ(QVJumpAhead::Take_Medal_Skipped(), 15);
  EXPECT_EQ(QVJumpAhead::Take_Medal_Skipped(), 0);
  EXPECT_EQ(QVJourneyFunnel::Level_Credit_Json(), R"({"jump_ahead":20})");
  EXPECT_EQ(QVJumpAhead::Take_Hand_Back_Line(state), "Skipped to Level 20!");

  QVJumpAhead::Taken(state);
  QVJumpAhead::Settle_On_Menu_Arrival(state);  // walked out
  EXPECT_EQ(ZSecurePrefs::GetString("jump_ahead_result"), "left");
  EXPECT_TRUE(QVJumpAhead::Finished());
}

TEST_F(ProgressTest, PlaysLevelByLevelOnShippedSettings) {
  EXPECT_FALSE(QVMidnight::On(state) || QVPhoenix::On(state));
  EXPECT_EQ(QVMidnight::Next_Level(state, 6), 7);
  EXPECT_EQ(QVMidnight::Levels_Passed(state), 30);
  EXPECT_EQ(QVPhoenix::Shown_Level(state, 31), 31);
  ASSERT_NE(QVMidnight::Ladder(state), nullptr);
  EXPECT_EQ(QVMidnight::Ladder(state)->size(), 20u);
}

TEST_F(ProgressTest, MidnightGivesOneSkipForALevel) {
  ASSERT_TRUE(QVMidnight::Set_Override("on"));
  int skips = state->skip_level_count;
  for (const int level : {23, 24}) {
    state->current_level = level;
    for (const int fails : {79, 80, 81}) {
      state->fail_count = fails;
      QVSkips::Give_At_Midnight(state);
      EXPECT_EQ(state->skip_level_count, skips + (fails >= 80)) << level << ", fail " << fails;
    }
    ++skips;
  }
}

// --- the install day and the week

TEST_F(ProgressTest, RecordsTheInstallDayAlone) {
  using First = QVFirstSessionState;
  First::Note_First_Pass(state);
  EXPECT_EQ(First::Secs_To_First_Pass(), -1);  // the launch is not known
  First::Note_First_Launch();
  Play(95);
  First::Note_First_Pass(state);
  Play(95);
  First::Note_First_Pass(state);
  EXPECT_EQ(First::Secs_To_First_Pass(), 95);
  First::Note_Fail_Screen_Shown(state);
  Play(7200);
  First::Note_Fail_Screen_Left(state);
  First::Note_Fail_Screen_Left(state);
  EXPECT_EQ(First::Hold_Total_Ms(), 3'600'000);
  First::Note_Exit(state, "failed");
  First::Note_Exit(state, "bored");
  On(7);
  First::Note_First_Fail(state);
  First::Note_Round(state);
  First::Note_Exit(state, "menu");
  EXPECT_EQ(First::Secs_To_First_Fail(), -1);
  EXPECT_EQ(First::Rounds(), -1);
  EXPECT_EQ(First::Exit_Reason(), "failed");
}

TEST_F(ProgressTest, SetsAGoalThatCanBeMet) {
  On(9);  // a Monday, the third day after the install
  state->current_level = 20;
  EXPECT_EQ(QVWeekGoalState::LabelFor(state), "WEEK L24");
  EXPECT_FALSE(QVWeekGoalState::Is_Achieved(state));
  state->current_level = 24;
  EXPECT_TRUE(QVWeekGoalState::Is_Achieved(state));
  const int xp = state->skill_rating;
  EXPECT_EQ(QVWeekGoalState::LabelFor(state), "WEEK +0");
  QVWeekGoalState::LabelFor(state);
  EXPECT_EQ(state->skill_rating, xp + 200);  // once a week
  On(16);
  EXPECT_EQ(QVWeekGoalState::LabelFor(state), "WEEK 0/3") << "the next one begins anew";
}

}  // namespace
}  // namespace QV
