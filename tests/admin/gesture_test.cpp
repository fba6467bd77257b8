#include <gtest/gtest.h>

#include "admin/admin_testing_view.h"
#include "core/secure_prefs.h"
#include "core/testers.h"
#include "engine/app.h"
#include "engine/device.h"
#include "engine/input.h"
#include "engine/interface.h"

namespace QV {
namespace {

struct GestureTest : testing::Test {
  void SetUp() override {
    engine::App::Launch({.store_path = "", .boot = [] {}, .sound = false});
    ZSecurePrefs::Initialize("password", "saltsalt");
    Tester_Build(true);
    QVAdminTestingGesture::Install();
  }
  void TearDown() override {
    Tester_Build(false);
    engine::App::Quit();
  }
  static void Tester_Build(bool on) { QVTesters::Compiled_On = engine::Device::Get().development_build = on; }
  static void Press(float x, float y, double then_wait = 0.3) {
    engine::Input::Press(1, {x * engine::Screen::width(), y * engine::Screen::height()});
    engine::App::Frame(0.01);
    engine::Input::Release(1);
    engine::App::Frame(then_wait);
  }
  static void Corner(int times) {
    while (times-- > 0) Press(0.1f, 0.9f);
  }
  static std::size_t Panels() { return engine::FindAll<QVAdminTestingView>().size(); }
};

TEST_F(GestureTest, FiveQuickPressesInTheCornerOpenThePanel) {
  Corner(4);
  Press(0.18f, 0.9f);  // on the border
  Corner(3);
  Press(0.1f, 0.9f, 2.5);
  Corner(4);
  EXPECT_EQ(Panels(), 0u);
  Corner(3);
  EXPECT_EQ(Panels(), 1u);
}

TEST_F(GestureTest, PlayersHaveNoPanel) {
  engine::FindAny<QVAdminTestingGesture>()->object().Destroy();
  engine::Device::Get().development_build = false;  // the switch was left on by mistake
  QVAdminTestingGesture::Install();
  Tester_Build(false);
  QVAdminTestingGesture::Install();
  EXPECT_FALSE(engine::FindAny<QVAdminTestingGesture>());
}

}  // namespace
}  // namespace QV
