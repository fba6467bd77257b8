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
constexpr int kSettledSticks[] = {1, 2, 3, 4, 5, 11, 13, 16, 26, 31, 41, 51, 66, 71, 81, 299};

bool Settled(const Policy::JJ2Ladder::Row& row) {
  const auto in = [&](const auto& levels) { return std::ranges::find(levels, row.Source) != std::end(levels); };
  return row.Mechanic == Kind::JJ   ? in(kSettledRing)
         : row.Mechanic == Kind::KK ? in(kSettledSides)
         : row.Mechanic == Kind::WW ? in(kSettledCircles)
         : row.Mechanic == Kind::GV ? in(kSettledTrain)
         : row.Mechanic == Kind::EK ? in(kSettledOrbits)
                                    : in(kSettledSticks);
}

constexpr int kShares = 8, kOpening = 60;  // shares of the work that run side by side; master levels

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
    EXPECT_GE(grade.window, 0.06);
    EXPECT_LE(grade.wait, 5);
    EXPECT_LE(grade.seconds, 35);
    if (row.Level <= kOpening) {
      EXPECT_GE(grade.forgives, 0.1);
    }
  }
}

INSTANTIATE_TEST_SUITE_P(, PlaysLevels, testing::Range(0, kShares));

}  // namespace
}  // namespace QV
