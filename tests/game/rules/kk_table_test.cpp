/*
 * Pins the shipped KK table to its design, so that an edit to a row shows up as a failure here.
 * The first test counts traits over the table and compares totals and extremes, the second holds
 * single rows to value ranges and to the geometry of touching dots, and the third ties teaching
 * cards and archetypes to level numbers. The tests share no state and can run in any order. Most
 * failures print the level number, which leads straight to the row at fault.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "game/mechanics/kk/rules/kk_ladder.h"
#include "game/mechanics/kk/rules/kk_queues.h"

namespace QV::Policy {
namespace {

using KKLevel = KKLadder::Level;

// One side with a slot string is enough to make the whole level gapped. A level whose slot strings
// are all empty has plain queues.
bool Gapped(const KKLevel& l) {
  return std::ranges::any_of(l.Slots, [](const auto& slots) { return !slots.empty(); });
}

// A census of the table: whoever changes a row on purpose has to change the totals below with it.
TEST(KKTable, HasItsShape) {
  std::map<std::string, int> rows;
  std::set<int> dots, sides, speeds, blanks;
  // An assert rather than an expect, because the totals below mean nothing for a table of another
  // length.
  ASSERT_EQ(KKLadder::Table().size(), 300u);
  for (const KKLevel& l : KKLadder::Table()) {
    // The two "usual" traits compare floats exactly. That works while a row holds the very value
    // of the literal; a radius reached by arithmetic could miss 1.8f by a bit and drop out of the
    // count.
    const std::pair<const char*, bool> traits[] = {
        {"clockwise", !l.NormalDirection}, {"choose", l.Choose},        {"gaps", Gapped(l)},
        {"speed", l.SpeedVary > 0},        {"surge", l.Surge},          {"alternate", l.AlterEvery > 0},
        {"stop", l.StopEvery > 0},         {"clock", l.TimeLimit > 0},  {"pace", l.ShotTimeAlt > 0},
        {"slow_tap", l.TapSlowRatio > 0},  {"pulse", l.PulseEvery > 0}, {"usual ring", l.Radius == 1.8f},
        {"usual shot", l.ShotTime == 0.1f}};
    // Adds 0 or 1. The index creates the entry even for 0, so a trait that no level has would show
    // up as a zero and not as a missing name.
    for (const auto& [name, has] : traits) rows[name] += has;
    dots.insert(l.Dots());
    // The cast cuts off the fraction, so the speed limits checked below are whole numbers: 145.9
    // would still count as 145.
    speeds.insert(int(l.Speed));
    for (int side = 0; side < 4; ++side) sides.insert(l.QueueCount(side));
    // Levels without ring dots stay out, or the low end of the span would be 0 instead of 1.
    if (!l.BlankAngles.empty()) blanks.insert(int(l.BlankAngles.size()));
    EXPECT_FALSE(l.Choose && Gapped(l)) << l.Number;
    // Ring dots arrive at level 4, where their card stands, and stay from then on. Level 280 is
    // the one later level without them, which is why it is excepted here and for the sizes.
    EXPECT_EQ(l.BlankAngles.empty(), l.Number < 4 || l.Number == 280) << l.Number;
    EXPECT_EQ(l.BlankSizes.empty(), l.Number < 40 || l.Number == 280) << l.Number;
    // Works in one direction: a surge may not come before its card at 121, but later levels are
    // free to go without. The smaller ring and level 71 follow the same pattern.
    EXPECT_TRUE(!l.Surge || l.Number >= 121) << l.Number;
    EXPECT_TRUE(l.Radius == 1.8f || l.Number >= 71) << l.Number;
  }
  // Traits overlap, so the counts do not add up to 300. The last two count the ordinary case: 280
  // usual rings leave 20 levels with another radius, and 278 usual shots leave 22 with another
  // shot time.
  EXPECT_EQ(rows, (std::map<std::string, int>{{"clockwise", 144},
                                              {"choose", 72},
                                              {"gaps", 52},
                                              {"speed", 36},
                                              {"surge", 16},
                                              {"alternate", 20},
                                              {"stop", 19},
                                              {"clock", 16},
                                              {"pace", 18},
                                              {"slow_tap", 17},
                                              {"pulse", 20},
                                              {"usual ring", 280},
                                              {"usual shot", 278}}));
  // A set is sorted, so its first and last elements are the minimum and maximum. The set must not
  // be empty, since both ends are dereferenced.
  const auto span = [](const std::set<int>& values) { return std::pair(*values.begin(), *values.rbegin()); };
  EXPECT_EQ(span(dots), std::pair(4, 24));
  EXPECT_EQ(span(sides), std::pair(0, 13));
  EXPECT_EQ(span(speeds), std::pair(42, 145));
  EXPECT_EQ(span(blanks), std::pair(1, 20));
}

TEST(KKTable, KeepsItsRanges) {
  // Zero stands for a trait that is switched off and passes whatever the limits are. Both limits
  // are inclusive.
  const auto within = [](float value, float from, float to) { return value == 0 || (value >= from && value <= to); };
  for (const KKLevel& l : KKLadder::Table()) {
    EXPECT_TRUE(within(l.SpeedVary, 1.68f, 2.3f) && within(l.SpeedEvery, 1.6f, 2.48f)) << l.Number;
    EXPECT_TRUE(within(l.AlterEvery, 3, 5.4f) && within(l.StopEvery, 0.7f, 1.03f)) << l.Number;
    EXPECT_TRUE(within(l.TimeLimit, 8, 39) && within(l.ShotTimeAlt, 0.25f, 0.32f)) << l.Number;
    EXPECT_TRUE(within(l.TapSlowRatio, 1.65f, 2.1f) && within(l.PulseEvery, 1, 1.46f)) << l.Number;
    // The usual 0.1 lies outside the slow range, so it needs its own exact comparison. The radius
    // below is handled alike.
    EXPECT_TRUE(l.ShotTime == 0.1f || within(l.ShotTime, 0.24f, 0.34f)) << l.Number;
    EXPECT_TRUE(l.Radius == 1.8f || within(l.Radius, 1.45f, 1.52f)) << l.Number;
    // The size has to equal one of six steps exactly; a value between two steps, such as 1.05,
    // fails.
    EXPECT_TRUE(std::ranges::count(std::array{0.9f, 1.0f, 1.1f, 1.2f, 1.3f, 1.4f}, l.Size)) << l.Number;
    // The sizes run parallel to the angles by index. They are either left out altogether or given
    // for each ring dot, so a half-filled list fails.
    EXPECT_TRUE(l.BlankSizes.empty() || l.BlankSizes.size() == l.BlankAngles.size()) << l.Number;
    for (float size : l.BlankSizes) EXPECT_TRUE(within(size, 0.8f, 1.5f)) << l.Number;
    for (int side = 0; side < 4; ++side) {
      EXPECT_TRUE(l.QueueSizes[side].empty() || int(l.QueueSizes[side].size()) == l.QueueCount(side)) << l.Number;
      for (float size : l.QueueSizes[side]) EXPECT_TRUE(within(size, 0.75f, 1.35f)) << l.Number;
      // In a gapped level the 'o' marks are the dots, and their number has to match the queue: a
      // string with three of them needs a count of 3, however long it is. A side without a string
      // passes only with an empty queue.
      EXPECT_TRUE(!Gapped(l) || std::ranges::count(l.Slots[side], 'o') == l.QueueCount(side)) << l.Number;
    }
    const float gap = KKQueues::GapFor(l);
    EXPECT_TRUE(gap >= 0.475f && gap <= 0.6385f) << l.Number << ": " << gap;
    // Dots that touch each other, in a queue or on the ring, would fail the level before the first tap.
    for (int side = 0; side < 4; ++side)
      for (int dot = 1; dot < l.QueueCount(side); ++dot)
        EXPECT_GT(KKQueues::PitchFor(l), KKDifficulty::RadiusOf(l, KKDifficulty::QueuedSize(l, side, dot - 1)) +
                                             KKDifficulty::RadiusOf(l, KKDifficulty::QueuedSize(l, side, dot)))
            << l.Number;
    // Compares each pair once: three ring dots give the pairs 1-0, 2-0 and 2-1. With fewer than
    // two there is nothing to compare.
    for (std::size_t i = 0; i < l.BlankAngles.size(); ++i)
      for (std::size_t j = 0; j < i; ++j) {
        // The factor turns degrees into radians for the sine below. Two dots at an angle apart on
        // a ring of radius R are 2 * R * sin(angle / 2) from each other in a straight line: 60
        // degrees on a ring of 1.8 gives 1.8, which must exceed the sum of both radii.
        const double apart = std::abs(KKQueues::Wrap(l.BlankAngles[i] - l.BlankAngles[j])) * 0.0174533;
        EXPECT_GT(2 * l.Radius * std::sin(apart / 2),
                  KKDifficulty::BlankRadiusMax(l, i) + KKDifficulty::BlankRadiusMax(l, j))
            << l.Number;
      }
  }
}

TEST(KKTable, TeachesOneThingAfterAnother) {
  // Level number to card text and lesson tag. Milestone cards such as level 25 carry an empty tag
  // because they announce no new trick.
  const std::map<int, std::pair<std::string, std::string>> cards = {{1, {"TAP: ALL FOUR SIDES FIRE!", "core"}},
                                                                    {4, {"NEW! AVOID THE RING DOTS!", "ring_dots"}},
                                                                    {7, {"NEW! UNEVEN QUEUES!", "uneven"}},
                                                                    {11, {"NEW! TAP A SIDE TO FIRE IT!", "choose"}},
                                                                    {13, {"NEW! DIRECTION CAN CHANGE!", "alternate"}},
                                                                    {16, {"NEW! TAPS CHANGE DIRECTION!", "dir_tap"}},
                                                                    {21, {"NEW! TAPS CHANGE SPEED!", "slow_tap"}},
                                                                    {23, {"NEW! GAPS IN THE QUEUES!", "gaps"}},
                                                                    {25, {"LEVEL 25!", ""}},
                                                                    {26, {"NEW! SPEED CHANGES!", "speed"}},
                                                                    {31, {"NEW! BIG DOTS!", "big"}},
                                                                    {36, {"NEW! SLOW SHOTS!", "slow_shot"}},
                                                                    {41, {"NEW! THE RING CAN STOP!", "stop"}},
                                                                    {46, {"NEW! SMALL DOTS!", "small"}},
                                                                    {50, {"LEVEL 50!", ""}},
                                                                    {51, {"NEW! RING DOTS PULSE!", "pulse"}},
                                                                    {56, {"NEW! MIXED SIZES!", "mixed"}},
                                                                    {61, {"NEW! BEAT THE CLOCK!", "clock"}},
                                                                    {66, {"NEW! SHOT SPEED CHANGES!", "pace"}},
                                                                    {71, {"NEW! SMALLER RING!", "ring"}},
                                                                    {81, {"NEW! EACH SIDE ITS OWN SIZE!", "sides"}},
                                                                    {91, {"NEW! DOUBLE TROUBLE!", "double"}},
                                                                    {100, {"LEVEL 100!", ""}},
                                                                    {121, {"NEW! SPEED SURGES!", "surge"}},
                                                                    {150, {"LEVEL 150. HALFWAY!", ""}},
                                                                    {171, {"NEW! TRIPLE TWIST!", "triple"}},
                                                                    {200, {"LEVEL 200!", ""}},
                                                                    {250, {"LEVEL 250!", ""}},
                                                                    {251, {"NEW! FOUR AT ONCE!", "quad"}},
                                                                    {275, {"LEVEL 275. THE FINAL 25", ""}},
                                                                    {299, {"ONE MORE TO GO", ""}},
                                                                    {300, {"THE FINAL LEVEL!", ""}}};
  // Indexed by the last digit of the level number, so the list starts with the boss of levels 10,
  // 20 and so on.
  constexpr std::string_view cycle[] = {"boss",  "teach",  "practice", "standard", "marathon",
                                        "twist", "sniper", "breather", "combo",    "preboss"};
  for (const KKLevel& l : KKLadder::Table()) {
    const auto card = cards.find(l.Number);
    // A level missing from the map must have neither card nor tag, so a stray card in the table
    // fails as well.
    EXPECT_EQ(l.Card, card == cards.end() ? "" : card->second.first);
    EXPECT_EQ(l.Teaches, card == cards.end() ? "" : card->second.second);
    EXPECT_TRUE(l.Teaches.empty() || l.Number == 1 || l.Archetype == "teach") << l.Number;
    const bool lesson = l.Archetype == "teach" || l.Archetype == "relief";
    // The first ten levels are free of the cycle, and lesson or relief levels may replace a step
    // of it. Level 36 teaches slow shots, for example, where its last digit would ask for a
    // sniper.
    EXPECT_TRUE(l.Number <= 10 || lesson || l.Archetype == cycle[l.Number % 10]) << l.Number;
  }
  EXPECT_EQ(KKLadder::For(100).Mechanics, "choose clockwise clock ring ring_dots");
  EXPECT_EQ(KKLadder::For(280).Mechanics, "alternate clock gaps");
  // Numbers outside the table are clamped to its first or last level.
  EXPECT_EQ(KKLadder::For(-5).Number, 1);
  EXPECT_EQ(KKLadder::For(301).Number, 300);
}

}  // namespace
}  // namespace QV::Policy
