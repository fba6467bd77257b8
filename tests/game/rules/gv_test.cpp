#include <gtest/gtest.h>

#include <cmath>
#include <map>
#include <set>

#include "base/numbers.h"
#include "game/mechanics/gv/rules/gv_board.h"

namespace QV::Policy {
namespace {

using Train = GVLadder::Level;

TEST(GVTable, FollowsItsPlan) {
  constexpr std::string_view roles[] = {"boss",  "relief", "practice", "standard", "marathon",
                                        "twist", "sniper", "breather", "combo",    "preboss"};
  ASSERT_EQ(GVLadder::Table().size(), 300u);
  int cards = 0, clockwise = 0;
  for (int n = 1; n <= 300; ++n) {
    const Train l = GVLadder::For(n);
    EXPECT_EQ(l.Number, n);
    cards += !l.Card.empty();
    clockwise += l.Speed < 0;
    EXPECT_EQ(l.CardIsMilestone, n % 10 == 0);
    EXPECT_TRUE(l.Dots() >= 3 && l.Dots() <= 15 && l.TimeLimit == 0 && l.ShotSpeed == 0) << n;
    EXPECT_EQ(!l.Loop.Spine.empty() + !l.Loop.Points.empty() + (l.Loop.Width > 0), 1) << n;
    EXPECT_TRUE(l.Beads.front() == 'o' && l.Beads.back() == 'o') << n;
    if (n < 10) continue;
    const std::string role(roles[n % 10]);
    EXPECT_NE(l.Note.find(role + ": "), std::string::npos) << n << l.Note;
    EXPECT_NE(l.Note.find(", " + Text(l.Dots()) + " shooters"), std::string::npos) << n << l.Note;
    const std::map<std::string, bool> uses = {{"surge", l.Surge && l.SpeedVary < 2.1f},
                                              {"dash", l.Surge && l.SpeedVary > 2.1f},
                                              {"slowdown", l.SpeedVary > 0 && !l.Surge},
                                              {"reverse", l.ReverseEvery > 0},
                                              {"stopstart", l.StopEvery > 0 && l.StopEvery < 2},
                                              {"big", l.Size > 1.1f},
                                              {"tiny", l.Size > 0 && l.Size < 0.75f}};
    const auto words = Split(l.Note, ',');
    for (const auto& [word, used] : uses)
      EXPECT_EQ(std::ranges::count(words, " " + word) > 0, used) << n << " " << word;
  }
  EXPECT_EQ(cards, 43);
  EXPECT_EQ(clockwise, 68);
  EXPECT_EQ(GVLadder::For(12).Note, "new: fast — practice: curl, 4 shooters, fast");
  EXPECT_EQ(GVLadder::For(-1).Number, 1);
  EXPECT_EQ(GVLadder::For(301).Number, 300);
}

// Whatever rides or waits keeps off everything else until a dot is fired.
TEST(GVTable, NothingTouchesBeforeATap) {
  for (const Train& l : GVLadder::Table()) {
    const GVBoard b(l);
    EXPECT_LE(b.Pitch * double(l.Beads.size() - 1) + b.Touching(), b.Path.Length) << l.Number;
    EXPECT_LE(double(b.Beads.size() + b.ShooterX.size()) * b.Touching(), b.Path.Length) << l.Number;  // all fit in
    for (std::size_t j = 0; j < b.ShooterX.size(); ++j) {
      double s, away;
      b.Path.Closest(b.ShooterX[j], b.ShooterY[j], s, away);
      EXPECT_GT(away, b.Reach + 0.05) << l.Number;
      for (std::size_t k = 0; k < j; ++k)
        EXPECT_GE(std::hypot(b.ShooterX[j] - b.ShooterX[k], b.ShooterY[j] - b.ShooterY[k]), 0.629) << l.Number;
    }
  }
}

TEST(GVPath, RunsCounterClockwiseFromItsFirstPoint) {
  double x, y, nx, ny;
  const GVPath ellipse({.Width = 3, .Height = 4.4f, .Tilt = 90});
  ellipse.At(0, x, y);
  EXPECT_NEAR(x, 0, 1e-9);
  EXPECT_NEAR(y, 1.5, 1e-9);
  ellipse.Frame(0.01, x, y, nx, ny);
  EXPECT_GT(ny, 0.99);  // out of the loop
  EXPECT_NEAR(ellipse.Wrap(-0.25 * ellipse.Length), 0.75 * ellipse.Length, 1e-9);

  const GVPath curve({.Points = {1, -1, -1, -1, -1, 1, 1, 1}});  // listed clockwise
  curve.At(0, x, y);
  EXPECT_NEAR(x, 1, 1e-9);
  curve.At(0.25 * curve.Length, x, y);
  EXPECT_NEAR(y, 1, 0.02);

  const GVPath band({.Spine = {0, -1, 0, 1}, .Half = 0.5f});
  EXPECT_NEAR(band.Length, 4 + 3.14159, 0.01);
  double s, away;
  band.Closest(2, 0, s, away);
  EXPECT_NEAR(away, 1.5, 1e-6);
  // Dots on the two sides of a band never touch; round its end they need more room than on the straight.
  EXPECT_GT(band.SafeSpacing(0.3), 0.365);
  EXPECT_LT(band.SafeSpacing(0.3), 0.5);
}

TEST(GVMotion, ChangesInItsOwnPeriods) {
  const auto at = [](Train l, double t) {
    l.Speed = 1;
    return GVMotion(l).Distance(t);
  };
  EXPECT_NEAR(at({.SpeedVary = 1.5f, .SpeedEvery = 4, .Surge = true}, 8), 10, 1e-9);
  EXPECT_NEAR(at({.SpeedVary = 1.5f, .SpeedEvery = 4}, 8), 4 + 4 / 1.5, 1e-9);
  EXPECT_NEAR(at({.SpeedVary = 1.5f, .SpeedEvery = 4, .Surge = true}, 12), 14, 1e-9);
  EXPECT_NEAR(at({.ReverseEvery = 5}, 10), 0, 1e-9);
  EXPECT_NEAR(at({.ReverseEvery = 0.5f}, 1.25), 0.25, 1e-9);  // no shortest period
  EXPECT_NEAR(at({.StopEvery = 3}, 9), 6, 1e-9);
  EXPECT_NEAR(at({.StopEvery = 3}, 12), 9, 1e-9);
  EXPECT_EQ(at({}, -1), 0);
  EXPECT_NEAR(at({}, 1000), 1000, 1e-9);
}

TEST(GVBoard, KnowsItsShots) {
  const GVBoard b(GVLadder::For(12));
  EXPECT_EQ(GVBoard::SpeedLabel(b.Level.Shooters[0]), "x2");
  EXPECT_EQ(GVBoard::SpeedLabel({.Speed = 0.35f}), "x0.35");
  EXPECT_EQ(GVBoard::SpeedLabel({}), "");
  EXPECT_NEAR(b.Flight[0], b.Lane[0] / 24, 1e-9);
  double x, y;
  b.Riding(b.JoinsAt(1, 7.3), 7.3, x, y);
  EXPECT_NEAR(x, b.TargetX[1], 1e-6);
  EXPECT_NEAR(y, b.TargetY[1], 1e-6);
  EXPECT_EQ(b.Nearest(1.8, -2, {}), 0);
  EXPECT_EQ(b.Nearest(1.8, -2, {true}), -1);

  double dx, dy;
  b.Placement(0.5f, 0.1f, dx, dy);  // no room left: as without a card
  double same_x, same_y;
  b.Placement(0.19f, 0.1f, same_x, same_y);
  EXPECT_EQ(dy, same_y);
  EXPECT_FLOAT_EQ(GVGeometry::TopReserveFor(0.3f), 0.312f);
  EXPECT_FLOAT_EQ(GVGeometry::TopReserveFor(std::nanf("")), 0.19f);
}

}  // namespace
}  // namespace QV::Policy
