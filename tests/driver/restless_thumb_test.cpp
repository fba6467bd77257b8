// Who taps on after an attempt has ended means the board. Whatever comes up there under the thumb, nothing may be
// spent, asked of the phone or opened outside the game; and PLAY answers as soon as it stands.
#include <gtest/gtest.h>

#include <map>
#include <random>

#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "core/testers.h"
#include "game/dot_game_manager.h"
#include "game/outcome/outcome.h"
#include "game/outcome/plus_manager.h"
#include "menu/buttons.h"
#include "menu/menu_manager.h"
#include "menu/replay.h"
#include "platform/ads_stand_in.h"
#include "platform/stand_ins.h"
#include "tests/phone.h"

namespace QV {
namespace {

using engine::Vec2;

class RestlessThumb : public testing::Test {
 protected:
  static constexpr int kSkips = 3;

  RestlessThumb() {
    QVTesters::Compiled_On = true;  // for whom every offer comes
    service.ads.exists = service.share_sheet.exists = service.review.exists = service.games.exists = true;
    service.notifications.exists = true;
  }
  ~RestlessThumb() override {
    QVTesters::Compiled_On = false;
    engine::Screen::Set(1284, 2778);
  }
  QVPreferences& state() { return phone.state(); }

  void Launch() {
    phone.Launch(Phone::kToMenu);
    for (const auto& [key, value] : {std::pair{"currentLevel", "40"},
                                     {"install_date", "01_02_2026"},
                                     {"played_dates", "02_01_2026,02_02_2026,02_03_2026"},
                                     {"play_streak", "4"},
                                     {"last_streak_date", "05_03_2026"},
                                     {"plus_about_view", "yes"},
                                     {"force_continue_offer", "1"},
                                     {"force_pass_share", "1"}})
      ZSecurePrefs::SetString(key, value);
    ZSecurePrefs::SetInt("skip_level_count", kSkips);
    phone.Launch(10);  // an ad may open it
  }
  void Play_Rounds() {
    state().menu_manager->replay->Plus_Pressed();
    phone.Play(1);
    engine::FindAny<PlusManager>()->Play_Pressed();
    phone.Play(2);
    state().plus_lives_left = 1;
  }
  void End_Attempt(bool passed) {
    if (engine::Scenes::Current() != "Game") state().LoadNextSceneAsync("Game"), phone.Play(2);
    const auto game = engine::FindAny<DotGameManager>();
    ASSERT_TRUE(game);
    passed ? game->outcome->Level_Passed() : game->outcome->Level_Failed();
  }
  void Tap(Vec2 at, double held = 0.08) {
    engine::Input::Press(1, at);
    phone.Play(held);
    engine::Input::Release(1);
    phone.Play(Phone::kFrame);
  }
  void Tap_On(std::mt19937& random, double seconds) {
    const auto between = [&](double a, double b) { return std::uniform_real_distribution(a, b)(random); };
    for (double t = 0; t < seconds;) {
      const double period = between(0.2, 0.45);
      Tap({static_cast<float>(between(0.1, 0.9) * engine::Screen::width()),
           static_cast<float>(between(0.08, 0.5) * engine::Screen::height())});
      phone.Play(period - 0.1);
      t += period;
    }
  }
  std::string Spent() {
    std::string spent;
    const auto note = [&](const char* what, bool happened) {
      if (happened) spent += std::string(what) + " ";
    };
    note("skip", state().skip_level_count < kSkips);
    note("ad", std::ranges::count(service.ads.shown, platform::AdFormat::Rewarded) > 0);
    note("share", !service.share_sheet.shares.empty());
    note("review", service.review.launched > 0);
    note("link", !service.device.opened.empty());
    note("board", !service.games.screens.empty());
    note("settings", service.notifications.settings_opened > 0);
    return spent;
  }

  Phone phone;
  platform::StandIns service = platform::StandIns::Get();
};

TEST_F(RestlessThumb, SpendsNothingAndLeavesNowhere) {
  constexpr int kRuns = 3;
  const std::map<std::string, std::function<void()>> starts{
      {"arrival", [this] { phone.Launch(1); }},
      {"fail", [this] { End_Attempt(false); }},
      {"pass", [this] { End_Attempt(true); }},
      {"last life", [this] { Play_Rounds(), End_Attempt(false); }},
  };
  for (const auto& [width, height] : {std::pair{1284, 2778}, {1080, 1920}, {1536, 2048}})
    for (const auto& [what, start] : starts)
      for (int run = 0; run < kRuns; ++run) {
        std::mt19937 random(static_cast<unsigned>(run));
        engine::Screen::Set(width, height);
        Launch();
        start();
        if (HasFatalFailure()) return;
        Tap_On(random, 12);
        EXPECT_EQ(Spent(), "") << what << " on " << width << "x" << height << ", run " << run;
      }
}

TEST_F(RestlessThumb, FindsPlayAsSoonAsItStands) {
  Launch();
  End_Attempt(false);
  while (engine::Scenes::Current() != "Menu") phone.Play(Phone::kFrame);
  const Ref<engine::Object> play = state().menu_manager->buttons->play_button;
  const double came = engine::Time::unscaled_now();
  while (!state().isReloading() && engine::Time::unscaled_now() < came + 5) {
    Tap(play->find<engine::Rect>()->on_screen().centre());
    phone.Play(0.1);
  }
  EXPECT_LT(engine::Time::unscaled_now() - came, 1.2);
}

}  // namespace
}  // namespace QV
