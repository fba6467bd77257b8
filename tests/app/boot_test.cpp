#include <gtest/gtest.h>

#include "core/ddol.h"
#include "core/preferences.h"
#include "core/sim_volume.h"
#include "core/stored_fields.h"
#include "core/theming.h"
#include "progress/play_time_manager.h"
#include "social/google_play_services.h"
#include "tests/phone.h"

namespace QV {
namespace {

TEST(Boot, FirstLaunchWritesEveryKeyAndReachesTheMenu) {
  Phone phone;
  phone.Launch();
  phone.Play(0.3);
  EXPECT_TRUE(phone.state().loaded);
  EXPECT_FALSE(phone.state().qv_theming->enabled()) << "managers come 0.4 s after the load";
  EXPECT_NE(engine::Scenes::Current(), "Menu") << "the menu waits for the managers";
  phone.Play(0.4);
  QVPreferences& state = phone.state();
  EXPECT_EQ(engine::Scenes::Current(), "Menu");
  EXPECT_TRUE(state.qv_theming->enabled());
  EXPECT_FALSE(state.qv_sim_volume->enabled());
  EXPECT_TRUE(state.qv_google_play_services);

  for (const StoredField& row : Stored_Fields())
    EXPECT_TRUE(row.pattern != StoredField::Pattern::Kept || ZSecurePrefs::HasKey(row.key)) << row.key;
  const std::pair<const char*, const char*> stored[] = {
      {"install_date", "06_03_2026"}, {"install_hour", "9"},          {"stats_available", "1"},
      {"install_version", "2.0.0"},   {"ab_test_group", "1"},         {"user_session_count", "1"},
      {"currentLevel", "1"},          {"free_skip_ads", "3"},         {"sound_on", "1"},
      {"fail_count_final", "1"},      {"played_dates", "03_06_2026"}, {"levels_passed_06_03_2026", "0"}};
  for (const auto& [key, value] : stored) EXPECT_EQ(ZSecurePrefs::GetString(key), value) << key;
  EXPECT_EQ(state.current_level, 1);
  EXPECT_EQ(state.user_session_count, 1);
  EXPECT_EQ(state.ads_collapsible_id.size(), 36u);
  EXPECT_TRUE(state.first_session && state.sound_on && state.vibrate_on && state.installed_on_new_build);
}

TEST(Boot, LaterLaunchesReadBackWhatWasStored) {
  Phone phone;
  phone.Launch(Phone::kToMenu);
  const std::pair<const char*, const char*> stored[] = {
      {"currentLevel", "42"},    {"dark_mode", "5"},   {"user_rated", "YES"},
      {"user_shared", "yes"},    {"play_streak", "7"}, {"custom_dot_color", "1ABC9C"},
      {"d3_session_level", "9"}, {"push_state", "on"}, {"install_version", "1.10"}};
  for (const auto& [key, value] : stored) ZSecurePrefs::SetString(key, value);
  phone.state().qv_play_time_manager->totalPlayTime = 2e7;  // months; saved when the player leaves
  phone.state().dots_shot = 12;
  const std::string id = phone.state().ads_collapsible_id;
  phone.Launch(Phone::kToMenu);
  QVPreferences& state = phone.state();
  EXPECT_EQ(state.current_level, 42);
  EXPECT_TRUE(state.dark_mode) << "any number but 0";
  EXPECT_FALSE(state.user_rated) << "only the very word";
  EXPECT_TRUE(state.user_has_shared);
  EXPECT_EQ(state.play_streak, 7);
  EXPECT_EQ(state.dots_shot, 12);
  EXPECT_GT(state.qv_play_time_manager->totalPlayTime, 2e7) << "goes on counting frames";
  EXPECT_EQ(state.custom_dot_color, "1ABC9C");
  EXPECT_EQ(state.session_level[3], 9);
  EXPECT_FALSE(state.installed_on_new_build);
  EXPECT_EQ(state.ads_collapsible_id, id);
  EXPECT_EQ(state.user_session_count, 2);
  EXPECT_TRUE(state.first_session);

  phone.Set_Time(2026, 3, 7);
  ZSecurePrefs::SetString("currentLevel", "none");
  state.dots_landed = 185, state.dots_shot = 137, state.levels_failed = 6;  // as earlier versions counted
  phone.Launch(Phone::kToMenu);
  EXPECT_FALSE(phone.state().first_session);
  EXPECT_EQ(ZSecurePrefs::GetString("currentLevel"), "1");
  EXPECT_EQ(phone.state().dots_shot, 191) << "more dots can't land than were shot";
}

TEST(Boot, AFailingStepLosesNothing) {
  Phone phone;
  phone.Launch(Phone::kToMenu);
  ZSecurePrefs::SetInt("skill_rating", 900);
  ZSecurePrefs::SetInt("dots_shot", 50);
  QVPreferences& state = phone.state();
  Load_Step("skill_rating", [] { throw std::runtime_error("no memory"); });
  state.Read_Fields();
  EXPECT_EQ(state.dots_shot, 50) << "the next step runs";
  state.skill_rating = 0;
  state.Keep(&QVPreferences::skill_rating);
  EXPECT_EQ(ZSecurePrefs::GetInt("skill_rating"), 900) << "what was not loaded is not written back";
}

TEST(Boot, LeavingBeforeTheLoadWritesNothing) {
  Phone phone;
  phone.Launch(Phone::kToMenu);
  phone.state().promo_share_counter = 4;
  engine::App::Pause(true);
  engine::App::Pause(false);
  phone.Quit();
  const std::string before = phone.File();
  phone.Launch();
  engine::App::Focus(false);
  engine::App::Pause(true);
  phone.Quit();
  EXPECT_EQ(phone.File(), before);
  phone.Launch();
  phone.Play(0.2);  // loaded, but the play clock has not started
  phone.Quit();
  phone.Launch(Phone::kToMenu);
  EXPECT_EQ(phone.state().promo_share_counter, 5) << "4, and this arrival in the menu";
  EXPECT_GT(phone.state().totalPlayTime, 0.1);
}

TEST(Boot, CountersAtTheirLimitOverflowNowhere) {
  Phone phone;
  phone.Launch(Phone::kToMenu);
  std::vector<std::string_view> counts;
  for (const StoredField& row : Stored_Fields())
    if (std::holds_alternative<int QVPreferences::*>(row.field)) counts.push_back(row.key);
  counts.push_back("currentLevel");
  for (const std::string_view key : counts) ZSecurePrefs::SetInt(key, std::numeric_limits<int>::max());
  phone.Launch(Phone::kToMenu);
  phone.state().LoadNextSceneAsync("Game");
  phone.Play(2);
  EXPECT_EQ(engine::Scenes::Current(), "Game");
  for (const std::string_view key : counts) EXPECT_GE(ZSecurePrefs::GetInt(key), 0) << key;
}

TEST(Boot, LeavingAtAnyMomentOfItLosesNothing) {
  Phone phone;
  phone.Launch(Phone::kToMenu);
  std::vector<std::string_view> counts;
  for (const StoredField& row : Stored_Fields())
    if (std::holds_alternative<int QVPreferences::*>(row.field)) counts.push_back(row.key);
  for (const std::string_view key : counts) ZSecurePrefs::SetInt(key, 7);
  ZSecurePrefs::SetFloat("TotalPlayTime", 5000);
  engine::Store::Get().Save();
  phone.Kill();
  phone.Launch(Phone::kToMenu);
  std::erase_if(counts, [](std::string_view key) {
    return key.ends_with("_counter") || ZSecurePrefs::GetInt(key) != 7;  // the menu's own
  });
  EXPECT_GT(counts.size(), 20u);

  const std::pair<const char*, void (*)(Phone&)> ways[] = {{"quit", [](Phone& p) { p.Quit(); }},
                                                           {"killed", [](Phone& p) { p.Kill(); }},
                                                           {"sent away and killed", [](Phone& p) {
                                                              engine::App::Focus(false);
                                                              engine::App::Pause(true);
                                                              p.Kill();
                                                            }}};
  for (int frames = 0; frames < 40; ++frames)
    for (const auto& [way, leave] : ways) {
      SCOPED_TRACE(std::string(way) + " after " + std::to_string(frames) + " frames");
      phone.Launch();
      for (int i = 0; i < frames; ++i) engine::App::Frame(Phone::kFrame);
      leave(phone);
      phone.Launch(5 * Phone::kFrame);
      for (const std::string_view key : counts) ASSERT_EQ(ZSecurePrefs::GetInt(key), 7) << key;
      ASSERT_GE(phone.state().totalPlayTime, 5000);
    }
}

TEST(Boot, OneLaunchIsOneSessionWhicheverFocusComesFirst) {
  for (const bool platform_first : {true, false}) {
    Phone phone;
    phone.Launch();
    if (platform_first) engine::App::Focus(true);
    phone.Play(1);
    if (!platform_first) engine::App::Focus(true);
    EXPECT_EQ(phone.state().user_session_count, 1);
    engine::App::Focus(false);
    phone.state().inter_ads_this_session = 3;
    phone.Set_Time(2026, 3, 6, 9, 4);
    engine::App::Focus(true);
    EXPECT_EQ(phone.state().user_session_count, 2);
    EXPECT_EQ(phone.state().inter_ads_this_session, 3);
    engine::App::Focus(false);
    phone.Set_Time(2026, 3, 6, 9, 10);
    engine::App::Focus(true);
    EXPECT_EQ(phone.state().inter_ads_this_session, 0) << "five minutes away begin a new session";
  }
}

TEST(Boot, OnlyALongAbsenceOfASettledPlayerMayOpenWithAnAd) {
  using P = QVPreferences;
  const std::pair<const char*, void (*)(P&)> refusals[] = {
      {"", [](P&) {}},
      {"install day", [](P& p) { p.first_session = true; }},
      {"early level", [](P& p) { p.current_level = 30; }},
      {"few days", [](P& p) { p.total_play_dates = 2; }},
      {"switched off", [](P& p) { p.app_open_ads_enabled = false; }},
      {"an ad just closed", [](P& p) { p.qv_play_time_manager->time_between_app_open_ads = 200; }},
      {"back from a share", [](P& p) { p.qv_ddol->ignoreFocus = true; }}};
  Phone phone;
  phone.Launch(Phone::kToMenu);
  engine::App::Focus(true);
  P& state = phone.state();
  for (const auto& [why, refuse] : refusals) {
    state.first_session = false;
    state.current_level = 31;
    state.total_play_dates = 3;
    state.app_open_ads_enabled = true;
    state.qv_play_time_manager->time_between_app_open_ads = 300;
    refuse(state);
    ZSecurePrefs::DeleteKey("app_open_day");
    engine::App::Focus(false);
    engine::App::Focus(true);
    EXPECT_EQ(ZSecurePrefs::HasKey("app_open_day"), *why == '\0') << why;
    EXPECT_FALSE(state.qv_ddol->ignoreFocus);
  }
}

TEST(Boot, LeavingNotesWhereThePlayerWas) {
  struct {
    int scene;
    bool failed, passed, replay;
    const char *screen, *exit;
  } const cases[] = {{1, true, false, false, "failed", "failed"},
                     {1, false, true, false, "passed", "passed"},
                     {1, true, false, true, "", "menu"},
                     {2, true, false, false, "", "mid_level"}};
  Phone phone;
  phone.Launch(Phone::kToMenu);
  for (const auto& c : cases) {
    QVPreferences& state = phone.state();
    state.Choose_Attempt(c.replay ? Whose::Replay : Whose::OwnLevel, 1);
    state.last_scene = c.scene, state.level_failed = c.failed, state.level_passed = c.passed;
    engine::App::Pause(true);
    EXPECT_EQ(ZSecurePrefs::GetString("last_exit_screen_state"), c.screen);
    EXPECT_EQ(ZSecurePrefs::GetString("d0_exit_reason"), c.exit);
    engine::App::Pause(false);
  }
  EXPECT_EQ(ZSecurePrefs::GetString("last_exit").substr(0, 11), "2026-03-06T");

  ZSecurePrefs::DeleteAll();
  ZSecurePrefs::Resetting = true;  // a full reset: nothing is written behind it
  phone.Quit();
  EXPECT_TRUE(engine::Store::Get().values().empty());
}

TEST(Boot, ALinkToAFarLevelIsAnsweredOnceTheMenuIsUp) {
  Phone phone;
  engine::App::OpenedWithLink("https://play.tarnwick.example/jj2/l/77");
  phone.Launch();
  phone.Play(0.3);
  std::string seen_in;
  phone.state().Once_Up([&] { seen_in = engine::Scenes::Current(); });
  phone.Play(0.5);
  EXPECT_EQ(seen_in, "Menu") << "the boot's scene would have taken it along";
  EXPECT_EQ(phone.state().pending_challenge_level, 0);
  phone.state().current_level = 100;
  engine::App::OpenedWithLink("https://play.tarnwick.example/jj2/l/77");
  phone.Play(0.1);
  EXPECT_EQ(phone.state().replaying_level, 77);
}

}  // namespace
}  // namespace QV
