#include <gtest/gtest.h>

#include <cmath>
#include <map>
#include <set>

#include "game/mechanics/thread/rules/thread_board.h"
#include "game/mechanics/thread/rules/thread_rows.h"
#include "game/rules/jj2_ladder.h"

namespace QV::Policy {
namespace {

using ThreadKind = ThreadLadder::Kind;

bool Within(double value, double from, double to) { return value >= from - 1e-9 && value <= to + 1e-9; }

TEST(ThreadTable, IsBuiltAsPlanned) {
  for (int n = 1; n <= ThreadLadder::kLevels; ++n) {
    const auto& plan = ThreadLadderRows::PlanOf(n);
    const auto level = ThreadLadder::For(n);
    std::map<ThreadKind, int> parts;
    int movers = 0;
    for (const auto& part : level.Parts) {
      ++parts[part.Kind];
      movers += part.Kind == ThreadKind::Goal && part.Period > 0;
    }
    EXPECT_EQ(parts[ThreadKind::Peg], plan.pegs) << n;
    EXPECT_EQ(parts[ThreadKind::Slider], plan.sliders) << n;
    EXPECT_EQ(parts[ThreadKind::Orbit], plan.orbits) << n;
    EXPECT_EQ(parts[ThreadKind::Blink], plan.blinks) << n;
    EXPECT_EQ(parts[ThreadKind::Spoke], plan.spokes) << n;
    EXPECT_EQ(movers, plan.movers) << n;
    EXPECT_EQ(level.Goals(), plan.goals + plan.movers) << n;
    EXPECT_TRUE(level.TrailWall);
  }
}

TEST(ThreadTable, KeepsItsRanges) {
  for (int n = 1; n <= ThreadLadder::kLevels; ++n)
    for (const auto& p : ThreadLadder::For(n).Parts) {
      SCOPED_TRACE("level " + std::to_string(n) + ", at " + std::to_string(p.X) + " " + std::to_string(p.Y));
      switch (p.Kind) {
        case ThreadKind::Peg:
          EXPECT_TRUE(Within(p.X, -2.16, 2.16) && Within(p.Y, -4.23, 2.61));
          break;
        case ThreadKind::Goal:
          EXPECT_TRUE(Within(p.X, -1.629, 1.92) && Within(p.Y, -3.92, 1.67));
          EXPECT_TRUE(p.Period == 0 || (Within(p.DX, 0.255, 1.514) && Within(p.Period, 1.962, 3.783)));
          break;
        case ThreadKind::Slider:
          EXPECT_TRUE(Within(p.DX, 0.435, 1.502) && Within(p.Period, 1.811, 3.376));
          break;
        case ThreadKind::Orbit:
          EXPECT_TRUE(Within(p.Radius, 0.419, 1.961) && Within(p.Count, 3, 16) && Within(p.Span, 180, 309.512));
          EXPECT_TRUE(Within(std::abs(p.Speed), 42.312, 103.07));
          break;
        case ThreadKind::Blink:
          EXPECT_TRUE(Within(p.Period, 2.071, 3.344) && Within(p.On, 0.422, 0.82) && Within(p.Phase, 0, 0.989));
          break;
        case ThreadKind::Spoke:
          EXPECT_TRUE(p.Count == 2 && Within(std::abs(p.Speed), 57.659, 123));
          break;
      }
    }
}

// On the boards that players meet, for half a minute.
TEST(ThreadTable, NothingRunsThroughAnythingElse) {
  struct Ball {
    int part;
    ThreadBoard::Point at;
    double radius;
  };
  for (int level = 1; level <= JJ2Ladder::kLevels; ++level) {
    const auto row = JJ2Ladder::For(level);
    if (row.Mechanic != JJ2Ladder::Mechanic::T77) continue;
    const ThreadBoard board(ThreadLadder::For(row.Source));
    std::set<std::pair<int, int>> met;  // parts
    for (double t = 0; t < 30; t += 0.05) {
      std::vector<Ball> balls;
      for (int g = 0; g < board.Goals(); ++g) balls.push_back({board.GoalPart(g), board.Goal(g, t), board.GoalSize()});
      const std::size_t goals = balls.size();
      if (t == 0) balls.push_back({-1, {board.Level.StartX, board.Level.StartY}, ThreadBoard::kPlayer});
      for (int p = 0; p < board.Count(); ++p)
        for (int k = 0; k < board.Items(p); ++k)
          if (board.Solid(p, k, t)) balls.push_back({p, board.Peg(p, k, t), ThreadBoard::kPeg});
      for (std::size_t a = 0; a < balls.size(); ++a)
        for (std::size_t b = std::max(a + 1, goals); b < balls.size(); ++b)
          if (std::hypot(balls[a].at.x - balls[b].at.x, balls[a].at.y - balls[b].at.y) <
              balls[a].radius + balls[b].radius - 0.005)
            met.emplace(balls[a].part, balls[b].part);
    }
    for (const auto& [a, b] : met) ADD_FAILURE() << "level " << level << ": parts " << a << " and " << b;
  }
}

TEST(ThreadTable, TeachesOneThingAfterAnother) {
  std::map<int, std::string> cards;
  std::vector<std::string_view> twists;
  for (int n = 1; n <= ThreadLadder::kLevels; ++n) {
    const auto level = ThreadLadder::For(n);
    if (!level.Card.empty()) cards[n] = level.Card;
    if (!level.Twist.empty()) twists.push_back(level.Twist);
    EXPECT_EQ(level.CardIsMilestone, level.Card.ends_with("BOSS LEVEL!") || level.Card == "SUPER BOSS!") << n;
  }
  EXPECT_EQ(twists, std::vector(ThreadLadder::Twists.begin(), ThreadLadder::Twists.end()));
  EXPECT_EQ(cards.size(), 19u);
  EXPECT_EQ(cards[9], "NEW! REACH EVERY RED DOT");
  EXPECT_EQ(cards[95], "BOSS LEVEL!");
  EXPECT_EQ(cards[100], "SUPER BOSS!");
}

TEST(ThreadTable, AnswersForEveryNumber) {
  EXPECT_EQ(ThreadLadder::For(-7).Number, 1);
  EXPECT_EQ(ThreadLadder::For(101).Name, "The Last Knot");
  EXPECT_EQ(ThreadLadder::For(23).Note,
            "rows: switchback, 3 walls 1.53 apart, the red dot sliding, the thread a wall (h 0.09, seed 230000)");
  try {
    ThreadLadderRows::Row(-3);
    FAIL();
  } catch (const std::out_of_range& error) {
    EXPECT_STREQ(error.what(), "no such level: -3");
  }
  EXPECT_EQ(ThreadLadder::Pegs({1, 2, 3, 4, 5}).size(), 2u) << "a last value without a pair is no peg";
}

}  // namespace
}  // namespace QV::Policy
