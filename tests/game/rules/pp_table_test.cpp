/*
 * Pins the shipped PP table in the same three ways as the KK table: a census of traits and
 * extremes, value ranges for single rows, and the order in which cards introduce new tricks. The
 * rows are read straight from the ladder and the tests share nothing, so a failure points at the
 * table or at the code that fills its rows. A deliberate change to a level usually means adjusting
 * the expected numbers here too.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>

#include "game/mechanics/pp/rules/pp_ladder.h"

namespace QV::Policy {
namespace {

using PPLevel = PPLadder::Level;

// Counts how many levels show each trait and which extremes the table reaches. A single edited row
// can move several of these numbers at once.
TEST(PPTable, HasItsShape) {
  std::map<std::string, int> rows;
  // Whole-number fields are stored as floats here too, so that one kind of set serves them along
  // with speeds and sizes.
  std::set<float> dots, speeds, sizes, clocks;
  std::set<std::size_t> blocks;
  // Stops the test at once when the table has another length, as the totals below would then all
  // be misleading.
  ASSERT_EQ(PPLadder::Table().size(), 300u);
  for (const PPLevel& l : PPLadder::Table()) {
    // A level can have several traits or none of them, so the counts are independent of each
    // other. The size is compared exactly and counts only if the row holds the same float as the
    // literal.
    const std::pair<const char*, bool> traits[] = {{"angles", !l.StickAngles.empty()},
                                                   {"blocks", !l.BlockAngles.empty()},
                                                   {"sizes", !l.Sizes.empty()},
                                                   {"widths", !l.StickPrecision.empty()},
                                                   {"reversed", !l.NormalDirection},
                                                   {"speed", l.SpeedVary > 0},
                                                   {"surge", l.Surge},
                                                   {"alternate", l.AlterEvery > 0},
                                                   {"stop", l.StopEvery > 0},
                                                   {"clock", l.TimeLimit > 0},
                                                   {"divi", l.DiviThru > 0},
                                                   {"dir_tap", l.TapReverses},
                                                   {"slow_tap", l.TapSlowRatio > 0},
                                                   {"mixed", l.MixedSizes},
                                                   {"ring", l.Radius < 2},
                                                   {"size 1.1", l.Size == 1.1f}};
    for (const auto& [name, has] : traits) rows[name] += has;
    dots.insert(float(l.Dots));
    speeds.insert(l.Speed);
    sizes.insert(l.Size);
    // Untimed levels hold 0 and are left out, so that the low end of the span is the shortest real
    // clock, 26. Levels without blocks are skipped below for the same reason.
    if (l.TimeLimit) clocks.insert(float(l.TimeLimit));
    if (!l.BlockAngles.empty()) blocks.insert(l.BlockAngles.size());
    // The shipped rows have a stick for each dot. The ladder can also build rows with more sticks
    // than dots, so this is a rule of the table and not of the type.
    EXPECT_EQ(l.Dots, l.Sticks) << l.Number;
    // Holds in both directions: the small ring must appear on these levels and nowhere else. That
    // is level 46, where it is taught, and then 57, 77, 97 and so on up to 297, which makes 1 + 13
    // = 14, the "ring" count below.
    EXPECT_EQ(l.Radius < 2, l.Number == 46 || (l.Number >= 57 && l.Number % 20 == 17)) << l.Number;
  }
  // The maps are compared whole, so a renamed trait fails just as a changed count does. The order
  // of this list does not matter, as the map sorts by name.
  EXPECT_EQ(rows, (std::map<std::string, int>{{"angles", 224},
                                              {"blocks", 89},
                                              {"sizes", 51},
                                              {"widths", 20},
                                              {"reversed", 36},
                                              {"speed", 30},
                                              {"surge", 6},
                                              {"alternate", 15},
                                              {"stop", 21},
                                              {"clock", 21},
                                              {"divi", 20},
                                              {"dir_tap", 17},
                                              {"slow_tap", 20},
                                              {"mixed", 20},
                                              {"ring", 14},
                                              {"size 1.1", 214}}));
  // Converts both ends to float, because the block counts are of another type than the rest. The
  // set must hold at least one value.
  const auto span = [](const auto& values) { return std::pair(float(*values.begin()), float(*values.rbegin())); };
  EXPECT_EQ(span(dots), std::pair(2.0f, 12.0f));
  EXPECT_EQ(span(speeds), std::pair(30.0f, 82.0f));
  EXPECT_EQ(span(sizes), std::pair(0.85f, 1.25f));
  EXPECT_EQ(span(clocks), std::pair(26.0f, 54.0f));
  EXPECT_EQ(span(blocks), std::pair(2.0f, 32.0f));
  // Names the level that reaches the top speed of the span above, so the peak cannot move to
  // another level unnoticed.
  EXPECT_EQ(PPLadder::For(166).Speed, 82);
}

// Checks rows one by one, where the census sees only totals and extremes.
TEST(PPTable, KeepsItsRanges) {
  // The stick precision of levels 11 to 19, shrinking step by step from the wide beginner value to
  // the usual one: level 11 reads index 0 and gets 1.07, level 19 reads index 8 and gets 0.7.
  constexpr float early[] = {1.07f, 1.03f, 0.98f, 0.93f, 0.89f, 0.84f, 0.79f, 0.74f, 0.7f};
  // Unlike its KK counterpart this does not let 0 pass, so fields that can be switched off test
  // for 0 themselves.
  const auto within = [](float value, float from, float to) { return value >= from && value <= to; };
  for (const PPLevel& l : PPLadder::Table()) {
    // The two comparisons in front keep the index between 0 and 8. From level 20 on, precision is
    // 0.65 throughout.
    EXPECT_EQ(l.Precision, l.Number <= 10 ? 1.12f : l.Number < 20 ? early[l.Number - 11] : 0.65f) << l.Number;
    EXPECT_TRUE(l.Radius == 2 || within(l.Radius, 1.65f, 1.73f)) << l.Number;
    EXPECT_TRUE(l.ShotTime == 0.1f || within(l.ShotTime, 0.25f, 0.34f)) << l.Number;
    EXPECT_TRUE(l.TapSlowRatio == 0 || within(l.TapSlowRatio, 1.72f, 2.1f)) << l.Number;
    EXPECT_TRUE(l.DiviThru == 0 || within(l.DiviThru, 2, 11)) << l.Number;
    // An empty list means the level has no individual values. Otherwise the list runs parallel to
    // the dots, or to the sticks in the two checks below, and must match their number exactly.
    EXPECT_TRUE(l.Sizes.empty() || int(l.Sizes.size()) == l.Dots) << l.Number;
    EXPECT_TRUE(l.StickAngles.empty() || int(l.StickAngles.size()) == l.Sticks) << l.Number;
    EXPECT_TRUE(l.StickPrecision.empty() || int(l.StickPrecision.size()) == l.Sticks) << l.Number;
    // No exception for an empty list here: blocks need a size apiece, and a level without blocks
    // may not carry leftover sizes.
    EXPECT_EQ(l.BlockSizes.size(), l.BlockAngles.size()) << l.Number;
    for (float size : l.Sizes) EXPECT_TRUE(within(size, 0.7f, 1.3f)) << l.Number;
    // Angles are written from 0 up to less than a full turn, so neither a negative angle nor 360
    // is accepted.
    for (float angle : l.StickAngles) EXPECT_TRUE(within(angle, 0, 357.4f)) << l.Number;
    // Sticks come in three exact widths and nothing between them: thin, usual and thick.
    for (float width : l.StickPrecision) EXPECT_TRUE(width == 0.42f || width == 0.65f || width == 1) << l.Number;
    for (float angle : l.BlockAngles) EXPECT_TRUE(within(angle, 0.3f, 352.4f)) << l.Number;
    for (float size : l.BlockSizes) EXPECT_TRUE(within(size, 0.8f, 1.6f)) << l.Number;
  }
}

TEST(PPTable, TeachesOneThingAfterAnother) {
  // The expected cards by level. The second text is the tag of the trick being taught; it is empty
  // for milestones, which only celebrate the number.
  const std::map<int, std::pair<std::string, std::string>> cards = {{1, {"LAND DOTS ON STICKS!", "core"}},
                                                                    {7, {"NEW! CLOCKWISE!", "reverse"}},
                                                                    {11, {"NEW! SPEED CHANGES!", "speed"}},
                                                                    {13, {"NEW! AVOID THE OTHER DOTS!", "blocks"}},
                                                                    {16, {"NEW! BIG DOTS!", "big"}},
                                                                    {21, {"NEW! DIRECTION CAN CHANGE!", "alternate"}},
                                                                    {25, {"LEVEL 25!", ""}},
                                                                    {26, {"NEW! ODD DIVISIONS!", "divi"}},
                                                                    {31, {"NEW! TAPS CHANGE DIRECTION!", "dir_tap"}},
                                                                    {36, {"NEW! SMALL DOTS!", "small"}},
                                                                    {41, {"NEW! THE RING CAN STOP!", "stop"}},
                                                                    {46, {"NEW! SMALLER RING!", "ring"}},
                                                                    {50, {"LEVEL 50!", ""}},
                                                                    {51, {"NEW! TAPS CHANGE SPEED!", "slow_tap"}},
                                                                    {56, {"NEW! SLOW SHOTS!", "slow_shot"}},
                                                                    {61, {"NEW! DOTS GET SMALLER!", "shrink"}},
                                                                    {66, {"NEW! THICK AND THIN SPOKES", "widths"}},
                                                                    {71, {"NEW! BEAT THE CLOCK!", "clock"}},
                                                                    {81, {"NEW! MIXED SIZES!", "mixed"}},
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
  // The last digit of the level number picks the step: 12 is practice, 18 is a combo and 20 is a
  // boss.
  constexpr std::string_view cycle[] = {"boss",  "teach",  "practice", "standard", "marathon",
                                        "twist", "sniper", "breather", "combo",    "preboss"};
  for (const PPLevel& l : PPLadder::Table()) {
    const auto card = cards.find(l.Number);
    // Levels that are not in the map must have an empty card and an empty tag, so the map is
    // complete as well as correct.
    EXPECT_EQ(l.Card, card == cards.end() ? "" : card->second.first);
    EXPECT_EQ(l.Teaches, card == cards.end() ? "" : card->second.second);
    // A new trick belongs on a teaching level. Level 1 is excepted, as it carries the core lesson
    // outside the cycle.
    EXPECT_TRUE(l.Teaches.empty() || l.Number == 1 || l.Archetype == "teach") << l.Number;
    const bool lesson = l.Archetype == "teach" || l.Archetype == "relief";
    // Levels up to 10 may be of another kind, and so may lesson and relief levels. The rest must
    // follow the cycle: level 299 has to be a preboss unless it is one of those two.
    EXPECT_TRUE(l.Number <= 10 || lesson || l.Archetype == cycle[l.Number % 10]) << l.Number;
  }
  // The tags are compared as one string, so their order counts too. Other code splits the string
  // at the spaces.
  EXPECT_EQ(PPLadder::For(18).Mechanics, "speed blocks");
  EXPECT_EQ(PPLadder::For(300).Mechanics, "slow_tap mixed widths");
  // Level 0 and level 301 fall just outside the table and are answered with its nearest end.
  EXPECT_EQ(PPLadder::For(0).Number, 1);
  EXPECT_EQ(PPLadder::For(301).Number, 300);
}

}  // namespace
}  // namespace QV::Policy
