#include <gtest/gtest.h>

#include "tests/driver/driver.h"

namespace QV {
namespace {

// From a fresh install, as a person would: what starts by itself is played, else cards are closed and Play is tapped. A
// failed level is played again until it is passed.
TEST(PlaysTheRoad, FromTheFirstLaunchToLevelSixty) {
  Driver driver;
  driver.Do("launch");
  int fails = 0;
  while (driver.State("level") != "61") {
    if (driver.State("scene") != "Game") {
      ASSERT_TRUE(driver.Until("scene=Menu", 5));
      if (!driver.Until("scene=Game", 2)) {
        while (!driver.State("card").empty() && driver.Tap("Close").empty()) driver.Step(60);
        ASSERT_EQ(driver.Tap("PLAY"), "") << driver.Do("state");
      }
      ASSERT_TRUE(driver.Until("scene=Game", 5)) << driver.Do("state");
    }
    const std::string level = driver.State("level");
    const std::string answer = driver.Do("autoplay");
    if (answer != "passed") {
      ASSERT_LT(++fails, 40) << "level " << level << ": " << answer;
    }
    driver.Step(30);
    for (int i = 0; i < 1200 && driver.State("over") == "true"; ++i) driver.Step(1);
  }
  EXPECT_EQ(driver.Do("stored currentLevel"), "61");
}

}  // namespace
}  // namespace QV
