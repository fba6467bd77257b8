// Cards, toasts and the progress overlay, as they share their one slot.
#include <gtest/gtest.h>

#include <array>

#include "core/alert_view.h"
#include "core/preferences.h"
#include "platform/stand_ins.h"
#include "tests/phone.h"

namespace QV {
namespace {

constexpr double kIn = 0.5, kGone = 0.5;  // time for any entrance or exit
constexpr double kStands = 0.4;           // until what came up by itself takes presses

// Each test gets its own phone, launched as far as the menu, with first_session off and the Menu
// loaded again after that change.
class Alerts : public testing::Test {
 protected:
  Alerts() {
    phone.Launch(Phone::kToMenu);
    phone.state().first_session = false;
    Change_To("Menu");
  }
  QVAlertViewManager& slot() { return *phone.state().qv_alert_view_manager; }
  // The 0.3 seconds cover the whole change, so a test may look at the new scene, or at a refused
  // change, right after the call.
  void Change_To(const char* scene) {
    phone.state().LoadNextSceneAsync(scene);
    phone.Play(0.3);
  }
  // Create_Alert_View takes neither the overlay's label nor its delay, so both are set before it
  // is called. They are set for every kind, which lets one helper open all of them.
  void Open(AlertKind kind, const char* name, const char* second = "") {
    slot().progress_label = "One Moment...";
    slot().in_game_hud_delay = 3;
    slot().Create_Alert_View(kind, "Take a breather?", "Level 8 is one you've already beaten.", "Play", name, second);
  }
  // An empty slot reads as "", so one comparison tells both whether something is held and what.
  std::string Held() { return slot().alert_view ? slot().alert_view->object().name() : ""; }
  // Press and release get a frame each, because the game has to see the finger down before it sees
  // it lifted.
  void Tap(const Ref<engine::Object>& button) {
    const engine::Vec2 at = button->find<engine::Rect>()->on_screen().centre();
    engine::Input::Press(0, at);
    phone.Play(Phone::kFrame);
    engine::Input::Release(0);
    phone.Play(Phone::kFrame);
  }
  Phone phone;
};

// The heights step with the buttons: 820 without any, 1060 with one and 1160 with two.
TEST_F(Alerts, ACardIsAsHighAsItsButtonsAskAndAnotherNameTakesItsPlace) {
  const auto height = [&] { return slot().alert_view->card->find<engine::Rect>()->size().y; };
  Open(AlertKind::Card, "two", "Not now");
  EXPECT_EQ(height(), 1160);
  const auto first = slot().alert_view;
  // A name that already stands keeps its view, even though this call asks for one button fewer.
  Open(AlertKind::Card, "two");
  EXPECT_EQ(slot().alert_view, first);
  Open(AlertKind::Card, "one");
  EXPECT_EQ(height(), 1060);
  phone.Play(kGone);
  // The old reference turns false once its object is destroyed, so this shows that the replaced
  // card is gone and not merely hidden.
  EXPECT_FALSE(first);
  Open(AlertKind::InfoCard, "none");
  EXPECT_EQ(height(), 820);
  // The slot now belongs to "none". Closing by an older name must leave the present holder alone.
  slot().Destroy_Alert_View("one");
  phone.Play(kGone);
  EXPECT_EQ(Held(), "none");
}

TEST_F(Alerts, NothingStaysForGoodWhenACollisionOrASceneChangeStopsWhatMoves) {
  // Four kinds, each stopped 0.05 seconds into its entrance and 0.05 seconds into its exit. In the
  // second case nobody asks again for it to close, so the view has to go although its animation
  // was cancelled.
  for (const AlertKind kind : {AlertKind::ProgressHud, AlertKind::Card, AlertKind::InfoCard, AlertKind::Toast})
    for (const bool entering : {true, false}) {
      Open(kind, "it");
      phone.Play(entering ? 0.05 : kIn);
      if (!entering) slot().Destroy_Alert_View("it");
      phone.Play(0.05);
      engine::CancelAll();
      phone.Play(kIn);
      if (entering) slot().Destroy_Alert_View("it");
      phone.Play(kGone);
      EXPECT_EQ(Held(), "") << static_cast<int>(kind) << entering;
    }
  Open(AlertKind::ProgressHud, "wait");
  Change_To("Game");
  EXPECT_EQ(Held(), "wait") << "what is waited for outlives the scene";
  // The exit has only just begun when the scene changes, and the overlay must still be gone
  // afterwards.
  slot().Destroy_Alert_View("wait");
  Change_To("Menu");
  EXPECT_EQ(Held(), "");
  Open(AlertKind::Card, "card");
  Change_To("Game");
  EXPECT_EQ(Held(), "");
}

TEST_F(Alerts, ToastsFollowOneAnotherAndNoneIsLost) {
  // Five calls in a row leave one toast up and two waiting. Neither "two" nor the padded " one "
  // is among those that wait.
  for (const char* words : {"one", "two", " one ", "three", "four"}) slot().Show_Toast(words, 1);
  EXPECT_EQ(slot().Toast_Text(), "one");
  EXPECT_EQ(slot().Pending_Toast_Messages(), (std::vector<std::string>{"three", "four"}));
  phone.Play(2);
  EXPECT_EQ(slot().Toast_Text(), "three");
  phone.Play(2);
  EXPECT_EQ(slot().Toast_Text(), "four");

  phone.Play(0.7);  // it leaves
  slot().Show_Toast("asked for while another leaves", 1);
  phone.Play(1);
  EXPECT_EQ(slot().Toast_Text(), "asked for while another leaves");
  slot().Show_Toast("of this scene");
  Change_To("Game");
  EXPECT_TRUE(slot().Pending_Toast_Messages().empty());
}

// The first toast's two seconds run out while the second is up: the card takes the slot after 1
// second, "second" comes at 1.4 and is checked at 2.9. A timer that closed whatever the slot holds
// would take it away too early.
TEST_F(Alerts, AToastsTimeClosesNoOther) {
  slot().Show_Toast("first", 2);
  phone.Play(1);
  Open(AlertKind::Card, "card");
  slot().Destroy_Alert_View("card");
  phone.Play(0.4);
  slot().Show_Toast("second", 2);
  phone.Play(1.5);
  EXPECT_EQ(slot().Toast_Text(), "second");
  // The text can still be read during an exit, so the full scale is checked as well.
  EXPECT_EQ(slot().alert_view->in_game_hud->scale().x, 1) << "it is not leaving";
}

TEST_F(Alerts, AForgottenOverlayLeavesWhateverElseIsAskedFor) {
  Open(AlertKind::ProgressHud, "wait");
  phone.Play(40);
  // Asking again under the same name does not restart the time: the overlay is still there 44
  // seconds after the first call and gone by 47.
  Open(AlertKind::ProgressHud, "wait");
  slot().Destroy_Alert_View("another");
  phone.Play(4);
  EXPECT_EQ(Held(), "wait");
  phone.Play(3);
  EXPECT_EQ(Held(), "");

  Open(AlertKind::ProgressHud, "wait");
  phone.Play(40);
  engine::App::Focus(false);
  phone.Play(30);
  engine::App::Focus(true);
  // Forty seconds before the pause and forty after it are together more than the 47 that ended the
  // overlay above, so the two stretches are not added up.
  phone.Play(40);
  EXPECT_EQ(Held(), "wait") << "only time in the app counts";
}

// A standing card is kept when its name is asked for again, but a leaving one is not: the second
// call must make a new view, and the end of the first one's exit must not empty the slot.
TEST_F(Alerts, ALeavingOneMakesRoomForItsNamesake) {
  Open(AlertKind::Card, "offer");
  phone.Play(kIn);
  const auto first = slot().alert_view;
  slot().Destroy_Alert_View("offer");
  Open(AlertKind::Card, "offer");
  EXPECT_NE(slot().alert_view, first);
  phone.Play(kIn + kGone);
  EXPECT_TRUE(!first && Held() == "offer");
}

// The card outlasts a toast, a close by its own name, both keys and two scene changes, and the
// change to Game does not happen at all.
TEST_F(Alerts, TheUpdateCardStaysAndNothingStartsUnderIt) {
  slot().Ask_For_Update();
  phone.Play(kIn);
  slot().Show_Toast("Saved");
  slot().Destroy_Alert_View("force_update");
  engine::Input::PutKey(engine::Key::Back, true);
  engine::Input::PutKey(engine::Key::Space, true);  // would press Play
  phone.Play(1);
  EXPECT_EQ(Held(), "force_update");
  Change_To("Game");
  EXPECT_EQ(engine::Scenes::Current(), "Menu");
  Change_To("Menu");
  EXPECT_EQ(Held(), "force_update");
}

TEST_F(Alerts, SpacePressesWhatGoesOnAndEscapeCloses) {
  // The 1.5 seconds after the key leave time for a card to go or for a scene to load.
  const auto type = [&](engine::Key key) {
    engine::Input::PutKey(key, true);
    phone.Play(Phone::kFrame);
    engine::Input::PutKey(key, false);
    phone.Play(1.5);
  };
  Open(AlertKind::Card, "offer");
  // The card came up by itself, so a key typed before kStands has passed would not count.
  phone.Play(kIn + kStands);
  type(engine::Key::Back);
  EXPECT_EQ(Held(), "");
  Open(AlertKind::Card, "offer");
  phone.Play(kIn + kStands);
  type(engine::Key::Space);
  // Joining the two strings checks both at once: "Menu" can only come out if the slot is empty and
  // the scene has not changed.
  EXPECT_EQ(Held() + engine::Scenes::Current(), "Menu") << "the card's button, not Play under it";
  type(engine::Key::Space);
  EXPECT_EQ(engine::Scenes::Current(), "Game");
}

TEST_F(Alerts, AFullResetLeavesNothingBehind) {
  ZSecurePrefs::SetString("currentLevel", "40");
  ZSecurePrefs::SetInt("admin_suppress_restore", 1);
  Open(AlertKind::Card, "reset_confirm_view", "Cancel");
  phone.Play(kIn + kStands);
  Tap(slot().alert_view->primary_button);
  EXPECT_FALSE(engine::App::running()) << "it asks to quit";
  engine::App::Quit();
  // The marker is read straight after the launch, before the start has run on to the menu.
  // admin_suppress_restore survives the reset, while level 40 falls back to 1.
  phone.Launch();
  EXPECT_EQ(ZSecurePrefs::GetString("app_reset"), "yes");
  EXPECT_EQ(ZSecurePrefs::GetInt("admin_suppress_restore"), 1);
  phone.Play(Phone::kToMenu);
  EXPECT_EQ(phone.state().current_level, 1);
}

}  // namespace
}  // namespace QV
