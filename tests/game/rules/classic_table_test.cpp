#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <map>
#include <set>
#include <string>

#include "game/rules/classic_level.h"

namespace QV::Policy {
namespace {

struct Usage {
  int rows = 0, first = 0;
  double min = 1e9, max = -1e9;
  bool operator==(const Usage&) const = default;
};
std::ostream& operator<<(std::ostream& out, const Usage& u) {
  return out << u.rows << " rows from " << u.first << ", " << u.min << " to " << u.max;
}

std::map<std::string, Usage> Count() {
  std::map<std::string, Usage> fields;
  for (int level = 1; level <= ClassicTable::kLevels; ++level) {
    const ClassicPatch* row = ClassicTable::RowOf(level);
    if (!row) continue;
#define FIELD(type, name, start, reset)          \
  if (row->name) {                               \
    Usage& u = fields[#name];                    \
    if (u.rows++ == 0) u.first = level;          \
    u.min = std::min(u.min, double(*row->name)); \
    u.max = std::max(u.max, double(*row->name)); \
  }
#include "game/rules/classic_fields.inc"
#undef FIELD
  }
  return fields;
}

TEST(ClassicTable, UsesEachParameterAsOftenAsPlanned) {
  const auto f = [](double value) { return double(float(value)); };
  const std::map<std::string, Usage> planned = {
      {"totalDots", {1452, 1, 1, 35}},
      {"blankDots", {1444, 1, 0, 39}},
      {"currentSpeed", {1452, 1, 0, 300}},
      {"normalDirection", {415, 3, 0, 1}},
      {"speedVary", {369, 19, 0.25, 12}},
      {"speedChange", {368, 19, f(0.3), 10}},
      {"speed_varied", {35, 25, 0, 0}},
      {"alterVary", {140, 26, 1, 45}},
      {"alternateDirection", {140, 26, 1, 1}},
      {"diviThru", {49, 17, f(0.8), 30}},
      {"timeLimit", {63, 55, 1, 1}},
      {"countdown", {63, 55, 6, 30}},
      {"directionChangeTap", {318, 61, 1, 1}},
      {"slowTimeTap", {264, 81, 1, 1}},
      {"slowDownRatio", {264, 81, 1.25, 3}},
      {"expandBlanks", {63, 71, 1, 1}},
      {"expandVary", {63, 71, f(0.8), 2}},
      {"expandNorms", {33, 118, 0, 0}},
      {"expandNormVary", {33, 118, 0.5, 2}},
      {"addNewBlankOnTop", {22, 91, 1, 1}},
      {"newBlankOnTimer", {12, 122, 1, 1}},
      {"newBlankTime", {12, 122, 1, 3}},
      {"tapAndHoldForSpeed", {169, 158, 1, 1}},
      {"dot_queue_y_pos_change", {169, 158, 0.5, 6}},
      {"tapAndHoldForSpeed_move_time", {26, 162, f(0.01), f(0.05)}},
      {"changeDirectionOnHoldEnter", {4, 424, 1, 1}},
      {"moveInTime", {8, 235, 0.5, 1.25}},
      {"moveInSpeedChanges", {66, 240, 1, 1}},
      {"moveInTime2", {66, 240, f(0.05), 1}},
      {"fadeVaried", {151, 300, 1, 1}},
      {"fadeVariedActive", {1, 300, 0, 0}},
      {"fadeVary", {151, 300, 0.25, 5}},
      {"canStop", {98, 310, 1, 1}},
      {"canStopVary", {98, 310, f(0.1), 3.25}},
      {"overlappingCircle", {76, 400, 1, 1}},
      {"overlappingDots", {76, 400, 1, 15}},
      {"overlappingSpeed", {76, 400, 10, 80}},
      {"overlap_dir", {43, 400, 1, 3}},
      {"enlargeOnEntry", {107, 426, 1, 1}},
      {"enlargeScaleOnEntry", {107, 426, 0.5, f(3.8)}},
      {"radius", {5, 650, 1, 1.75}},
      {"dynamic_radius", {4, 710, 1, 1}},
      {"radius_start", {4, 710, 2, 2}},
      {"radius_end", {4, 710, 1.25, f(1.9)}},
      {"outMode", {13, 24, 1, 1}},
      {"ppMode", {8, 21, 1, 1}},
      {"emptySticks", {8, 21, 2, 18}},
      {"queueDotSizeAdjustRand", {2, 1028, 1, 1}},
      {"controlled_dot_positions", {9, 24, 0, 0}},
      {"controlled_dot_sizes", {9, 24, 0, 0}},
  };
  const auto counted = Count();
  for (const auto& [name, usage] : planned) EXPECT_EQ(counted.at(name), usage) << name;
  EXPECT_EQ(counted.size(), planned.size());
}

double Median(std::vector<double> values) {
  std::ranges::sort(values);
  return (values[(values.size() - 1) / 2] + values[values.size() / 2]) / 2;
}

TEST(ClassicTable, EachBlockHasItsMeasure) {
  using Three = std::array<double, 3>;  // least, median, most
  struct Block {
    int first, last;
    Three dots, speed;
    double blanks;
  };
  const Block blocks[] = {{1, 100, {1, 12, 28}, {0, 76, 220}, 6},     {101, 200, {3, 15, 34}, {3, 52.5, 225}, 5},
                          {201, 300, {1, 15, 35}, {5, 40, 208}, 5},   {301, 400, {1, 12.5, 32}, {3, 40, 190}, 8.5},
                          {401, 500, {3, 12, 31}, {4, 40, 220}, 5},   {501, 600, {1, 13, 28}, {1, 44.5, 260}, 5},
                          {601, 700, {1, 12, 30}, {3, 45, 150}, 6},   {701, 800, {4, 13.5, 33}, {1, 40, 100}, 5},
                          {801, 900, {2, 12, 33}, {2, 52.5, 200}, 6}, {901, 1000, {2, 8, 22}, {5, 40, 300}, 5.5},
                          {1001, 1100, {3, 12, 33}, {5, 65, 135}, 6}, {1101, 1302, {1, 15, 32}, {5, 75, 200}, 7},
                          {1303, 1452, {1, 15, 32}, {5, 75, 198}, 7}};
  for (const Block& block : blocks) {
    std::vector<double> dots, speed, blanks;
    for (int level = block.first; level <= block.last; ++level) {
      const ClassicPatch& row = *ClassicTable::RowOf(level);
      dots.push_back(*row.totalDots);
      speed.push_back(*row.currentSpeed);
      if (row.blankDots) blanks.push_back(*row.blankDots);
    }
    const auto measure = [](const std::vector<double>& v) {
      return Three{std::ranges::min(v), Median(v), std::ranges::max(v)};
    };
    EXPECT_EQ(measure(dots), block.dots) << block.first;
    EXPECT_EQ(measure(speed), block.speed) << block.first;
    EXPECT_EQ(Median(blanks), block.blanks) << block.first;
  }
}

TEST(ClassicTable, EveryRowMakesABoard) {
  std::set<std::array<float, 3>> figures;
  for (int level = 1; level <= ClassicTable::kLevels; ++level) {
    ClassicLevel l;
    l.Reset();
    ClassicTable::RowOf(level)->ApplyTo(l);
    figures.insert({float(l.totalDots), float(l.blankDots), l.currentSpeed});
    // A dot takes 8.57 degrees of a ring of radius 2; dots that shrink as they land take less.
    EXPECT_TRUE(l.enlargeOnEntry || l.totalDots + l.blankDots <= 41) << level;
    EXPECT_TRUE(!l.ppMode || l.emptySticks == l.totalDots) << level;
    EXPECT_EQ(l.timeLimit, l.countdown > 0) << level;
    EXPECT_TRUE(!l.outMode || l.normalDirection) << level;
  }
  EXPECT_GT(figures.size(), 1400u);
  for (int none : {-1, 0, 1453}) EXPECT_EQ(ClassicTable::RowOf(none), nullptr);
}

TEST(ClassicTable, KeepsWhatARowDoesNotName) {
  ClassicLevel level;
  EXPECT_EQ(level.totalDots, 5);
  ClassicTable::RowOf(20)->ApplyTo(level);
  EXPECT_FLOAT_EQ(level.speedChange, 0.8f);
  level.Reset();
  EXPECT_EQ(level.speedVary, 0);
  EXPECT_EQ(level.totalDots, 10);
  EXPECT_FLOAT_EQ(level.speedChange, 0.8f);
  ClassicTable::RowOf(24)->ApplyTo(level);
  EXPECT_EQ(level.dot_position_array, (std::vector<float>{10, 30, 50, 70, 90, 110}));
  EXPECT_FALSE(level.controlled_dot_positions);
}

TEST(ClassicTable, PostsItsCards) {
  int cards = 0;
  for (int level = 1; level <= ClassicTable::kLevels; ++level) cards += ClassicTable::CardOf(level) != nullptr;
  EXPECT_EQ(cards, 85);
  const auto is = [](int level, std::string_view text, float remove, bool once) {
    const LevelCard* card = ClassicTable::CardOf(level);
    return card && card->text == text && card->remove_after == remove && card->once_per_level == once;
  };
  EXPECT_TRUE(is(45, "LEVEL 45.  ASTOUNDING!", 4, true));
  EXPECT_TRUE(is(125, "LEVEL 125.  YOU BOSS!", 2, true));
  EXPECT_TRUE(is(61, "TAPS CHANGE DIRECTION!", 0, false));
  EXPECT_TRUE(is(91, "ADD DOTS FROM TOP!", 1, false));
  EXPECT_TRUE(is(1200, "LEVEL 1,200! BEYOND LITTY!", 0, true));
  EXPECT_EQ(ClassicTable::CardOf(43), nullptr);
}

}  // namespace
}  // namespace QV::Policy
