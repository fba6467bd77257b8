#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "journal/journey_funnel.h"
#include "tests/remote/online.h"

namespace QV {
namespace {

using Journal = QVJourneyFunnel;

// A launched game whose board is played by hand: the journal hears what the game scene tells it.
class JournalInPlayTest : public OnlineTest {
 protected:
  void Attempt(double seconds) {
    Journal::Level_Attempt_Started(&state());
    Journal::Active_Attempt_Started(&state());
    engine::App::Frame(seconds);
  }
  static std::string Kept(const char* key) { return ZSecurePrefs::GetString(key); }
};

TEST_F(JournalInPlayTest, AFailIsBookedOnTheFramesAfterIt) {
  Launch();
  Attempt(20);
  Journal::Active_Attempt_Ended(false);
  Journal::Level_Failed_Deferred(&state(), "touch");
  state().current_level = 2;  // it was level 1 that failed
  EXPECT_EQ(Journal::Fails_This_Session, 1);
  EXPECT_EQ(Journal::Journey_Map().find(0)->F, 0);
  engine::App::Frame(0.016);
  EXPECT_EQ(Journal::Journey_Map().find(0)->F, 1);
  EXPECT_NE(Journal::Last_Action(), "fail:1");
  engine::App::Frame(0.016);
  EXPECT_EQ(Journal::Last_Action(), "fail:1");
  EXPECT_EQ(Kept("failsrc_touch"), "");
  engine::App::Frame(0.016);
  EXPECT_EQ(Kept("failsrc_touch"), "1");
}

TEST_F(JournalInPlayTest, OutlivesTheAppAndReportsByName) {
  Launch();
  Attempt(20);
  Journal::Active_Attempt_Paused();
  engine::App::Pause(true);
  engine::App::Frame(3600);
  engine::App::Pause(false);
  Journal::Active_Attempt_Resumed();
  engine::App::Frame(5);
  Journal::Active_Attempt_Ended(true);  // the scene goes away
  Journal::Offer_Shown(&state(), "continue");
  Journal::Offer_Taken(&state(), "continue");
  Journal::Wall_Entered(&state(), 31);
  for (const char* event : {"offer_continue_shown", "offer_continue_taken", "journey_wall_entered"})
    EXPECT_TRUE(service.analytics.Find(event)) << event;

  Launch();
  EXPECT_EQ(Journal::Current_Level_Active_Seconds(&state()), 25);
  EXPECT_GE(Journal::Current_Level_Seconds(&state()), 3625);
  Attempt(10);
  Journal::Level_Completed(&state(), 1, 0);
  EXPECT_TRUE(Kept("level_fails_map").starts_with("1:0:1800:35:0:0:0")) << Kept("level_fails_map");
  EXPECT_EQ(Journal::Journey_Map().find(0)->P, 1);
}

}  // namespace
}  // namespace QV
