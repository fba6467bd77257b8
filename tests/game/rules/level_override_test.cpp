/*
 * Exercises level overrides given as JSON: reading the entry for one level, laying its patch over
 * a classic row, and refusing entries that are malformed or would make the level unplayable. Two
 * helpers build a complete row and wrap an entry in its surrounding object.
 */
#include "game/rules/level_override.h"

#include <gtest/gtest.h>

#include "game/rules/playable.h"

namespace QV::Policy {
namespace {

// The patch is applied after the reset, so values set by the row win over the defaults. The level
// must have a row.
ClassicLevel Row(int level) {
  ClassicLevel row;
  row.Reset();
  ClassicTable::RowOf(level)->ApplyTo(row);
  return row;
}

// The entry is judged against row 10 whatever level it is filed under, so the level argument
// changes nothing but the key.
std::optional<LevelOverride> Read(const std::string& entry, int level = 45) {
  const std::string name = std::to_string(level);
  return LevelOverride::Read("{\"" + name + "\": " + entry + "}", name, Row(10)).entry;
}

TEST(LevelOverride, WritesOverTheRow) {
  const auto entry = Read(R"({"totalDots": 9, "ppMode": false, "currentSpeed": 40.5, "normalDirection": true,
      "fadeVaried": true, "dot_position_array": "10, 30,,x", "message": "HI"})");
  ASSERT_TRUE(entry);
  ClassicLevel level = Row(10);
  entry->patch.ApplyTo(level);
  // The stick count follows the dots although the entry does not name it, and the blank dots keep
  // the value of row 10. The entry asks for fadeVaried, yet it stays off without the entry being
  // refused. In the position list, empty or unreadable parts become 0 and keep their place.
  EXPECT_EQ(level.totalDots, 9);
  EXPECT_EQ(level.emptySticks, 9);
  EXPECT_EQ(level.blankDots, 4);
  EXPECT_FLOAT_EQ(level.currentSpeed, 40.5f);
  EXPECT_TRUE(level.normalDirection);
  EXPECT_FALSE(level.fadeVaried);
  EXPECT_EQ(level.dot_position_array, (std::vector<float>{10, 30, 0, 0}));
  EXPECT_EQ(entry->message, "HI");
}

// One bad field rejects the good ones beside it too. The entry with a lone brace leaves the
// surrounding object unclosed.
TEST(LevelOverride, RefusesAnEntryWhole) {
  for (const char* entry : {
           R"({"currentSpeed": 40})",                     //
           R"({"totalDots": "12"})",                      //
           R"({"totalDots": 5, "normalDirection": 1})",   //
           R"({"totalDots": 5, "currentSpeed": 1e99})",   //
           R"({"totalDots": 5, "currentSpeed": 1e999})",  //
           R"({"totalDots": 0})",                         //
           R"({"totalDots": 1e30})",                      //
           R"({"totalDots": 5, "blankDots": -1})",        //
           R"({"totalDots": 1, "blankDots": 41})",        // no place between them
           R"({"totalDots": 12, "blankDots": 30})",       //
           R"({"totalDots": 22, "blankDots": 0, "addNewBlankOnTop": true})",
           R"({"totalDots": 5, "currentSpeed": 1e10})",  //
           R"({"totalDots": 5, "currentSpeed": 0})",     // each would land on the one before
           R"({"totalDots": 5, "speedVary": 1e-9})",     //
           R"({"totalDots": 9, "currentSpeed": 5, "alternateDirection": true, "alterVary": 2})",
           R"({"totalDots": 5, "dot_queue_y_pos_change": 0.1})",    //
           R"({"totalDots": 5, "dot_position_array": "10, nan"})",  //
           R"({"totalDots": 5, "blankDots": 2, "controlled_dot_positions": true, "dot_position_array": "10, 12"})",
           R"({"totalDots": 5, "controlled_dot_sizes": true, "dot_size_array": "1, 1, 3"})",
           R"({"totalDots": 5, "timeLimit": true})",                  //
           R"({"totalDots": 5, "timeLimit": true, "countdown": 0})",  //
           R"([5])",
           R"(null)",
           R"({)",  //
       })
    EXPECT_FALSE(Read(entry)) << entry;
  // With a usable countdown the same entry is accepted, which shows that the countdown decided the
  // two refusals above.
  EXPECT_TRUE(Read(R"({"totalDots": 5, "timeLimit": true, "countdown": 8})"));
}

TEST(LevelOverride, HoldsNoLevelOfTheGameUnplayable) {
  // The loop ends at the first number outside the groups, 151, and skips numbers without a row.
  for (int level = 1; LevelOverride::GroupOf(level) >= 0; ++level)
    if (ClassicTable::RowOf(level)) EXPECT_EQ(Unplayable(Row(level)), "") << level;
}

// The same entry is refused for levels 31 and 35 but accepted for 36.
TEST(LevelOverride, FindsOnlyItsOwnUnprotectedLevel) {
  EXPECT_FALSE(Read(R"({"totalDots": 5})", 31));
  EXPECT_FALSE(Read(R"({"totalDots": 5})", 35));
  EXPECT_TRUE(Read(R"({"totalDots": 5})", 36));
  EXPECT_FALSE(LevelOverride::Read(R"({"45": {"totalDots": 5}})", "60", Row(10)).entry);
  EXPECT_FALSE(LevelOverride::Read("", "45", Row(10)).entry);
  EXPECT_FALSE(LevelOverride::Read("[]", "45", Row(10)).entry);
  // Groups hold fifty levels, as in (level - 1) / 50: 50 gives 0, 51 gives 1, 150 gives 2. Outside
  // them the result is -1.
  for (auto [level, group] : {std::pair{0, -1}, {1, 0}, {50, 0}, {51, 1}, {101, 2}, {150, 2}, {151, -1}})
    EXPECT_EQ(LevelOverride::GroupOf(level), group) << level;
}

}  // namespace
}  // namespace QV::Policy
