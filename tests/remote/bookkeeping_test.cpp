#include <climits>

#include "ads/rules/allocator.h"
#include "core/preferences.h"
#include "engine/interface.h"
#include "engine/text.h"
#include "online.h"
#include "policy/rules/player_context.h"
#include "policy/rules/policy_sync.h"
#include "progress/interruptions.h"
#include "progress/medal_label.h"
#include "progress/new_levels.h"
#include "progress/player_context.h"
#include "progress/recaps.h"
#include "progress/streak.h"
#include "social/reminder_record.h"
#include "social/share_record.h"

namespace QV {
namespace {

struct BookkeepingTest : OnlineTest {
  BookkeepingTest() {
    service.remote_config.services = "UnavailableOther";
    Launch(1);
  }
};

TEST_F(BookkeepingTest, NewLevelsAreAnnouncedToWhoWaitedForThem) {
  struct Case {
    int seen, last, current, announced, stamped;
  };
  for (const Case& c : {Case{0, 500, 510, 0, 500}, Case{500, 520, 510, 20, 520}, Case{500, 520, 480, 0, 520}}) {
    ZSecurePrefs::SetInt("last_level_seen", c.seen);
    ZSecurePrefs::DeleteKey("new_levels_pending");
    state().last_level = c.last;
    state().current_level = c.current;
    Detect_New_Levels_Once(state());
    EXPECT_EQ(ZSecurePrefs::GetInt("new_levels_pending"), c.announced);
    EXPECT_EQ(ZSecurePrefs::GetInt("last_level_seen"), c.stamped);
  }
}

TEST_F(BookkeepingTest, AStreakIsRepairedAndTheRepairRemembersItsDay) {
  EXPECT_EQ(QVStreak::Days_Since_Last_Repair(), INT_MAX);
  ZSecurePrefs::SetInt("streak_before_absence", 9);
  state().play_streak = 2;
  Set_Time(2026, 3, 6, 23, 59);
  QVStreak::Grant_Streak_Repair(state());
  EXPECT_EQ(state().play_streak, 9);
  EXPECT_EQ(ZSecurePrefs::GetInt("play_streak"), 9);
  Set_Time(2026, 3, 7, 0, 1);
  EXPECT_EQ(QVStreak::Days_Since_Last_Repair(), 1);

  Policy::StreakPolicy& streak = client().policy_bridge->Snapshot.Streak;
  EXPECT_FALSE(QVStreak::Repair_Looks_Available(state())) << "shipped switched off";
  streak.repair_enabled = true;
  streak.repair_cooldown_days = 2;
  EXPECT_FALSE(QVStreak::Repair_Looks_Available(state()));
  streak.repair_cooldown_days = 1;
  EXPECT_TRUE(QVStreak::Repair_Looks_Available(state()));
}

TEST_F(BookkeepingTest, AMedalLabelTakesTheShorterTextWhenTheLongOneWouldNotFit) {
  engine::Text& label = engine::Object::Make("medal").add<engine::Text>();
  label.style.auto_size = true;
  label.style.min_size = 20;
  label.style.max_size = 40;
  const float smallest = label.PreferredWidth("Grandmaster of dots") / 2;
  engine::Rect& rect = label.object().add<engine::Rect>();
  rect.set_size({smallest / 0.79f, 50});
  Set_Medal_Label(label, "Grandmaster of dots", "Gold");
  EXPECT_EQ(label.text(), "Grandmaster of dots");
  rect.set_size({smallest / 0.81f, 50});
  Set_Medal_Label(label, "Grandmaster of dots", "Gold");
  EXPECT_EQ(label.text(), "Gold");
}

TEST_F(BookkeepingTest, TheComebackCardIsDueOnceADay) {
  client().policy_bridge->Snapshot.Streak.comeback_card_enabled = true;
  EXPECT_FALSE(QVStreak::Comeback_Card_Due(state(), 5)) << "the install is too young";
  Set_Time(2026, 3, 20);
  EXPECT_TRUE(QVStreak::Comeback_Card_Due(state(), 5));
  EXPECT_FALSE(QVStreak::Comeback_Card_Due(state(), 5));
  Set_Time(2026, 3, 21);
  EXPECT_TRUE(QVStreak::Comeback_Card_Due(state(), 5));
}

TEST_F(BookkeepingTest, WhatComesOnceADayComesAgainTheNext) {
  for (const int day : {6, 7}) {
    Set_Time(2026, 3, day);
    EXPECT_FALSE(QVShares::Offered_On_Pass_Today() || QVReminders::Nudged_Today()) << day;
    QVShares::Note_Pass_Offer();
    QVReminders::Note_Nudge();
    EXPECT_TRUE(QVShares::Offered_On_Pass_Today() && QVReminders::Nudged_Today()) << day;
    for (const Recap recap : {Recap::Tonight, Recap::StuckRoute, Recap::CloseLine}) {
      EXPECT_FALSE(QVRecaps::Told(recap)) << day;
      QVRecaps::Note_Told(recap);
      EXPECT_TRUE(QVRecaps::Told(recap)) << day;
    }
  }
  QVRecaps::Note_Told(Recap::Week);
  for (const auto& [day, told] : {std::pair{13, true}, {14, false}}) {
    Set_Time(2026, 3, day);
    EXPECT_EQ(QVRecaps::Told(Recap::Week), told) << day;
  }
}

TEST_F(BookkeepingTest, AWrongInstallHourIsRepairedOnce) {
  state().daily_reminders_state = true;
  ZSecurePrefs::SetInt("install_hour", 9);
  EXPECT_EQ(QVReminders::Usual_Hour(state()), 9);
  ZSecurePrefs::SetInt("install_hour", 5);
  EXPECT_EQ(QVReminders::Usual_Hour(state()), 20);
  ZSecurePrefs::SetInt("install_hour", 5);
  EXPECT_EQ(QVReminders::Usual_Hour(state()), 5);
}

TEST_F(BookkeepingTest, AsksAreSpacedAndTheirRefusalsCounted) {
  QVInterruptions::Record_Interruption(state());
  for (int ends = 0; ends < 3; ++ends) {
    EXPECT_FALSE(QVInterruptions::Push_Ask_May_Interrupt()) << ends;
    QVInterruptions::Record_Level_End();
  }
  EXPECT_TRUE(QVInterruptions::Push_Ask_May_Interrupt());
  QVInterruptions::Record_Interruption(state());
  EXPECT_FALSE(QVInterruptions::Push_Ask_May_Interrupt()) << "after the second as after the first";

  QVInterruptions::Record_Suppression("cooldown");
  QVInterruptions::Record_Suppression("cooldown");
  QVInterruptions::Record_Suppression("spacing");
  EXPECT_EQ(QVInterruptions::Suppression_Count("cooldown"), 2);
  EXPECT_FALSE(ZSecurePrefs::HasKey("supp_spacing"));
}

TEST_F(BookkeepingTest, TheContextKnowsThePlayersOwnNorm) {
  state().current_level = 11;
  state().fail_count = 4;
  ZSecurePrefs::SetString("level_fails_map", "1:0,2:0,3:1,4:1,5:2,6:2,7:3,8:3,9:4,11:50");
  EXPECT_EQ(Player_Context(state()).PersonalFailNorm, 0) << "nine levels, and not the current one";
  ZSecurePrefs::SetString("level_fails_map", "1:0,2:0,3:1,4:1,5:2,6:2,7:3,8:3,9:4,10:9,11:50");
  const Policy::PlayerContext context = Player_Context(state());
  EXPECT_EQ(context.PersonalFailNorm, 2);
  EXPECT_TRUE(context.HasPersonalHistory);
  EXPECT_EQ(context.FailsOnThisLevel, 4);
  EXPECT_FALSE(context.LevelDifficulty.HasData);
  EXPECT_EQ(Player_Context(nullptr).Level, 0);

  state().level_failed = true;
  const auto limits = Ask_Limits(state());
  EXPECT_TRUE(limits.NegativeEventRecently);
  EXPECT_EQ(limits.SecondsSinceLastInterruptive, INT_MAX);
}

}  // namespace
}  // namespace QV
