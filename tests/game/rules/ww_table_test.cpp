#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <set>
#include <sstream>

#include "game/mechanics/ww/rules/ww_board.h"

namespace QV::Policy {
namespace {

using WWLevel = WWLadder::Level;

std::set<std::string> Words(const std::string& text) {
  std::istringstream words(text);
  return {std::istream_iterator<std::string>(words), {}};
}

// Does everything on the board stand clear of the rest, before the first tap and while the rings turn?
bool StandsClear(const WWLevel& l) {
  constexpr double kAir = 0.0799;
  struct Waiting {
    int feed;
    WWBoard::Point at;
    double radius;
  };
  std::vector<Waiting> queued;
  const auto queues = l.Volleys();
  const float gap = WWBoard::GapFor(l);
  for (int feed = 0; feed < l.FeedCount(); ++feed)
    for (int dot = 0; dot < l.CountOf(feed); ++dot)
      queued.push_back({feed, WWBoard::SlotPosition(l, feed, queues.SlotsBack(feed, dot, {}), gap),
                        WWDifficulty::FeedRadius(l, feed)});
  for (std::size_t i = 0; i < queued.size(); ++i)
    for (std::size_t j = 0; j < i; ++j) {
      const double apart = std::hypot(queued[i].at.x - queued[j].at.x, queued[i].at.y - queued[j].at.y);
      const double air = queued[i].feed == queued[j].feed ? 0 : kAir;
      if (apart <= queued[i].radius + queued[j].radius + air) return false;
    }
  for (int k = 0; k < l.RingCount(); ++k) {
    const auto& ring = l.Rings[k];
    const double reach = ring.Radius + WWDifficulty::LargestOnRing(l, k);
    for (const auto& dot : queued)
      if (std::hypot(dot.at.x - ring.X, dot.at.y - ring.Y) < reach + dot.radius + kAir) return false;
    for (int other = 0; other < k; ++other) {
      const auto& next = l.Rings[other];
      const double apart = std::hypot(ring.X - next.X, ring.Y - next.Y);
      if (apart < reach + next.Radius + WWDifficulty::LargestOnRing(l, other) + kAir) return false;
    }
    for (std::size_t i = 0; i < ring.Blanks.size(); ++i)
      for (std::size_t j = 0; j < i; ++j) {
        const double half = (ring.Blanks[i] - ring.Blanks[j]) * 3.14159265 / 360;
        const double touch = WWDifficulty::BlankRadiusMax(l, k, int(i)) + WWDifficulty::BlankRadiusMax(l, k, int(j));
        if (2 * ring.Radius * std::abs(std::sin(half)) <= touch) return false;
      }
  }
  return true;
}

TEST(WWTable, HasItsShape) {
  std::map<std::string, int> rows;
  int rings = 0, feeds = 0, clockwise = 0, most_dots = 0, longest = 0;
  ASSERT_EQ(WWLadder::Table().size(), 300u);
  for (const WWLevel& l : WWLadder::Table()) {
    for (const auto& tag : Words(l.Mechanics)) ++rows[tag];
    rings += l.RingCount();
    feeds += l.FeedCount();
    clockwise += int(std::ranges::count(l.Rings, true, &WWLadder::Ring::Clockwise));
    most_dots = std::max(most_dots, l.Dots());
    for (const auto& feed : l.Feeds) {
      longest = std::max(longest, feed.Count);
      EXPECT_TRUE(feed.Slots.empty() || std::ranges::count(feed.Slots, 'o') == feed.Count) << l.Number;
    }
    for (const auto& ring : l.Rings)
      EXPECT_EQ(ring.BlankSizes.size(), l.Number < 40 ? 0 : ring.Blanks.size()) << l.Number;
    rows["plain size"] += l.Size == 1;
  }
  EXPECT_EQ(std::tuple(rings, feeds, clockwise, most_dots, longest), std::tuple(697, 792, 335, 32, 13));
  const std::map<std::string, int> expected = {
      {"one_circle", 19}, {"three", 80},    {"four", 18},  {"choose", 58},    {"ring_dots", 297},
      {"mixed", 17},      {"big", 19},      {"small", 16}, {"surge", 18},     {"speed", 20},
      {"alternate", 25},  {"stop", 19},     {"clock", 19}, {"slow_shot", 19}, {"pace", 18},
      {"dir_tap", 24},    {"slow_tap", 21}, {"pulse", 20}, {"gaps", 57},      {"plain size", 113}};
  for (const auto& [trait, count] : expected) EXPECT_EQ(rows[trait], count) << trait;
}

// Dots that touch, or pass too near each other, would fail a level that nobody has tapped yet.
TEST(WWTable, EverythingStandsClear) {
  for (const WWLevel& l : WWLadder::Table()) EXPECT_TRUE(StandsClear(l)) << l.Number;
}

TEST(WWTable, TeachesOneThingAfterAnother) {
  std::set<std::string> known;
  const std::set<std::string> combined = {"core", "double", "triple", "quadruple"};
  std::vector<int> milestones;
  for (const WWLevel& l : WWLadder::Table()) {
    const std::string lesson(l.Teaches);
    if (l.CardIsMilestone) milestones.push_back(l.Number);
    EXPECT_TRUE(lesson.empty() || !l.Card.empty()) << l.Number;
    for (const auto& tag : Words(l.Mechanics))
      EXPECT_TRUE(!known.insert(tag).second || tag == lesson) << l.Number << " uses " << tag;
    const bool named = !lesson.empty() && !combined.count(lesson);
    EXPECT_TRUE(!named || Words(l.Mechanics).count(lesson)) << l.Number;
  }
  EXPECT_EQ(milestones, (std::vector{25, 50, 100, 150, 200, 250, 275, 299, 300}));
  EXPECT_EQ(WWLadder::For(-7).Mechanics, "");
  EXPECT_EQ(WWLadder::For(101).Mechanics, "circle_sizes ring_dots speed dir_tap");
  EXPECT_EQ(WWLadder::For(251).Mechanics, "circle_sizes ring_dots big speed stop dir_tap");
  EXPECT_EQ(WWLadder::For(1000).Mechanics, "side ring_dots surge clock dir_tap pulse");
}

}  // namespace
}  // namespace QV::Policy
