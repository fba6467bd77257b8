#include "tests/player/sight.h"

#include "core/secure_prefs.h"
#include "tests/game/table.h"

namespace QV {
namespace {

struct Device {
  const char* name;
  int width, height;
};
constexpr Device kScreens[] = {{"tall phone", 1284, 2778},
                               {"narrow phone", 1080, 2520},
                               {"16:9", 1080, 1920},
                               {"8:5", 1200, 1920},
                               {"tablet", 1668, 2224}};

constexpr double kHome = 0.4;  // seconds until the view stands still
constexpr int kLookers = 8;    // of the work that run side by side

class Sight : public LevelTable, public testing::WithParamInterface<int> {
 protected:
  ~Sight() override { engine::Screen::Set(1284, 2778); }

  void Look_At(int level) {
    phone.state().current_level = level;
    phone.state().LoadNextSceneAsync("Game");
    phone.Play(kHome);
    table = engine::FindAny<DotGameManager>();
    ASSERT_TRUE(table);
    for (const std::string& fault : player::Out_Of_Sight(*table)) ADD_FAILURE() << fault;
  }
};

TEST_P(Sight, HidesNothingThatDecidesALevel) {
  phone.Launch(Phone::kToMenu);
  phone.state().first_session = false;
  phone.state().LoadNextSceneAsync("Game");
  phone.Play(1);  // the first hub comes from the menu
  for (const bool solid : {true, false}) {
    ZSecurePrefs::SetInt("view_3d", solid);
    for (const Device& screen : kScreens) {
      engine::Screen::Set(screen.width, screen.height);
      for (int level = 1 + GetParam(); level <= Policy::JJ2Ladder::kLevels; level += kLookers) {
        SCOPED_TRACE("level " + std::to_string(level) + (solid ? ", 3D, " : ", flat, ") + screen.name);
        Look_At(level);
      }
    }
  }
}

INSTANTIATE_TEST_SUITE_P(, Sight, testing::Range(0, kLookers));

}  // namespace
}  // namespace QV
