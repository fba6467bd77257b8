// Every card of the menu, as players and testers open it.
#include <gtest/gtest.h>

#include <regex>

#include "core/alert_view_manager.h"
#include "core/preferences.h"
#include "engine/app.h"
#include "engine/input.h"
#include "engine/interface.h"
#include "menu/views/level_picker.h"
#include "tests/driver/driver.h"

namespace QV {
namespace {

void To_The_Menu(Driver& driver) {
  for (const char* line : {"store currentLevel=40", "store install_date=02_01_2026", "store played_dates=03_06_2026",
                           "launch", "until scene=Menu 15", "step 150"})
    ASSERT_EQ(driver.Do(line), "ok") << line;
}

TEST(Cards, AreWiredAndGoWithTheBackKey) {
  Driver driver;
  To_The_Menu(driver);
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

TEST(Cards, KeepTheirKeysUnderTheThumb) {
  Driver driver;
  To_The_Menu(driver);
  driver.Do("card levels"), driver.Step(90);
  const auto picker = engine::FindAny<QVLevelPicker>();
  const auto key = picker->card_view->find_in_children<engine::Button>(true);  // any: they move together
  const auto place = [&] { return key->object().find<engine::Rect>()->on_screen().centre(); };
  const engine::Vec2 before = place();
  ASSERT_FALSE(picker->replay_button->active());
  driver.Do("tap 2"), driver.Do("tap 7");
  EXPECT_TRUE(picker->replay_button->active()) << "the card has grown";
  EXPECT_EQ(place(), before);
  EXPECT_EQ(picker->level_text->text(), "Replay Level 27");
}

// Who has passed them all stands, by the books, on one more.
TEST(Cards, SpeakOfNoLevelBeyondTheLast) {
  Driver driver;
  for (const char* line : {"store currentLevel=501", "store completion_told_at=500", "launch", "until scene=Menu 15"})
    ASSERT_EQ(driver.Do(line), "ok") << line;
  for (const std::string& card : Driver::Cards()) {
    if (card == "jump") continue;  // offered long before
    ASSERT_EQ(driver.Do("card " + card), "ok");
    driver.Step(90);
    EXPECT_FALSE(std::regex_search(driver.Do("tree"), std::regex("\"text\":\"[^\"]*501"))) << card;
    driver.Tap("Close");
    driver.Step(60);
  }
}

}  // namespace
}  // namespace QV
