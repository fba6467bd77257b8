#include <gtest/gtest.h>

#include <algorithm>
#include <iterator>
#include <string>

#include "tests/player/grade.h"

namespace QV {
namespace {

using Kind = Policy::JJ2Ladder::Mechanic;

// Lessons and landmarks whose values were settled before the others were made: they are as hard as they are.
constexpr int kSettledRing[] = {1, 16, 17, 19, 25, 26, 43, 55, 61, 71, 81, 91, 310};
constexpr int kSettledSides[] = {1, 2, 3, 4, 5, 11};
constexpr int kSettledCircles[] = {1, 4, 9, 10, 11, 23};
constexpr int kSettledTrain[] = {1, 2, 3, 4, 5, 7, 9, 10, 12, 18};
constexpr int kSettledOrbits[] = {1, 2, 11, 21, 26, 41, 61, 71, 111, 300};
constexpr int kSettledMazes[] = {1, 2, 3, 4, 5, 6, 11, 31, 41, 61, 101, 151, 181, 211, 241, 293};
constexpr int kSettledSticks[] = {1, 2, 3, 4, 5, 11, 13, 16, 26, 31, 41, 51, 66, 71, 81, 299};

bool Settled(const Policy::JJ2Ladder::Row& row) {
  const auto in = [&](const auto& levels) { return std::ranges::find(levels, row.Source) != std::end(levels); };
  return row.Mechanic == Kind::JJ   ? in(kSettledRing)
         : row.Mechanic == Kind::KK ? in(kSettledSides)
         : row.Mechanic == Kind::WW ? in(kSettledCircles)
         : row.Mechanic == Kind::GV ? in(kSettledTrain)
         : row.Mechanic == Kind::ZE ? in(kSettledMazes)
         : row.Mechanic == Kind::EK ? in(kSettledOrbits)
                                    : in(kSettledSticks);
}

constexpr int kShares = 24, kOpening = 60;  // shares of the work that run side by side; master levels

class PlaysLevels : public testing::TestWithParam<int> {};

TEST_P(PlaysLevels, WithoutHasteOrBoredom) {
  auto rows = player::Reachable();
  std::erase_if(rows, [](const auto& row) {  // a climb, a thread and lanes have no single moments to be judged by
    return row.Mechanic == Kind::VV || row.Mechanic == Kind::T77 || row.Mechanic == Kind::YV ||
           !player::Skill_For(Policy::JJ2Ladder::NameOf(row.Mechanic));
  });
  ASSERT_GT(rows.size(), 190u);
  for (std::size_t i = GetParam(); i < rows.size(); i += kShares) {
    const auto& row = rows[i];
    SCOPED_TRACE(std::string(Policy::JJ2Ladder::NameOf(row.Mechanic)) + " " + std::to_string(row.Source));
    const player::Grade grade = player::Arcade(row).Judge();
    EXPECT_GT(grade.seconds, 0) << "not passed";
    if (Settled(row)) continue;
    // Who plays orbits thinks of one tap alone, and may leave itself a narrow last place where the level has a wide
    // one.
    if (row.Mechanic != Kind::EK) {
      EXPECT_GE(grade.window, 0.035);
    }
    EXPECT_LE(grade.wait, 9);
    EXPECT_LE(grade.seconds, 35);
    if (row.Level <= kOpening && row.Role != 'w' && row.Role != 'b') {
      EXPECT_GE(grade.forgives, 0.1);
    }
  }
}

// Each level in one view. `grade -eyes` plays them in all.
TEST_P(PlaysLevels, ByWhatIsInSight) {
  for (int level = 1 + GetParam(); level <= Policy::JJ2Ladder::kLevels; level += kShares) {
    const auto view = player::View::Of((level + level / player::View::kCount) % player::View::kCount);
    EXPECT_TRUE(player::Arcade(Policy::JJ2Ladder::For(level)).Can_Be_Passed(view)) << level << " on " << view.name;
  }
}

INSTANTIATE_TEST_SUITE_P(, PlaysLevels, testing::Range(0, kShares));

// Fails of many ordinary players at one level, the fewest first.
std::vector<int> Fails(Kind mechanic, int source, int players) {
  player::Arcade arcade({.Level = source, .Mechanic = mechanic, .Source = source});
  std::vector<int> fails;
  for (int player = 1; player <= players; ++player) {
    player::Hand hand(player);
    int count = 0;
    while (!arcade.Play(hand).passed && count < 20) ++count;
    fails.push_back(count);
  }
  std::ranges::sort(fails);
  return fails;
}

// As the level norms tell of real players.
TEST(EverydayHand, FailsAsOftenAsPeopleDo) {
  for (const int level : {5, 10, 15}) EXPECT_LE(Fails(Kind::JJ, level, 40)[35], 0) << level;
  const auto fails = Fails(Kind::JJ, 16, 80);
  EXPECT_EQ(fails[40], 0);
  EXPECT_NEAR(fails[60], 1, 1);
  EXPECT_NEAR(fails[72], 2, 1);
}

// One of each kind and role: a wall, peaks, plain ones, a rest, and one on a fast ring, which the clumsy feel first.
TEST(EverydayHand, PaysWhatEachPlaceAsksFor) {
  const std::pair<Kind, int> telling[] = {{Kind::JJ, 31},  {Kind::JJ, 760}, {Kind::JJ, 596},
                                          {Kind::KK, 224}, {Kind::KK, 184}, {Kind::PP, 160},
                                          {Kind::PP, 280}, {Kind::WW, 26},  {Kind::JJ, 221}};
  const auto rows = player::Reachable();
  for (const auto& [mechanic, source] : telling) {
    const auto row =
        std::ranges::find_if(rows, [&](const auto& one) { return one.Mechanic == mechanic && one.Source == source; });
    ASSERT_NE(row, rows.end());
    const double attempts = player::Arcade(*row).Measure(40).attempts, wish = player::Wish(*row);
    EXPECT_GT(attempts, wish / 2) << Policy::JJ2Ladder::NameOf(mechanic) << source;
    EXPECT_LT(attempts, wish * 2) << Policy::JJ2Ladder::NameOf(mechanic) << source;
  }
}

}  // namespace
}  // namespace QV
