/*
 * Walks the master ladder and checks that no level uses a trick before the level that explains it.
 * For each number it takes both the regular and the classic row, turns the row into a string of
 * trick tags, splits that string and looks each tag up in the lesson map. Classic rows get their
 * tags from the fields they set, while the other two ladders supply theirs ready-made, so all
 * three must use the same spelling.
 */
#include <gtest/gtest.h>

#include <map>
#include <string>

#include "base/numbers.h"
#include "game/mechanics/kk/rules/kk_ladder.h"
#include "game/mechanics/pp/rules/pp_ladder.h"
#include "game/rules/classic_level.h"
#include "game/rules/jj2_ladder.h"

namespace QV::Policy {
namespace {

// The master level that first explains each trick of a ring. What lands larger or smaller, and a ring that grows and
// shrinks, explain themselves once a player has seen all the others.
const std::map<std::string, int> kLessons = {
    {"speed", 27},    {"surge", 27},    {"alternate", 28}, {"dir_tap", 67},   {"clock", 71},  {"choose", 91},
    {"sizes", 104},   {"pulse", 114},   {"slow_tap", 141}, {"blocks", 157},   {"drops", 161}, {"slow_shot", 171},
    {"pace", 171},    {"divi", 177},    {"stop", 216},     {"ring", 234},     {"mixed", 261}, {"gaps", 304},
    {"widths", 334},  {"landing", 340}, {"gliding", 340},  {"overlap", 1000}, {"fade", 1000}, {"hold", 1000},
    {"clockwise", 0}, {"reverse", 0},   {"ring_dots", 0}};

// A field counts as a trick as soon as the row sets it, whatever value it holds.
std::string TricksOf(const ClassicPatch& row) {
  const std::pair<bool, const char*> tags[] = {{row.speedVary.has_value(), "speed"},
                                               {row.alternateDirection.has_value(), "alternate"},
                                               {row.directionChangeTap.has_value(), "dir_tap"},
                                               {row.timeLimit.has_value(), "clock"},
                                               {row.expandBlanks.has_value(), "pulse"},
                                               {row.slowTimeTap.has_value(), "slow_tap"},
                                               {row.addNewBlankOnTop || row.newBlankOnTimer, "drops"},
                                               {row.moveInTime.has_value(), "slow_shot"},
                                               {row.moveInSpeedChanges.has_value(), "pace"},
                                               {row.canStop.has_value(), "stop"},
                                               {row.radius.has_value(), "ring"},
                                               {row.enlargeOnEntry.has_value(), "landing"},
                                               {row.dynamic_radius.has_value(), "gliding"},
                                               {row.overlappingCircle.has_value(), "overlap"},
                                               {row.fadeVaried.has_value(), "fade"},
                                               {row.tapAndHoldForSpeed.has_value(), "hold"}};
  std::string used;
  // The space goes in front of the second and later tags, so a row with speedVary and timeLimit
  // gives "speed clock" and a row without tricks gives an empty string.
  for (const auto& [on, tag] : tags)
    if (on) used += (used.empty() ? "" : " ") + std::string(tag);
  return used;
}

// Source is the level number inside the mechanic's own table, not the master level. A classic
// Source must name an existing row, because the pointer is dereferenced directly. Other mechanics
// yield no tags and so pass unchecked.
std::string TricksOf(const JJ2Ladder::Row& row) {
  switch (row.Mechanic) {
    case JJ2Ladder::Mechanic::JJ:
      return TricksOf(*ClassicTable::RowOf(row.Source));
    case JJ2Ladder::Mechanic::PP:
      return PPLadder::For(row.Source).Mechanics;
    case JJ2Ladder::Mechanic::KK:
      return KKLadder::For(row.Source).Mechanics;
    default:
      return "";
  }
}

// A lesson at 0 lets a trick appear anywhere, and one at 1000 bars it from earlier levels. A
// clock, with its lesson at 71, fails on level 70 and passes on 71.
TEST(Lessons, ComeBeforeWhatTheyExplain) {
  for (int level = 1; level <= JJ2Ladder::kLevels; ++level)
    for (const auto& row : {JJ2Ladder::For(level), JJ2Ladder::Classic(level)})
      for (const auto& trick : Split(TricksOf(row), ' '))
        if (!trick.empty()) {
          // The lookup throws for an unknown tag, so a new trick needs an entry in the map before
          // this test can pass. Empty pieces are skipped above for the same reason.
          EXPECT_GE(level, kLessons.at(trick)) << JJ2Ladder::NameOf(row.Mechanic) << " " << row.Source << ": " << trick;
        }
}

}  // namespace
}  // namespace QV::Policy
