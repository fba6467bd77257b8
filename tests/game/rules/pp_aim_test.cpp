/*
 * Checks the rules for landing a dot on a stick: how a level spec is filled in, how wide a stick's
 * window is, which stick a shot lands on and where it meets an obstacle. Angles handed to the
 * aiming code are in radians, while window widths come back in degrees.
 */
#include "game/mechanics/pp/rules/pp_aim.h"

#include <gtest/gtest.h>

#include <cmath>

namespace QV::Policy {
namespace {

constexpr float kRadians = 0.017453292f;
// The sticks and the crossing obstacle below are placed relative to this angle, where shots
// arrive.
constexpr float kBottom = 270 * kRadians;

TEST(PPLadder, SpecFillsWhatFollowsFromIt) {
  // Without blocks, the layout and block sizes given here are dropped.
  const auto plain = PPLadder::Row({.n = 2, .dots = 3, .sticks = 3, .speed = 40, .layout = "pairs", .blockSizes = {1}});
  EXPECT_EQ(plain.Mechanics, "");
  EXPECT_EQ(plain.Layout, "even");
  EXPECT_TRUE(plain.BlockSizes.empty() && plain.BlockFormat.empty());
  // Two dots for three sticks give "spare", and a speed change with a surge is listed as "surge"
  // alone.
  const auto full = PPLadder::Row({.n = 9,
                                   .dots = 2,
                                   .sticks = 3,
                                   .cw = true,
                                   .vary = 2,
                                   .surge = true,
                                   .divi = 1,
                                   .shot = 0.3,
                                   .ring = 1.7,
                                   .card = "LEVEL",
                                   .blocks = {10}});
  EXPECT_EQ(full.Mechanics, "spare reverse surge divi slow_shot ring blocks");
  EXPECT_EQ(full.BlockFormat, "flank");
  EXPECT_TRUE(full.CardIsMilestone);
  EXPECT_FALSE(PPLadder::Row({.n = 1, .card = "LAND"}).CardIsMilestone);
  EXPECT_EQ(PPDifficulty::BlockSizeOf(full, 0), 1);
}

TEST(PPAim, WindowsAndMisses) {
  EXPECT_NEAR(PPMiss::WindowHalfDegrees(0.08f, 2, 0.65f), 2.2276, 1e-4);
  // A radius of 0 counts as 2: the sines of this and the previous window, 0.0670 and 0.0389, are
  // in the ratio 1.12 to 0.65.
  EXPECT_NEAR(PPMiss::WindowHalfDegrees(0.08f, 0, 1.12f), 3.8403, 1e-4);
  EXPECT_NEAR(PPMiss::WindowHalfDegrees(0.088f, 1.73f, 0.65f), 2.8333, 1e-4);
  EXPECT_DOUBLE_EQ(PPDifficulty::AlphaDeg(9, 2, 1), 90);
  // Severity is 0 inside the window and grows to 1 at three times its half-width: for a half-width
  // of 2, a miss by 4 gives (4 - 2) / 4 = 0.5.
  for (auto [nearest, severity] : {std::pair{1.0f, 0.0f}, {2.0f, 0.0f}, {4.0f, 0.5f}, {6.0f, 1.0f}, {90.0f, 1.0f}})
    EXPECT_FLOAT_EQ(PPMiss::Severity(nearest, 2), severity) << nearest;
  EXPECT_EQ(PPMiss::Severity(NAN, 2), 1);
  EXPECT_EQ(PPMiss::Severity(1, 0), 1);
  // The scale is relative to the usual precision: 0.42 / 0.65 = 0.646.
  EXPECT_NEAR(PPAim::SpokeWidthScale(0.42f), 0.646, 1e-3);
  EXPECT_EQ(PPAim::SpokeWidthScale(NAN), 1);
}

TEST(PPAim, ADotSitsWhereItTouchedTheStick) {
  const auto centred = PPAim::StuckOffset(0, 0.12f);
  EXPECT_FLOAT_EQ(centred.along, 0.09f);
  const auto aside = PPAim::StuckOffset(-1, 0.1f);
  EXPECT_FLOAT_EQ(aside.across, -0.09f);
  // The sideways part is held at 0.09, so along becomes sqrt(0.01 - 0.0081) - 0.025, about 0.019.
  EXPECT_NEAR(std::hypot(aside.along + 0.025f, aside.across), 0.1, 1e-6);
  EXPECT_EQ(PPAim::StuckOffset(1, 0).across, 0);
  EXPECT_NEAR(PPAim::AdvanceToDepth(0, -0.3, 0.3, 0.04, 0.1), 0.04, 1e-9);
  EXPECT_NEAR(PPAim::AdvanceToDepth(0, -0.9, 0.3, 0.04, 0.1), 0.1, 1e-9);
}

TEST(PPAim, TheSmallestShareOfAWindowWins) {
  // The wide stick is farther from the bottom, but deeper inside its own window.
  const PPAim::Stick sticks[] = {{kBottom + 0.02f, kBottom + 0.02f, 0.42f}, {kBottom - 0.03f, kBottom - 0.03f, 1.12f}};
  // The thin stick is 0.02 off in a window of about 0.025, a share of 0.8; the wide one is 0.03
  // off in 0.067, a share of 0.45.
  const auto landing = PPAim::LandingAt(sticks, 0.08f, 2, 1);
  EXPECT_EQ(landing.stick, 1);
  EXPECT_EQ(landing.nearest, 0);
  EXPECT_EQ(PPAim::LandingAt({}, 0.08f, 2, 1).nearest, -1);
  // A stick that passes within the frame is judged at the instant of the crossing.
  const PPAim::Stick passing[] = {{kBottom - 0.2f, kBottom + 0.2f, 0.65f}};
  EXPECT_EQ(PPAim::LandingAt(passing, 0.08f, 2, 0.5f).stick, 0);
  // At the end of the frame the stick is 0.2 radians past the bottom, far outside its window.
  EXPECT_EQ(PPAim::LandingAt(passing, 0.08f, 2, 1).stick, -1);
}

TEST(PPAim, ContactsAreFoundInsideAFrame) {
  const PPAim::Ring ring;
  const PPAim::Shot shot{0, -3, -1, 0.12f};
  const PPAim::Obstacle across{kBottom - 0.5f, kBottom + 0.5f, {}, 0.12f}, above{1, 2, {}, 5},
      aside{3.3f, 3.3f, {}, 0.12f};
  const PPAim::Obstacle obstacles[] = {aside, above, across};
  const auto hit = PPAim::FirstContact(ring, shot, obstacles);
  EXPECT_EQ(hit.obstacle, 2);
  // At contact the centres are two radii of 0.12 apart. The tolerance leaves room for an
  // approximate search.
  EXPECT_NEAR(std::hypot(hit.shot_at.x - hit.obstacle_at.x, hit.shot_at.y - hit.obstacle_at.y), 0.24, 2e-3);
  EXPECT_EQ(PPAim::FirstContact(ring, shot, std::span(obstacles, 2)).obstacle, -1);
}

}  // namespace
}  // namespace QV::Policy
