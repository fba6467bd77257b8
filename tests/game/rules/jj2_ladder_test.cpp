#include "game/rules/jj2_ladder.h"

#include <gtest/gtest.h>

#include <map>

namespace QV::Policy {
namespace {

using enum JJ2Ladder::Mechanic;

TEST(JJ2Ladder, HoldsTheWholeSequence) {
  std::map<JJ2Ladder::Mechanic, int> rows;
  std::map<char, int> roles;
  std::map<std::pair<JJ2Ladder::Mechanic, int>, int> sources;
  for (int level = 1; level <= JJ2Ladder::kLevels; ++level) {
    const auto row = JJ2Ladder::For(level);
    EXPECT_EQ(row.Level, level);
    EXPECT_EQ(row.Teaches, row.Role == 't') << level;
    ++rows[row.Mechanic];
    ++roles[row.Role];
    EXPECT_EQ(++sources[std::pair(row.Mechanic, row.Source)], 1) << level;
    EXPECT_TRUE(row.Mechanic != JJ || row.Source == row.Fallback) << level;
    EXPECT_TRUE(row.Role != 'r' || row.Target < JJ2Ladder::For(level - 1).Target) << level;
    const bool peak = row.Role == 'b' || row.Role == 'g';
    EXPECT_TRUE(!peak || level == 500 || JJ2Ladder::For(level + 1).Target < row.Target) << level;
  }
  EXPECT_EQ(rows,
            (std::map<JJ2Ladder::Mechanic, int>{
                {JJ, 60}, {PP, 50}, {KK, 50}, {WW, 50}, {YV, 50}, {EK, 50}, {GV, 50}, {VV, 45}, {T77, 45}, {ZE, 50}}));
  EXPECT_EQ(roles, (std::map<char, int>{{'t', 126}, {'b', 49}, {'g', 5}, {'w', 2}, {'r', 63}, {'p', 255}}));
  EXPECT_EQ(JJ2Ladder::For(-3).Level, 1);
  EXPECT_EQ(JJ2Ladder::For(501).Level, 500);
}

TEST(JJ2Ladder, PlaysTheFallbackOfASwitchedOffMechanic) {
  const auto row = JJ2Ladder::Resolve(4, "ww");
  EXPECT_EQ(row.Mechanic, JJ);
  EXPECT_EQ(row.Source, 1);
  EXPECT_FALSE(row.Teaches);
  EXPECT_FLOAT_EQ(row.Target, 0.348f);
  EXPECT_EQ(row.Role, 't');
  EXPECT_EQ(JJ2Ladder::Resolve(39, "pp").Source, 10);
  EXPECT_TRUE(JJ2Ladder::Resolve(27, "jj,ww").Teaches);

  EXPECT_TRUE(JJ2Ladder::IsOff(WW, " WW , kk "));
  EXPECT_TRUE(JJ2Ladder::IsOff(KK, " WW , kk "));
  EXPECT_TRUE(JJ2Ladder::IsOff(T77, "77"));
  EXPECT_FALSE(JJ2Ladder::IsOff(T77, "t77"));
  EXPECT_FALSE(JJ2Ladder::IsOff(WW, "w w"));
  EXPECT_FALSE(JJ2Ladder::IsOff(WW, "ww;kk"));
  EXPECT_FALSE(JJ2Ladder::IsOff(WW, ""));
}

TEST(JJ2Ladder, CheersAtMilestones) {
  const std::pair<int, const char*> cards[] = {{5, "LEVEL 5.  KEEP GOING!"},
                                               {230, "LEVEL 230.  SUPERB!"},
                                               {250, "LEVEL 250!  ELITE!"},
                                               {500, "LEVEL 500!  GOD TIER!"}};
  for (const auto& [level, card] : cards) EXPECT_EQ(JJ2Ladder::MilestoneCard(level), card);
  for (int level : {0, 7, 235, 240, 245, 255, 505}) EXPECT_FALSE(JJ2Ladder::MilestoneCard(level)) << level;
}

TEST(JJ2Ladder, LetsOnlyTeachingCardsThrough) {
  const std::pair<const char*, const char*> cards[] = {{"TAP: ALL FOUR SIDES FIRE!", "TAP: ALL FOUR SIDES FIRE!"},
                                                       {"LEVEL 55.  TIME LIMITS!", "TIME LIMITS!"},
                                                       {"LEVEL 55.TIME LIMITS!", "TIME LIMITS!"},
                                                       {"LEVEL 300!  FADE IN-OUT", "FADE IN-OUT"},
                                                       {"BOSS LEVEL", "BOSS LEVEL"},
                                                       {"level 5", "level 5"}};
  for (const auto& [text, card] : cards) EXPECT_EQ(JJ2Ladder::RowCard(text), card) << text;
  for (const char* text : {"", "LEVEL ", "LEVEL 12", "LEVEL 10.  AWESOME!", "LEVEL 1,050! BEYOND GOOD!", "BOSS LEVEL!",
                           "ONE MORE TO GO", "PEAK 3", "CHAPTER 2"})
    EXPECT_FALSE(JJ2Ladder::RowCard(text)) << text;
}

}  // namespace
}  // namespace QV::Policy
