#include <gtest/gtest.h>

#include "admin/admin_testing_view.h"
#include "admin/journey_keys.h"
#include "ads/house_ads.h"
#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "core/testers.h"
#include "engine/engine.h"
#include "engine/screen/screen.h"
#include "platform/stand_ins.h"
#include "remote/experiment_arms.h"
#include "social/notification_manager.h"
#include "social/reminder_record.h"
#include "social/share_cards.h"
#include "social/share_record.h"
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
  static std::vector<engine::Ref<engine::Button>> Buttons() {
    return Panel().object().child("Panel/Body")->all_in_children<engine::Button>();
  }
  static std::string Label(const engine::Ref<engine::Button>& button) {
    return button->object().find_in_children<engine::Text>()->text();
  }
  static std::vector<std::string> Labels() {
    std::vector<std::string> labels;
    std::ranges::transform(Buttons(), std::back_inserter(labels), Label);
    return labels;
  }
  // Also what lies outside the window.
  void Press(const std::string& label) {
    const auto buttons = Buttons();
    const auto found = std::ranges::find(buttons, label, Label);
    ASSERT_NE(found, buttons.end()) << label;
    (*found)->on_click();
    driver.Step(2);
  }
  void Until_Closed() {
    driver.Step(60);
    EXPECT_FALSE(engine::App::running());
    engine::App::Quit();  // the window does it
  }
  // Everything that a test parks, as it is stored.
  static std::map<std::string, std::string> Journey() {
    std::map<std::string, std::string> stored;
    for (const auto& key : ParkedKeys())
      if (ZSecurePrefs::HasKey(key)) stored[key] = ZSecurePrefs::GetString(key);
    return stored;
  }

  Driver driver;
};

TEST_F(PanelTest, ATestEndsWithTheRealSaveAsItWas) {
  Do("store vv_stars_level_48=2");
  Do("store plus_top_score=17");
  Do("store zoom_level=1");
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
  const char* const won[] = {"vv_stars_level_1", "zoom_card_due", "completion_told_at", "streak_repair_for",
                             "what_only_a_later_version_gives"};
  for (const char* key : won) ZSecurePrefs::SetInt(key, 3);
  EXPECT_EQ(Stored("zoom_level"), "1") << "settings are lent";
  ZSecurePrefs::SetInt("zoom_level", 3);
  ZSecurePrefs::SetString("exp_phoenix717_arm", "phoenix");
  ZSecurePrefs::SetString("push_auth_status", "denied");
  Panel().Exit_Test_Mode();
  Until_Closed();
  Do("stored currentLevel");
  EXPECT_EQ(Journey(), real);
  for (const char* key : won) EXPECT_FALSE(ZSecurePrefs::HasKey(key)) << key;
  EXPECT_EQ(Stored("push_auth_status"), "denied") << "the phone will not ask again";
}

TEST_F(PanelTest, SteppingThroughLevelsCanBeTakenBack) {
  Open();
  const auto real = Journey();
  Tap("MINIMISE");
  Tap("Test_Inc_Level");
  EXPECT_EQ(FindPreferences()->current_level, 41);
  Panel().Exit_Test_Mode();
  Until_Closed();
  Do("stored currentLevel");
  EXPECT_EQ(Journey(), real);

  Open();
  ZSecurePrefs::SetInt("zoom_level", 3);
  ZSecurePrefs::SetString("exp_phoenix717_arm", "phoenix");
  QVTesters::kBackup.Set("currentLevel\0377\036");  // by an earlier build, which parked no settings
  Panel().Exit_Test_Mode();
  Until_Closed();
  EXPECT_EQ(Stored("currentLevel"), "7");
  EXPECT_EQ(Stored("install_date"), "absent");
  EXPECT_EQ(Stored("zoom_level"), "3");
  EXPECT_EQ(Stored("exp_phoenix717_arm"), "phoenix");
}

TEST_F(PanelTest, AFullResetDuringATestLeavesTheRealSaveToBeRestored) {
  Open();
  const auto real = Journey();
  Tap(">   ESTABLISHED      4");
  Tap("Day 14 · streak reward due");
  Until_Closed();
  Do("launch");
  Do("until scene=Menu 15");
  driver.Step(60);
  Do("alert reset_confirm_view|Reset jj 2?|All is lost.|Reset");
  driver.Step(60);
  Tap("Reset");
  Until_Closed();
  Open();
  EXPECT_EQ(FindPreferences()->current_level, 1);
  EXPECT_TRUE(QVTesters::Touched()) << "nobody takes it for a new player";
  Tap("RESTORE TO NORMAL");
  Until_Closed();
  Do("stored currentLevel");
  EXPECT_EQ(Stored("currentLevel"), "40");
  EXPECT_EQ(Stored("install_date"), real.at("install_date"));
}

TEST_F(PanelTest, RestoringWithoutATestSwitchesEveryModeOff) {
  const auto forced = [] {
    return QVShares::Tenure_Forced() + QVReminders::Forced_Words() + !QVShareCards::Draws_V2(FindPreferences());
  };
  for (const char* choice : {"force_tenure_share=1", "force_push_copy=1", "force_share_card_design=2"})
    Do(std::string("store ") + choice);
  Open();
  EXPECT_EQ(forced(), 3);
  QVTesters::Compiled_On = false;
  EXPECT_EQ(forced(), 0) << "in a build for players";
  QVTesters::Compiled_On = true;
  Tap("MODES");
  Tap(">   EXPERIENCE  -  7.1.7 core717");
  Tap("HOLDOUT");
  EXPECT_EQ(QVExperiments::Override(), "holdout");
  Tap("RESTORE TO NORMAL");
  EXPECT_EQ(QVExperiments::Override(), "");
  EXPECT_EQ(forced(), 0);
  EXPECT_FALSE(engine::FindAny<QVAdminTestingView>());
  EXPECT_TRUE(engine::App::running());
}

TEST_F(PanelTest, ALongListStaysWhereItWasScrolledTo) {
  Open();
  Tap("MODES");
  Press(">   TESTER OVERRIDES  -  ads, offers, banners");
  const auto place = [] { return Panel().object().child("Panel/Body")->find<engine::ScrollView>()->place(); };
  Panel().object().child("Panel/Body")->find<engine::ScrollView>()->set_place(0.5f);
  driver.Step(2);
  Press("App-open daily cap\nhonoured");
  EXPECT_NEAR(place(), 0.5f, 0.05f) << Panel().status;
  Tap("VIEWS");
  EXPECT_EQ(place(), 0);
}

TEST_F(PanelTest, TheGameGetsNoTouchUntilThePanelIsMinimised) {
  Do("store currentLevel=2");  // whose ring has room for two shots, whenever they come
  Open();
  EXPECT_EQ(driver.Tap("Play_Button"), "it is covered by Body");
  Tap("MINIMISE");
  Tap("Play_Button");
  Do("until scene=Game 5");
  driver.Step(120);
  const auto play = [&] {
    const int before = FindPreferences()->dots_shot;
    Do("tap 642 900");
    driver.Step(60);
    engine::Input::PutKey(engine::Key::Space, true), driver.Step(60);
    engine::Input::PutKey(engine::Key::Space, false), driver.Step(1);
    return FindPreferences()->dots_shot - before;
  };
  Tap("ADMIN");
  EXPECT_EQ(play(), 0);
  Tap("MINIMISE");
  EXPECT_EQ(play(), 8) << "two volleys of four";
}

TEST_F(PanelTest, AdsSharesAndRemindersHappenAtATap) {
  engine::OpenOffscreen();  // cards are drawn
  for (const char* service : {"ads", "notifications", "share_sheet"}) Do(std::string("service ") + service + " ok");
  Open();
  Tap("MODES");
  Press(">   PUSH COPY  -  7.1.7 pushcopy717");
  Press("TEST PUSH IN 10 s");
  EXPECT_TRUE(platform::StandIns::Get().notifications.scheduled.contains(QVNotificationManager::AbandonTestIdAndroid));
  Press(">   HOUSE ADS  -  7.1.7");
  Press("BLANK TEST ADS");
  Press("PREVIEW INTER");
  EXPECT_TRUE(QVHouseAds::full_screen_up);
  driver.Step(60);
  Tap("ADMIN");
  Press(">   SHARE CARDS  -  7.1.7");
  Press("PROGRESS CARD");
  driver.Step(300);
  EXPECT_EQ(platform::StandIns::Get().share_sheet.shares.size(), 1u) << Panel().status;
}

TEST_F(PanelTest, EveryViewOpens) {
  Open();
  Tap("VIEWS");
  for (const char* group : {"SCREENS", "PITCHES", "ALERTS", "MENU SCENE ONLY", "ELSEWHERE IN THE APP",
                            "DORMANT — nothing in the app opens these"})
    Press(std::string(">   ") + group);
  auto views = Labels();
  std::erase_if(views, [](const auto& label) { return label.starts_with("v   "); });
  EXPECT_GT(views.size(), 30u);
  for (const std::string& view : views) {
    Press(view);
    driver.Step(90);
    EXPECT_TRUE(Panel().peeking) << view << ": " << Panel().status;
    Tap("ADMIN");
  }
}

TEST_F(PanelTest, WhateverItWritesParksTheSaveFirst) {
  Do("store fail_count=4");
  const auto own = [] {
    auto stored = Journey();
    std::erase_if(stored, [](const auto& one) { return one.first.starts_with("force_"); });  // 0 once switched off
    return stored;
  };
  for (const auto& [fold, button] : {std::pair{"STICKY MONKEY  -  7.1.7", "PRIME STUCK"},
                                     {"STICKY MONKEY  -  7.1.7", "PRIME STALE"},
                                     {"JUMP AHEAD  -  7.1.7 jump717", "FORCE ON"},
                                     {"JUMP AHEAD  -  7.1.7 jump717", "OFFER NOW"},
                                     {"HOUSE ADS  -  7.1.7", "HOUSE ADS ONLY"}}) {
    Open();
    Tap("MODES");
    Press(std::string(">   ") + fold);
    const auto real = own();
    Press(button);
    driver.Step(60);  // a card writes once it was seen
    EXPECT_TRUE(QVAdminTestingView::Test_Active()) << button;
    EXPECT_NE(own(), real) << button;
    Panel().peeking = false;
    driver.Step(2);
    Tap("RESTORE TO NORMAL");
    Panel().Close_Panel();  // which does not keep the game from closing
    Until_Closed();
    Do("stored currentLevel");
    EXPECT_EQ(own(), real) << button;
  }
}

}  // namespace
}  // namespace QV
