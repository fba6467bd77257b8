#include "social/push.h"

#include "core/ddol.h"
#include "core/preferences.h"
#include "menu/views/soft_prompt_view.h"
#include "progress/interruptions.h"
#include "social/notification_manager.h"
#include "tests/remote/online.h"

namespace QV {
namespace {

struct PushTest : OnlineTest {
  PushTest() { service.notifications.exists = true; }
  int Stored(const char* key) { return ZSecurePrefs::GetInt(key); }
};

TEST_F(PushTest, TheFirstLaunchAsksOnceAndCountsIt) {
  service.push.manner.frames = 100;
  Launch(1);
  EXPECT_EQ(service.push.requests, 1);
  EXPECT_TRUE(QVPush::Push_Dialog_In_Flight);
  EXPECT_TRUE(state().qv_ddol->ignoreFocus) << "the dialog takes the focus";
  EXPECT_EQ(ZSecurePrefs::GetString("push_ask_point"), "launch");
  EXPECT_EQ(Stored("android_push_asks"), 1);
  EXPECT_FALSE(QVInterruptions::Push_Ask_May_Interrupt());
  Play(2);
  EXPECT_FALSE(QVPush::Push_Dialog_In_Flight);

  Launch();
  EXPECT_EQ(service.push.requests, 2) << "registers again";
  EXPECT_EQ(Stored("android_push_asks"), 1) << "but no dialog comes";
}

TEST_F(PushTest, WithoutNotificationsNothingIsAskedCountedOrStored) {
  service.notifications.exists = false;
  Launch();
  EXPECT_EQ(service.push.requests, 0);
  for (const char* key : {"ios_one_off_dialog_state", "android_push_asks", "push_os_ask_level", "push_auth_status"})
    EXPECT_FALSE(ZSecurePrefs::HasKey(key)) << key;
  EXPECT_FALSE(QVNotificationManager::Reminders_Card_Allowed(FindPreferences()));

  service.notifications.exists = true;
  Launch();
  EXPECT_EQ(service.push.requests, 1) << "asked once there is something to ask for";
}

TEST_F(PushTest, APlayerWhoLooksAwayIsAskedOnComingBack) {
  Launch(0);
  engine::App::Focus(false);
  Play(12);
  EXPECT_EQ(service.push.requests, 0);
  engine::App::Focus(true);
  Play(2);
  EXPECT_EQ(service.push.requests, 1);
}

TEST_F(PushTest, TheSoftCardKeepsItsDistances) {
  Configure({{"core_v1", R"({"push_ask_at_launch":false})"}});
  Launch();  // only now the game knows
  for (const char* asked : {"ios_one_off_dialog_state", "android_push_asks", "push_os_ask_level", "push_ask_point"})
    ZSecurePrefs::DeleteKey(asked);
  service.notifications.permitted = false;
  service.push.requests = 0;
  Launch();
  ASSERT_EQ(service.push.requests, 0);
  const auto shown_at = [&](int level) {
    state().current_level = level;
    for (int i = 0; i < 3; ++i) QVInterruptions::Record_Level_End();
    const bool shown = state().qv_push->Maybe_Soft_Prompt_iOS();
    Play(0.5);
    return shown;
  };
  EXPECT_FALSE(shown_at(11));
  EXPECT_TRUE(shown_at(12));
  EXPECT_FALSE(state().qv_push->Maybe_Soft_Prompt_iOS());
  EXPECT_FALSE(shown_at(36));
  EXPECT_TRUE(shown_at(37));
  EXPECT_FALSE(shown_at(100)) << "twice at most on this system";
  EXPECT_TRUE(service.analytics.Find("ios_push_prompt_shown"));

  engine::FindAny<QV_Soft_iOS_Prompt_View>()->Allow_Pressed();
  EXPECT_EQ(ZSecurePrefs::GetString("push_ask_point"), "soft_L37");
  EXPECT_EQ(Stored("push_os_ask_level"), 100);
  EXPECT_EQ(Stored("android_push_asks"), 2) << "the card has counted itself";
}

TEST_F(PushTest, TheFirstTokenSetsTheReminderUnlessThePlayerTurnedItOff) {
  Launch();
  service.push.Deliver("token-1");
  Play(0.1);
  EXPECT_EQ(ZSecurePrefs::GetString("push_fcm"), "token-1");
  EXPECT_EQ(ZSecurePrefs::GetString("push"), "on");
  EXPECT_EQ(ZSecurePrefs::GetString("reminder_24_time"), "9:0") << "the hour of the install";

  for (const char* key : {"push_fcm", "reminder_24_time"}) ZSecurePrefs::DeleteKey(key);
  state().daily_reminders_state = false;
  ZSecurePrefs::SetInt("reminder_user_off", 1);
  service.push.Deliver("token-2");
  Play(0.1);
  EXPECT_EQ(ZSecurePrefs::GetString("push_fcm"), "token-2");
  EXPECT_FALSE(ZSecurePrefs::HasKey("reminder_24_time"));
}

}  // namespace
}  // namespace QV
