#include "ads/advertising_manager.h"
#include "ads/fps_counter.h"
#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "engine/guard.h"
#include "engine/scenes.h"
#include "remote/install_referrer_reader.h"
#include "telemetry/perf_probe.h"
#include "tests/remote/online.h"

namespace QV {
namespace {

class WatchersTest : public OnlineTest {
 protected:
  ~WatchersTest() override {
    QVPerfProbe::probe_enabled = false;
    QVPerfProbe::force_level_on_launch = 0;
  }
  static void Frames(int count, double seconds) {
    for (int i = 0; i < count; ++i) engine::App::Frame(seconds);
  }
  static void Open_Level() {
    state().LoadNextSceneAsync("Game");
    Play(1);
    ASSERT_EQ(engine::Scenes::Current(), "Game");
  }
};

TEST_F(WatchersTest, TakesTheBannerOffASlowLevelUntilTheFramesRecover) {
  Launch();
  Open_Level();
  const QVFPSCounter& guard = *state().qv_fps_counter;
  Frames(10, 0.2);
  engine::App::Pause(true);
  engine::App::Frame(600);
  engine::App::Pause(false);
  EXPECT_FALSE(guard.hidden_banner_game_view);  // the first levels have 2.2 seconds, and a pause is no slow frame
  Frames(5, 0.2);
  EXPECT_TRUE(guard.hidden_banner_game_view);
  EXPECT_TRUE(service.analytics.Find("low_fps_banner_off"));
  Play(0.3);
  EXPECT_TRUE(guard.hidden_banner_game_view);
  Play(0.7);
  EXPECT_FALSE(guard.hidden_banner_game_view);
  EXPECT_TRUE(service.analytics.Find("low_fps_banner_back_on"));

  state().Choose_Attempt(Whose::Replay, 1);
  Frames(40, 0.2);
  EXPECT_FALSE(guard.hidden_banner_game_view);
}

TEST_F(WatchersTest, ReadsOnceWhereTheInstallCameFrom) {
  service.install_referrer.manner.succeeds = true;
  service.install_referrer.referrer = "utm_source%3Din_app_share%26l%3D1";
  Phone::Launch(0.1);
  QVInstallReferrerReader::Persist_Pending();
  EXPECT_EQ(ZSecurePrefs::GetString("install_referrer_source"), "our_share");
  EXPECT_EQ(state().pending_challenge_level, 1);

  service.install_referrer.referrer = "utm_source=newsletter";
  Phone::Launch(0.1);
  QVInstallReferrerReader::Persist_Pending();
  EXPECT_EQ(ZSecurePrefs::GetString("install_referrer_source"), "our_share");
}

TEST_F(WatchersTest, MeasuresFramesFromTheLevelItIsGiven) {
  QVPerfProbe::probe_enabled = true;
  QVPerfProbe::force_level_on_launch = 120;
  engine::TakeLog();
  Launch();
  EXPECT_EQ(state().current_level, 120);
  QVPerfProbe::Mark_Input();
  ++state().fail_count;
  Play(10);
  std::string log;
  for (const std::string& line : engine::TakeLog()) log += line + "\n";
  for (const char* part :
       {"QVPERF|HEADER|platform=Android", "QVSTATE|launch| version=2.0.0 level=120", "fail_count 0->1",
        "QVPERF|1|level=120 scene=Menu", " meanFps=60.0 ", "ms/1f", "HEALTHY", "QVSTATE|periodic|"})
    EXPECT_NE(log.find(part), log.npos) << part << "\n" << log;
}

}  // namespace
}  // namespace QV
