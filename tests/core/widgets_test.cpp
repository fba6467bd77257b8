// What buttons, bars and screens share: the answer to a finger, the sweep, the change of mode.
#include "core/widgets.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "core/preferences.h"
#include "core/progress_sweep.h"
#include "tests/phone.h"

namespace QV {
namespace {

class Kit : public testing::Test {
 protected:
  // The phone has to be launched before an object can be made in it, hence the comma. This relies
  // on phone being declared above root, as members are set up in that order.
  Kit() : root((phone.Launch(Phone::kToMenu), engine::Object::Make("Kit"))) {
    root.add<engine::Canvas>(engine::Stack::Tester);
    root.Keep();
  }
  Phone phone;
  engine::Object& root;
  QVLightDarkModeController& look = root.add<QVLightDarkModeController>();
  const Widgets all{root, look};

  // The finger stays down until the test releases it or moves it away. The 0.1 seconds let the
  // button sink fully.
  void Press(const engine::Button& button) {
    engine::Input::Press(0, button.object().find<engine::Rect>()->on_screen().centre());
    phone.Play(0.1);
  }
  static float Layer(const engine::Button& button) {
    // A button without this layer reads as 0, the same as one whose layer cannot be seen.
    const auto layer = button.object().child("Press_Layer");
    return layer ? layer->find<engine::Image>()->tint.a : 0;
  }
  // Follows the button for 30 frames and returns its greatest scale, so a value above 1 means it
  // sprang past its own size. By then it must be at rest again, without its layer.
  float Highest(const engine::Button& button) {  // while it comes back
    float highest = 0;
    for (int i = 0; i < 30; ++i) {
      phone.Play(Phone::kFrame);
      highest = std::max(highest, button.object().scale().x);
    }
    EXPECT_EQ(button.object().scale().x, 1);
    EXPECT_EQ(Layer(button), 0);
    return highest;
  }
};

TEST_F(Kit, AButtonSinksUnderAFingerAndSpringsBack) {
  engine::Button& blue = all.Blue("Go", "Go", {0, 300}, {600, 160}, [] {});
  engine::Button& quiet = all.Disc("Close", "close", {0, -300}, 96, [] {});
  // Buttons do not take presses as soon as they appear, so the test waits before it touches them.
  phone.Play(0.5);  // they came up by themselves
  Press(blue);
  EXPECT_FLOAT_EQ(blue.object().scale().x, 0.96f);
  EXPECT_EQ(Layer(blue), 1);
  engine::Input::Release(0);
  EXPECT_GT(Highest(blue), 1);

  Press(blue);
  // The finger leaves the button but stays on the glass. The button has to come back just the
  // same, only without the spring.
  engine::Input::MoveTo(0, {5, 5});
  EXPECT_LE(Highest(blue), 1) << "no spring when the finger slides off";
  engine::Input::Release(0);

  Press(quiet);
  EXPECT_FLOAT_EQ(quiet.object().scale().x, 0.92f);
  EXPECT_EQ(Layer(quiet), 0) << "only its icon shows";
  engine::Input::Release(0);
  phone.Play(0.5);

  blue.interactable = false;
  Press(blue);
  EXPECT_EQ(blue.object().scale().x, 1);
}

TEST_F(Kit, TheBarFillsEmptiesAndRests) {
  auto& bar = all.Plate("Bar", {}, {420, 8}, Widgets::Ink::Ink);
  // Added switched off, because the sweep needs its image before it starts.
  auto& sweep = bar.object().add_off<AnimateProgressHUD>();
  sweep.loading_image = bar;
  sweep.set_enabled(true);
  using Fill = engine::Image::Fill;
  // The times add up: at 0.7 seconds the bar is full from the left, at 0.8 it has turned to its
  // right side and is still about full, at 1.6 it is empty, and at 2.4 full from the left again.
  const struct {
    double play;
    Fill from;
    float amount;
  } moments[] = {
      {0.7, Fill::FromLeft, 1}, {0.1, Fill::FromRight, 1}, {0.8, Fill::FromRight, 0}, {0.8, Fill::FromLeft, 1}};
  for (const auto& moment : moments) {
    phone.Play(moment.play);
    EXPECT_EQ(bar.fill, moment.from);
    EXPECT_NEAR(bar.amount, moment.amount, 0.03f);
  }
  // Stopped when full, it stays full; a sweep that went on would have begun to empty the bar half
  // a second later.
  sweep.Stop_Fill_Total();
  phone.Play(0.5);
  EXPECT_EQ(bar.amount, 1);
}

TEST_F(Kit, AChangeOfModePaintsAllButHighlights) {
  auto& plate = all.Plate("Plate", {}, {10, 10}, Widgets::Ink::Ink, 0.08f);
  auto& lit = all.Plate("Lit", {}, {10, 10}, Widgets::Ink::Ink);
  lit.colour = Theme::kActivated;
  // Only this entry protects the highlight; its colour alone would not.
  look.exempt_images.emplace_back(lit);
  auto& scrim = all.Plate("Scrim", {}, {10, 10}, Widgets::Ink::Scrim);
  phone.state().dark_mode = true;
  look.Set_Mode();
  // The new ink keeps the plate's own strength of 0.08, while the scrim takes its colour from the
  // dark theme.
  EXPECT_EQ(plate.colour, Theme::Ink(true).WithAlpha(0.08f));
  EXPECT_EQ(lit.colour, Theme::kActivated);
  EXPECT_EQ(scrim.colour, Theme::kDark.scrim);
}

}  // namespace
}  // namespace QV
