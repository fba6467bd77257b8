#include <gtest/gtest.h>

#include "admin/admin_testing_view.h"
#include "admin/journey_keys.h"
#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "engine/engine.h"
#include "remote/experiment_arms.h"
#include "tests/driver/driver.h"

namespace QV {
namespace {

struct PanelTest : testing::Test {
  PanelTest() {
    Do("tester on");
    Do("store currentLevel=40");
    Do("store install_date=02_01_2026");
  }
  ~PanelTest() override { Do("tester off"); }

  std::string Stored(const std::string& key) { return driver.Do("stored " + key); }
  void Do(std::string_view command) {
    const std::string answer = driver.Do(command);
    EXPECT_FALSE(answer.starts_with("error")) << command << ": " << answer;
  }
  void Tap(std::string_view text) {
    EXPECT_EQ(driver.Tap(text), "") << text;
    driver.Step(2);
  }
  void Open() {
    if (!engine::App::running()) Do("launch");
    Do("until scene=Menu 15");
    driver.Step(60);
    for (int i = 0; i < QVAdminTestingGesture::RequiredTaps; ++i) Do("tap 20 2300");
    driver.Step(2);
  }
  static QVAdminTestingView& Panel() { return *engine::FindAny<QVAdminTestingView>(); }
  void Until_Closed() {
    driver.Step(60);
    EXPECT_FALSE(engine::App::running());
    engine::App::Quit();  // the window does it
  }
  // Everything that a test parks, as it is stored.
  static std::map<std::string, std::string> Journey() {
    std::map<std::string, std::string> stored;
    for (const auto& keys : {JourneyKeys(), Dated_Keys()})
      for (const auto& key : keys)
        if (ZSecurePrefs::HasKey(key)) stored[key] = ZSecurePrefs::GetString(key);
    return stored;
  }

  Driver driver;
};

TEST_F(PanelTest, ATestEndsWithTheRealSaveAsItWas) {
  Do("store vv_stars_level_48=2");
  Do("store plus_top_score=17");
  Open();
  const auto real = Journey();
  Tap(">   ESTABLISHED      4");
  Tap("Day 14 · streak reward due");
  FindPreferences()->current_level = 7;  // what the game still writes is lost
  ZSecurePrefs::SetInt("currentLevel", 7);
  Until_Closed();

  Open();
  EXPECT_EQ(FindPreferences()->current_level, 74);
  EXPECT_EQ(FindPreferences()->play_streak, 14);
  EXPECT_EQ(FindPreferences()->plus_top_score, 0);
  Tap("FRESH INSTALL AS A NEW PLAYER");
  Tap("TAP AGAIN - CLOSES THE APP");
  Until_Closed();

  Open();
  EXPECT_EQ(FindPreferences()->current_level, 1);
  ZSecurePrefs::SetInt("vv_stars_level_1", 3);
  Panel().Exit_Test_Mode();
  Until_Closed();
  Do("stored currentLevel");
  EXPECT_EQ(Journey(), real);
}

TEST_F(PanelTest, RestoringWithoutATestSwitchesEveryModeOff) {
  Open();
  Tap("MODES");
  Tap(">   EXPERIENCE  -  7.1.7 core717");
  Tap("HOLDOUT");
  EXPECT_EQ(QVExperiments::Override(), "holdout");
  Tap("RESTORE TO NORMAL");
  EXPECT_EQ(QVExperiments::Override(), "");
  EXPECT_FALSE(engine::FindAny<QVAdminTestingView>());
  EXPECT_TRUE(engine::App::running());
}

TEST_F(PanelTest, TheGameGetsNoTouchUntilThePanelIsMinimised) {
  Open();
  EXPECT_EQ(driver.Tap("Play_Button"), "it is covered by Body");
  Tap("MINIMISE");
  Tap("Play_Button");
  Do("until scene=Game 5");
}

}  // namespace
}  // namespace QV
