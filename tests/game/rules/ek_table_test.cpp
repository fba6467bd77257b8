#include <gtest/gtest.h>

#include <cmath>
#include <map>
#include <set>

#include "game/mechanics/ek/rules/ek_board.h"
#include "game/mechanics/ek/rules/ek_orbits.h"

namespace QV::Policy {
namespace {

using Level = EKLadder::Level;

int RingDots(const Level& l) {
  std::size_t dots = 0;
  for (const auto& orbit : l.Orbits) dots += orbit.Blanks.size();
  return static_cast<int>(dots);
}

TEST(EKTable, HasItsShape) {
  ASSERT_EQ(EKLadder::Table().size(), 300u);
  std::map<std::string, int> rows;
  int ring_dots = 0, counter = 0;
  for (const Level& l : EKLadder::Table()) {
    const std::pair<const char*, bool> traits[] = {
        {"clockwise", l.Clockwise},     {"precess", l.Precess != 0}, {"choose", l.Choose},
        {"speed", l.SpeedVary > 0},     {"surge", l.Surge},          {"alternate", l.AlterEvery > 0},
        {"stop", l.StopEvery > 0},      {"clock", l.TimeLimit > 0},  {"pulse", l.PulseEvery > 0},
        {"gaps", l.Volleys().Gapped()}, {"cards", !l.Card.empty()},  {"milestones", l.CardIsMilestone}};
    for (const auto& [name, has] : traits) rows[name] += has;
    ring_dots += RingDots(l);
    for (const auto& orbit : l.Orbits) counter += orbit.Spin == -1;
  }
  EXPECT_EQ(rows, (std::map<std::string, int>{{"clockwise", 144},
                                              {"precess", 114},
                                              {"choose", 40},
                                              {"speed", 32},
                                              {"surge", 13},
                                              {"alternate", 22},
                                              {"stop", 16},
                                              {"clock", 15},
                                              {"pulse", 13},
                                              {"gaps", 65},
                                              {"cards", 32},
                                              {"milestones", 9}}));
  EXPECT_EQ(ring_dots, 1142);
  EXPECT_EQ(counter, 34);
  EXPECT_EQ(EKLadder::For(1).Mechanics, "");
  EXPECT_EQ(EKLadder::For(21).Mechanics, "two_orbits ring_dots oval more_queues angles");
  EXPECT_EQ(EKLadder::For(61).Mechanics, "ring_dots oval more_queues uneven gaps");
  EXPECT_EQ(EKLadder::For(250).Mechanics, "four_orbits ring_dots oval precess more_queues angles uneven pulse");
  EXPECT_EQ(EKLadder::For(-7).Number, 1);
  EXPECT_EQ(EKLadder::For(5000).Number, 300);
}

TEST(EKTable, TeachesEachTrickBeforeItIsUsed) {
  std::set<std::string_view> known;
  for (const Level& l : EKLadder::Table()) {
    known.insert(l.Teaches);
    for (const auto* trick :
         {"ring_dots", "oval",    "two_orbits", "more_queues", "angles",      "precess", "three_orbits",
          "alternate", "counter", "speed",      "big",         "gaps",        "choose",  "stop",
          "small",     "pulse",   "mixed",      "clock",       "four_orbits", "surge"})
      EXPECT_TRUE((" " + l.Mechanics + " ").find(std::string(" ") + trick + " ") == std::string::npos ||
                  known.contains(trick))
          << l.Number << ": " << trick;
  }
}

// Dots that touch before the first tap, or on their way round without one, would fail the level by themselves.
TEST(EKTable, LeavesItsOwnDotsInPeace) {
  for (const Level& l : EKLadder::Table()) {
    std::vector<std::array<double, 3>> dots;  // orbit, angle, radius
    for (int k = 0; k < static_cast<int>(l.Orbits.size()); ++k)
      for (int i = 0; i < static_cast<int>(l.Orbits[k].Blanks.size()); ++i)
        dots.push_back({double(k), l.Orbits[k].Blanks[i], EKDifficulty::BlankRadiusMax(l, k, i)});
    bool apart = true;
    for (double theta = 0; theta < 720; theta += 3)
      for (std::size_t i = 0; i < dots.size(); ++i)
        for (std::size_t j = 0; j < i; ++j) {
          const auto at = [&](const auto& dot) {
            const double deg = dot[1] + l.SpinOf(int(dot[0])) * theta;
            return EKBoard::Polar(EKOrbits::RadiusAt(l, int(dot[0]), deg, theta), deg);
          };
          const auto a = at(dots[i]), b = at(dots[j]);
          apart = apart && std::hypot(a.x - b.x, a.y - b.y) > dots[i][2] + dots[j][2];
        }
    EXPECT_TRUE(apart) << l.Number;
  }
}

}  // namespace
}  // namespace QV::Policy
