/*
 * Checks the geometry and colour rules behind what is drawn: feathered lines, readable ink, the
 * tilted board view and the launch logo. The board view is tested in both directions, because
 * touches must come back to the board point that was drawn. The logo tests follow its order of
 * use: choose the picture, fit it to the screen, place the mark inside it, then fade over to the
 * menu.
 */
#include <gtest/gtest.h>

#include "menu/rules/launch_logo.h"
#include "policy/rules/game_look.h"
#include "policy/rules/iso_view.h"

namespace QV::Policy {
namespace {

TEST(GameLook, FeathersLines) {
  // Alpha is the product of both arguments, limited to 1: 0.5 * 3 is over the limit and 0.1 * 3
  // gives 0.3. A factor of 0 means no feathering and gives 1, not an invisible line.
  EXPECT_EQ(GameLook::FeatherAlpha(0.5f, 3), 1);
  EXPECT_FLOAT_EQ(GameLook::FeatherAlpha(0.1f, 3), 0.3f);
  EXPECT_EQ(GameLook::FeatherAlpha(0.1f, 0), 1);
  EXPECT_FLOAT_EQ(GameLook::LineGrowth(0.075f), 0.875f);
}

TEST(Contrast, ChoosesReadableInk) {
  // The largest possible contrast, black against white: (1 + 0.05) / (0 + 0.05) = 21.
  EXPECT_NEAR(Contrast::RatioAgainstWhite(0, 0, 0), 21, 1e-9);
  EXPECT_NEAR(Contrast::RatioAgainstBlack(1, 1, 1), 21, 1e-9);
  EXPECT_TRUE(Contrast::PreferBlackOn(1, 1, 0));
  EXPECT_FALSE(Contrast::PreferBlackOn(0, 0, 1));
}

TEST(ColourRepair, KnowsPresetsStoredBackToFront) {
  // Only this exact pair in this order counts as swapped, whatever its letter case. The same pair
  // the right way round must stay, or each repair would undo the last one.
  EXPECT_TRUE(ColourRepair::NeedsSwap("d0f4f4", "AA77FF"));
  EXPECT_FALSE(ColourRepair::NeedsSwap("AA77FF", "D0F4F4"));
  EXPECT_FALSE(ColourRepair::NeedsSwap("FFE3ED", "AA77FF"));
  EXPECT_FALSE(ColourRepair::NeedsSwap("", ""));
}

TEST(IsoView, GoesToTheScreenAndBack) {
  const auto screen = IsoView::Project(1, 0, 10, 5.05);
  // The turn alone would give cos 10° = 0.9848; perspective shrinks it a little. For y, sin 10° =
  // 0.1736 is also cut to about half by the tilt.
  EXPECT_NEAR(screen.x, 0.9756, 1e-4);
  EXPECT_NEAR(screen.y, 0.0860, 1e-4);
  // The tight tolerance demands a true inverse, with positive, zero and negative turns.
  for (double yaw : {0., 10., -75.}) {
    const auto seen = IsoView::Project(1.5, -2.25, yaw, 5.05);
    const auto board = IsoView::Unproject(seen.x, seen.y, yaw, 5.05);
    EXPECT_NEAR(board.x, 1.5, 1e-12);
    EXPECT_NEAR(board.y, -2.25, 1e-12);
    const auto flat = IsoView::ToScreen(1.5, -2.25, yaw);
    EXPECT_NEAR(IsoView::ToBoard(flat.x, flat.y, yaw).y, -2.25, 1e-12);
  }
  const auto drag = IsoView::LogicDelta({1, 1}, {0, 0.5}, {{0.2, 0.1}, 10, 1.1, 5.05});
  EXPECT_GT(drag.y, 0.9);  // the board lies down: a drag upward reaches about twice as far
  EXPECT_TRUE(IsoView::On(true, nullptr));
  EXPECT_EQ(IsoView::CardScale(1000, 1000), 0.94);
  EXPECT_EQ(IsoView::CardScale(900, 1000), 1);
  EXPECT_EQ(IsoView::FloorFor(0), 0.45);
}

TEST(LaunchLogo, LiesInThePictureOfTheDevice) {
  using Art = LaunchLogo::Art;
  EXPECT_EQ(LaunchLogo::For(false, 1536, 2048), Art::Tablet);
  EXPECT_EQ(LaunchLogo::For(false, 1170, 2532), Art::Phone);
  // A width of 0 gives no usable ratio, so the phone picture is chosen.
  EXPECT_EQ(LaunchLogo::For(false, 0, 100), Art::Phone);
  EXPECT_EQ(LaunchLogo::For(true, 0, 0), Art::Android);
  // The picture covers the screen without distortion. For the phone the width fits, and only a
  // narrow offset is left at the top; for Android the height fits, and the sides run off the
  // screen, hence the negative x.
  const auto phone = LaunchLogo::Frame(Art::Phone, 1080, 2340);
  EXPECT_NEAR(phone.w, 1080, 1e-3);
  EXPECT_NEAR(phone.y, 1.3, 0.05);
  const auto android = LaunchLogo::Frame(Art::Android, 1080, 2340);
  EXPECT_NEAR(android.h, 2340, 1e-3);
  EXPECT_LT(android.x, 0);
  // The mark's texture shows pixel for pixel on a screen of the picture's size.
  const auto frame = LaunchLogo::Frame(Art::Android, 1080, 1920);
  const auto mark = LaunchLogo::Place(LaunchLogo::Mark(Art::Android), frame, 627, 430);
  EXPECT_NEAR(mark.w, 627, 0.05);
  EXPECT_NEAR(mark.h, 430, 0.05);
  EXPECT_GT(mark.cy, 960);
}

TEST(LaunchLogo, HandsOverToTheMenu) {
  const auto start = LaunchLogo::At(0), middle = LaunchLogo::At(0.5f), end = LaunchLogo::At(1);
  EXPECT_TRUE(start.word == 1 && start.mark == 1 && start.cover == 1 && start.hero == 0 && start.condense == 0);
  EXPECT_FLOAT_EQ(start.heroScale, 1.08f);
  EXPECT_NEAR(middle.mark, 0.234375, 1e-5);
  EXPECT_NEAR(middle.condense, 0.9067, 1e-4);
  EXPECT_NEAR(middle.cover, 0.0302, 1e-4);
  EXPECT_NEAR(middle.hero, 0.6356, 1e-4);
  EXPECT_NEAR(middle.heroScale, 1.0149, 1e-4);
  EXPECT_TRUE(end.word == 0 && end.mark == 0 && end.hero == 1 && end.condense == 1);
  // The cover is a computed curve that ends near 0 but not exactly on it, so it is checked apart
  // from the exact values above.
  EXPECT_NEAR(end.cover, 0, 1e-6);
  EXPECT_FLOAT_EQ(end.heroScale, 1);
  // One step is at most 1/30, so a long frame during loading cannot jump over the animation, and a
  // negative one does not run it backwards.
  EXPECT_EQ(LaunchLogo::Step(0.1f), 1.f / 30);
  EXPECT_EQ(LaunchLogo::Step(-0.01f), 0);
  EXPECT_EQ(LaunchLogo::MarkEndScale(100, 1000), 1.5f);
}

}  // namespace
}  // namespace QV::Policy
