// Every card of the menu, as players and testers open it.
#include <gtest/gtest.h>

#include "core/alert_view_manager.h"
#include "core/preferences.h"
#include "engine/app.h"
#include "engine/input.h"
#include "tests/driver/driver.h"

namespace QV {
namespace {

TEST(Cards, AreWiredAndGoWithTheBackKey) {
  Driver driver;
  for (const char* line : {"store currentLevel=40", "store install_date=02_01_2026", "store played_dates=03_06_2026",
                           "launch", "until scene=Menu 15", "step 150"})
    ASSERT_EQ(driver.Do(line), "ok") << line;
  const auto open = [] { return FindPreferences()->qv_alert_view_manager->Card_Name(); };
  ASSERT_EQ(open(), "");
  for (const std::string& card : Driver::Cards()) {
    SCOPED_TRACE(card);
    ASSERT_EQ(driver.Do("card " + card), "ok");
    driver.Step(90);
    EXPECT_NE(open(), "");
    EXPECT_EQ(engine::UnsetSceneRefs(), std::vector<std::string>());
    for (const bool down : {true, false}) engine::Input::PutKey(engine::Key::Back, down), driver.Step(1);
    driver.Step(60);
    EXPECT_EQ(open(), "");
  }
}

}  // namespace
}  // namespace QV
