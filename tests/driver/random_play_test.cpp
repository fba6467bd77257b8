#include <gtest/gtest.h>

#include <random>

#include "core/preferences.h"
#include "platform/stand_ins.h"
#include "tests/driver/driver.h"

namespace QV {
namespace {

constexpr int kPlayers = 40, kActs = 300;

class Restless {
 public:
  explicit Restless(unsigned seed) : random_(seed) {}

  void Play() {
    Do("clock 2026-03-" + std::to_string(10 + Any(10)) + "T0" + std::to_string(Any(10)) + ":00:00Z");
    if (Any(2)) Do("store currentLevel=" + std::to_string(1 + Any(500)));
    if (Any(2)) Do("store install_date=01_02_2026");
    for (const char* service : {"remote_config", "ads", "push", "notifications", "games"})
      Do("service " + std::string(service) + " " + One({"ok", "fail", "late", "twice", "never", "thread"}));
    Do("service crash_reports ok");
    Do("launch");
    for (int i = 0; i < kActs; ++i) Act();
  }

  // Whatever stands in the way, a few taps lead on to a level.
  bool Finds_A_Level() {
    for (const char* last : {"pause off", "focus on", "release", "step 1200"}) Do(last);
    for (int i = 0; i < 12; ++i) {
      const std::string state = Do("state");
      if (state.find(R"("scene":"Game")") != std::string::npos && state.find(R"("over":false)") != std::string::npos)
        return true;
      for (const char* way : {"Not now", "Later", "Close", "Close_Settings", "PLAY"}) Do("tap " + std::string(way));
      Do("step 120");
    }
    return false;
  }

 private:
  int Any(int below) { return static_cast<int>(random_() % static_cast<unsigned>(below)); }
  std::string One(std::vector<std::string> of) {
    return of[static_cast<std::size_t>(Any(static_cast<int>(of.size())))];
  }
  std::string Somewhere() { return std::to_string(Any(1284)) + " " + std::to_string(Any(2778)); }
  std::string Do(const std::string& command) { return driver_.Do(command); }

  void Act() {
    switch (Any(12)) {
      case 0:
        Do(One({"focus off", "focus on", "pause on", "pause off"}));
        break;
      case 1:
        if (Any(20) == 0) Do(One({"relaunch", "link https://jj2.example/c/12"}));
        break;
      case 2:
        Do("tap " + One({"PLAY", "Settings_Button", "DAILY", "Close_Settings", "2D Mode", "Dark Mode", "Close"}));
        break;
      case 3:
        Do("press " + Somewhere()), Do("step 2"), Do("move " + Somewhere()), Do("release");
        break;
      default:
        Do("tap 642 700"), Do("step " + std::to_string(1 + Any(60)));
    }
  }

  std::mt19937 random_;
  Driver driver_;
};

TEST(RandomPlay, NeitherFailsNorEndsInADeadEnd) {
  for (unsigned seed = 1; seed <= kPlayers; ++seed) {
    Restless player(seed);
    player.Play();
    EXPECT_TRUE(player.Finds_A_Level()) << seed;
    for (const auto& failure : platform::StandIns::Get().crash_reports.received().failures)
      ADD_FAILURE() << seed << ": " << failure;
  }
}

}  // namespace
}  // namespace QV
