/*
 * Plans a wish for each classic level that has no row made by hand, so that the table as a whole
 * meets its counts and its blocks meet their statistics. PlanClassic works on a list of Plans in a
 * fixed order: Modify deals out the modifiers, Riders adds settings that depend on them, Classes
 * gives each row a low or high range for speed, dots and blanks, and PinEdges narrows single rows
 * to exact values. Later steps read what earlier ones wrote, and the Plan pointers they pass
 * around need a list that no longer grows. WishAgain stands apart and turns a finished row back
 * into a wish.
 */
#include <algorithm>
#include <bit>
#include <cmath>
#include <cstdio>
#include <functional>
#include <map>
#include <set>

#include "game/rules/jj2_ladder.h"
#include "tools/levels/classic.h"

namespace levels {
namespace {

using QV::Policy::ClassicTable;
using QV::Policy::JJ2Ladder;

// Single bits, so that a row's modifiers and the ones it may still take fit in one mask.
enum Modifier : unsigned {
  kSpeed = 1,
  kAlter = 2,
  kDivi = 4,
  kClock = 8,
  kTapTurns = 16,
  kTapSlows = 32,
  kSwell = 64,
  kTop = 128,
  kDrop = 256,
  kHold = 512,
  kSlowShot = 1024,
  kPace = 2048,
  kFade = 4096,
  kStop = 8192,
  kOverlap = 16384,
  kLand = 32768,
  kRadius = 65536,
  kGlide = 131072
};

struct ModifierRule {
  Modifier kind;
  // Rows made by hand count towards this number; PlanClassic takes them off before dealing.
  int rows;                                  // in the whole table
  int first;                                 // level
  // Consulted only when a later rule wants to join a row that already has this modifier. Since
  // Modify goes through the rules in order, a pair is decided by the list of the rule that comes
  // first.
  unsigned with;                             // what it may be combined with
  std::function<void(ClassicPatch&)> write;  // a 0 is a value for the designer to choose
};

// The order is the order of dealing. Modifiers that go with little, such as kHold and kOverlap,
// come first while rows are still empty; kSpeed, kTapTurns and kTapSlows go with much and fill up
// at the end. Moving a rule changes who gets the free rows and also which with list decides.
const std::vector<ModifierRule>& Rules() {
  static const std::vector<ModifierRule> rules = {
      {kHold, 169, 158, kSpeed | kFade,
       [](ClassicPatch& p) {
         p.tapAndHoldForSpeed = true;
         p.dot_queue_y_pos_change = 0;
       }},
      {kOverlap, 76, 400, kFade,
       [](ClassicPatch& p) {
         p.overlappingCircle = true;
         p.overlappingDots = 0;
         p.overlappingSpeed = 0;
       }},
      {kDrop, 12, 122, 0,
       [](ClassicPatch& p) {
         p.newBlankOnTimer = true;
         p.newBlankTime = 0;
       }},
      {kRadius, 5, 650, kTapTurns, [](ClassicPatch& p) { p.radius = 0; }},
      {kGlide, 4, 710, kTapTurns,
       [](ClassicPatch& p) {
         p.dynamic_radius = true;
         p.radius_start = 2;
         p.radius_end = 0;
       }},
      {kTop, 22, 91, kTapTurns | kTapSlows | kSpeed | kFade, [](ClassicPatch& p) { p.addNewBlankOnTop = true; }},
      {kSlowShot, 8, 235, kTapTurns | kFade, [](ClassicPatch& p) { p.moveInTime = 0; }},
      {kAlter, 139, 26, kSwell | kFade | kTapSlows | kDivi | kLand | kStop,
       [](ClassicPatch& p) {
         p.alternateDirection = true;
         p.alterVary = 0;
       }},
      {kClock, 63, 55, kSpeed | kTapSlows | kSwell | kDivi | kLand,
       [](ClassicPatch& p) {
         p.timeLimit = true;
         p.countdown = 0;
       }},
      {kSwell, 64, 71, kSpeed | kAlter | kClock | kTapTurns | kTapSlows | kFade | kStop | kPace,
       [](ClassicPatch& p) {
         p.expandBlanks = true;
         p.expandVary = 0;
       }},
      {kDivi, 49, 17, kSpeed | kAlter | kClock | kTapTurns | kTapSlows | kFade | kStop | kLand,
       [](ClassicPatch& p) { p.diviThru = 0; }},
      {kPace, 66, 240, kSpeed | kTapTurns | kTapSlows | kSwell | kFade | kLand,
       [](ClassicPatch& p) {
         p.moveInSpeedChanges = true;
         p.moveInTime2 = 0;
       }},
      {kStop, 97, 310, kSpeed | kAlter | kTapTurns | kTapSlows | kSwell | kDivi | kFade | kLand,
       [](ClassicPatch& p) {
         p.canStop = true;
         p.canStopVary = 0;
       }},
      {kLand, 107, 426, kSpeed | kAlter | kClock | kTapTurns | kTapSlows | kDivi | kPace | kStop | kFade,
       [](ClassicPatch& p) {
         p.enlargeOnEntry = true;
         p.enlargeScaleOnEntry = 0;
       }},
      {kFade, 151, 300, ~0u & ~(kClock | kDrop | kRadius | kGlide),
       [](ClassicPatch& p) {
         p.fadeVaried = true;
         p.fadeVary = 0;
       }},
      {kSpeed, 369, 19, kHold | kTop | kClock | kSwell | kDivi | kPace | kStop | kLand | kFade | kTapTurns | kTapSlows,
       [](ClassicPatch& p) {
         p.speedVary = 0;
         p.speedChange = 0;
       }},
      {kTapTurns, 319, 61, ~0u & ~(kHold | kOverlap | kDrop | kAlter | kClock),
       [](ClassicPatch& p) { p.directionChangeTap = true; }},
      {kTapSlows, 265, 81, ~0u & ~(kHold | kOverlap | kDrop | kRadius | kGlide | kSlowShot),
       [](ClassicPatch& p) {
         p.slowTimeTap = true;
         p.slowDownRatio = 0;
       }},
  };
  return rules;
}

unsigned ModifiersOf(const ClassicPatch& p) {
  // What counts is that the row writes the field, not its value: a field set to false or 0 still
  // marks the modifier.
  const std::pair<bool, unsigned> all[] = {{bool(p.speedVary), kSpeed},
                                           {bool(p.alterVary), kAlter},
                                           {bool(p.diviThru), kDivi},
                                           {bool(p.timeLimit), kClock},
                                           {bool(p.directionChangeTap), kTapTurns},
                                           {bool(p.slowTimeTap), kTapSlows},
                                           {bool(p.expandBlanks), kSwell},
                                           {bool(p.addNewBlankOnTop), kTop},
                                           {bool(p.newBlankOnTimer), kDrop},
                                           {bool(p.tapAndHoldForSpeed), kHold},
                                           {bool(p.moveInTime), kSlowShot},
                                           {bool(p.moveInSpeedChanges), kPace},
                                           {bool(p.fadeVaried), kFade},
                                           {bool(p.canStop), kStop},
                                           {bool(p.overlappingCircle), kOverlap},
                                           {bool(p.enlargeOnEntry), kLand},
                                           {bool(p.radius), kRadius},
                                           {bool(p.dynamic_radius), kGlide}};
  unsigned found = 0;
  for (const auto& [on, bit] : all) found |= on ? bit : 0;
  return found;
}

constexpr double kFloor = 0.045;

// Every ten levels a wave, breaking on the round one.
double ForgivenessFor(int level) {
  const double climb = level / 1452.0, wave = (level % 10) / 10.0;
  // Level 1 is asked to forgive about 0.097 seconds, level 10 about 0.065 and level 11 about 0.096
  // again. From level 730 on the round levels rest on the lower limit of 0.05, which leaves the
  // designer a little room above kFloor.
  return std::max(kFloor + 0.005, 0.1 - 0.03 * climb - 0.035 * (level % 10 == 0 ? 1 : wave));
}

constexpr int kStickRows[] = {21, 85, 1026, 1027, 1028, 1029, 1030, 1031};
constexpr int kOutRows[] = {24, 36, 62, 86, 98, 1201, 1202, 1205, 1209, 1341, 1357, 1430, 1435};
// A part of kOutRows; SpecialRow looks here only for levels of that list.
constexpr int kFreshOutRows[] = {24, 36, 62, 86, 1201, 1209, 1341, 1357};

template <class List>
bool In(const List& list, int level) {
  return std::find(std::begin(list), std::end(list), level) != std::end(list);
}

// A wish in the making, with the notes that the dealing steps need about it.
struct Plan {
  ClassicWish wish;
  unsigned modifiers = 0;
  bool special = false;  // sticks or out mode: no modifiers
  // How many of its ranges Halve has put in the upper half so far.
  int highs = 0;
  // This and calm are passed to Halve, which gives the upper half to such rows only when the
  // others do not suffice.
  bool sparse() const {
    return special || modifiers & (kOverlap | kDrop | kHold | kTop | kSlowShot);
  }                                                                                   // room for few dots
  bool calm() const { return wish.fixed.ppMode || modifiers & (kDrop | kSlowShot); }  // a slow ring
};

unsigned Allowed(const Plan& plan) {
  // A special row allows nothing and an empty one everything; each modifier then leaves only what
  // its own list permits.
  unsigned allowed = plan.special ? 0 : ~0u;
  for (const auto& rule : Rules())
    if (plan.modifiers & rule.kind) allowed &= rule.with;
  return allowed;
}

void Add(Plan& plan, const ModifierRule& rule) {
  plan.modifiers |= rule.kind;
  rule.write(plan.wish.fixed);
}

void Modify(std::vector<Plan>& plans, std::map<Modifier, int>& left, SeededGenerator& random) {
  for (const auto& rule : Rules()) {
    while (left[rule.kind] > 0) {
      std::vector<Plan*> open;
      // Rows with the fewest modifiers are asked first, and the circle widens only while there are
      // too few of them. As a row with more than three is not asked, none is dealt more than four.
      for (int most = 0; most < 4 && int(open.size()) < left[rule.kind]; ++most) {
        open.clear();
        for (auto& plan : plans)
          if (plan.wish.level >= rule.first && !(plan.modifiers & rule.kind) && (Allowed(plan) & rule.kind) &&
              std::popcount(plan.modifiers) <= most)
            open.push_back(&plan);
      }
      // Nobody can take the rest; PlanClassic reports the count that remains.
      if (open.empty()) break;
      // Evenly over the table, the first soon after the modifier is introduced.
      const double step = std::max(1.0, double(open.size()) / left[rule.kind]);
      for (double at = random.Unit() * step; at < open.size() && left[rule.kind] > 0; at += step) {
        Add(*open[std::size_t(at)], rule);
        --left[rule.kind];
      }
    }
  }
}

void Shuffle(std::vector<Plan*>& list, SeededGenerator& random) {
  // Each place from the back is swapped with a random one at or before it, which makes all orders
  // possible.
  for (std::size_t i = list.size(); i > 1; --i) std::swap(list[i - 1], list[random.Below(int(i))]);
}

// Half the rows of a block stand above its middle value, half below; no row is asked to be high in all three.
void Halve(std::vector<Plan*> block, int highs, Range low, Range high, Range ClassicWish::*field,
           bool (Plan::*spared)() const, SeededGenerator& random) {
  // Rows whose range was set beforehand keep it and leave the list, but one that already stands
  // high uses up one of the highs. The list is a copy, so the caller's stays whole.
  std::erase_if(block, [&](const Plan* plan) {
    const Range set = plan->wish.*field;
    highs -= set.from >= high.from;
    return set.to > 0;
  });
  Shuffle(block, random);
  // Two earlier highs weigh 4 and being spared weighs 8, so a spared row comes after all the
  // others, however loaded they are.
  const auto burden = [&](const Plan* plan) { return 2 * plan->highs + 8 * (plan->*spared)(); };
  // The sort must be stable, or the shuffle would no longer decide between rows of equal burden.
  std::stable_sort(block.begin(), block.end(), [&](const Plan* a, const Plan* b) { return burden(a) < burden(b); });
  for (std::size_t i = 0; i < block.size(); ++i) {
    // If the rows made by hand already fill the upper half, highs is zero or less and each row
    // here goes low.
    const bool up = int(i) < highs;
    block[i]->wish.*field = up ? high : low;
    block[i]->highs += up;
  }
}

template <class T>
std::vector<int> Given(const ClassicBlock& block, std::optional<T> ClassicPatch::*field) {
  // A row that does not write the field counts as -1, which lies below any middle value.
  std::vector<int> values;
  for (int level : GivenClassicLevels())
    if (level >= block.first && level <= block.last)
      values.push_back(int((ClassicTable::RowOf(level)->*field).value_or(-1)));
  return values;
}

template <class T>
int GivenHighs(const ClassicBlock& block, int from, std::optional<T> ClassicPatch::*field) {
  const auto values = Given(block, field);
  return int(std::count_if(values.begin(), values.end(), [=](int value) { return value >= from; }));
}

void Classes(std::vector<Plan>& plans, SeededGenerator& random) {
  for (const auto& b : ClassicBlocks()) {
    std::vector<Plan*> rows, blanked;
    for (auto& plan : plans)
      if (plan.wish.level >= b.first && plan.wish.level <= b.last) {
        rows.push_back(&plan);
        if (!plan.wish.fixed.ppMode) blanked.push_back(&plan);
      }
    // Stick rows have no blanks, so they are left out of the blanks' halves. The block from 1001
    // has six of them, and its target of 50 high rows becomes 47.
    int sticks = 0;
    for (int level : kStickRows) sticks += level >= b.first && level <= b.last;
    const int half = (b.last - b.first + 1) / 2;
    // In the first block this gives 24 to 73 for the low half and 74 to 135 for the high one.
    // Speed, dots and blanks are dealt in turn, each seeing the highs that the one before has
    // added.
    Halve(rows, half - GivenHighs(b, b.speed_high, &ClassicPatch::currentSpeed),
          {std::max(b.speed_min, 24), b.speed_low}, {b.speed_high, std::min(b.speed_max, b.speed_high * 2)},
          &ClassicWish::speed, &Plan::calm, random);
    Halve(rows, half - GivenHighs(b, b.dots_high, &ClassicPatch::totalDots), {std::max(b.dots_min, 2), b.dots_low},
          {b.dots_high, std::min(b.dots_max, b.dots_high + 8)}, &ClassicWish::dots, &Plan::sparse, random);
    Halve(blanked, half - sticks / 2 - GivenHighs(b, b.blanks_high, &ClassicPatch::blankDots), {0, b.blanks_low},
          {b.blanks_high, b.blanks_high + 8}, &ClassicWish::blanks, &Plan::sparse, random);
    for (Plan* plan : rows)
      if (plan->modifiers & kDrop && plan->wish.speed.from < b.speed_high) plan->wish.speed.from = b.speed_min;
  }
}

// More than once, so that it is no luck.
bool Works(const ClassicWish& wish, SeededGenerator& random) {
  // The rows found are thrown away, and no figures count as taken. The trials draw from the shared
  // generator, so they influence what is designed later.
  for (int i = 0; i < 3; ++i) {
    ClassicPatch row;
    int tries = 0;
    if (!DesignClassic(wish, {}, random, row, tries)) return false;
  }
  return true;
}

// The edges of every range that the table spans are each met by one row, the first that can bear it.
class Pinning {
 public:
  Pinning(std::vector<Plan>& plans, SeededGenerator& random) : plans_(plans), random_(random) {}

  template <class T>
  void Value(std::optional<T> ClassicPatch::*field, std::initializer_list<T> values) {
    for (T value : values)
      Pin("a modifier's", double(value), [&](ClassicWish& wish) {
        // Only a value still left to the designer may be set, so two ends of one modifier go to
        // two rows and neither overwrites the other.
        if (!(wish.fixed.*field) || *(wish.fixed.*field) != 0) return false;
        wish.fixed.*field = value;
        return true;
      });
  }
  struct Edge {
    int value;
    bool upper;  // met by a row of the upper half
  };
  void Row(const ClassicBlock& block, Range ClassicWish::*field, std::initializer_list<Edge> edges, int high,
           const std::vector<int>& given) {
    for (const auto [value, upper] : edges) {
      // A row made by hand already meets this edge in the right half.
      if (In(given, value) && upper == (value >= high)) continue;
      const auto holds = [&](const Plan& plan) {
        const Range range = plan.wish.*field;
        return plan.wish.level >= block.first && plan.wish.level <= block.last && range.from == value &&
               range.to == value;
      };
      // Where the middle values are equal, as with dots 15 and 15 in the second block, the value
      // is listed for both halves. The check for a row that already holds it is then skipped,
      // since the row pinned for one half would pass for the other.
      const bool twice = std::ranges::count(edges, value, &Edge::value) > 1;  // both halves must meet it
      if (!twice && std::ranges::any_of(plans_, holds)) continue;
      Pin("a block's", value, [&](ClassicWish& wish) {
        if (wish.level < block.first || wish.level > block.last) return false;
        // The row must stand in the wanted half, so that the halves stay balanced, and must not
        // have been narrowed to one value before.
        if (upper != ((wish.*field).from >= high) || (wish.*field).from == (wish.*field).to) return false;
        wish.*field = {value, value};
        if (field == &ClassicWish::dots && value >= 28 && wish.speed.from < block.speed_high)
          wish.speed.from = std::max(block.speed_min, 8);  // so many need a slow ring
        return true;
      });
    }
  }
  // A wall of blanks with one gap.
  void Wall(int blanks, int first, int last) {
    Pin("a wall of", blanks, [=](ClassicWish& wish) {
      // Needs a row that has the divider already and is content with few dots, so that no count of
      // modifiers changes.
      if (!wish.fixed.diviThru || wish.level < first || wish.level > last || wish.dots.from > 2) return false;
      // With 39 blanks the spacing is 360 / 41.5, about 8.7 degrees, and the gap from the last
      // blank to the first is 3.5 spacings, about 30 degrees.
      wish.fixed.diviThru = 2.5f;
      wish.blanks = {blanks, blanks};
      wish.dots = {1, 1};
      // Refusing this late does no harm, because Pin passes a copy.
      return wish.speed.from < 44;
    });
  }

 private:
  void Pin(const char* what, double value, const std::function<bool(ClassicWish&)>& change) {
    // The first pass spreads the pins over rows that have none; only if that fails may a row carry
    // a second one.
    for (int pass = 0; pass < 2; ++pass)
      for (std::size_t i = 0; i < plans_.size(); ++i) {
        // Strides through the table so that pins do not gather at its start. As 379 is prime, each
        // plan comes up once unless the number of plans is a multiple of it.
        Plan& plan = plans_[(i * 379 + 11) % plans_.size()];
        if (plan.special || (pass == 0 && pinned_.count(plan.wish.level))) continue;
        ClassicWish wish = plan.wish;
        // The cheap test runs first, since Works searches for a whole row up to three times. The
        // plan takes the changed wish only when both succeed.
        if (!change(wish) || !Works(wish, random_)) continue;
        plan.wish = wish;
        pinned_.insert(wish.level);
        return;
      }
    // An edge that nobody can bear is reported and left unmet; the planning goes on.
    std::fprintf(stderr, "no row can bear %s %g\n", what, value);
  }

  std::vector<Plan>& plans_;
  SeededGenerator& random_;
  std::set<int> pinned_;
};

void PinEdges(std::vector<Plan>& plans, SeededGenerator& random) {
  Pinning pin(plans, random);
  using P = ClassicPatch;
  for (const auto& b : ClassicBlocks()) {
    // The extremes come before the middle values, as they are harder to bear and profit from the
    // wider choice of rows.
    pin.Row(b, &ClassicWish::dots, {{b.dots_max, true}, {b.dots_min, false}, {b.dots_low, false}, {b.dots_high, true}},
            b.dots_high, Given(b, &P::totalDots));
    pin.Row(b, &ClassicWish::speed,
            {{b.speed_max, true}, {b.speed_min, false}, {b.speed_low, false}, {b.speed_high, true}}, b.speed_high,
            Given(b, &P::currentSpeed));
    pin.Row(b, &ClassicWish::blanks, {{b.blanks_low, false}, {b.blanks_high, true}}, b.blanks_high,
            Given(b, &P::blankDots));
  }
  // Comes after the blocks' edges and takes a row only if its dots may still be 2 or fewer.
  pin.Wall(39, 201, 700);
  // The designer's own choices for speedVary run from 1.25 to 3, so a designed row gets 0.25 or 12
  // only by being pinned here. Several of the other ends lie outside its choices in the same way.
  pin.Value(&P::speedVary, {0.25f, 12.0f});
  pin.Value(&P::speedChange, {0.3f, 10.0f});
  pin.Value(&P::alterVary, {1.0f, 45.0f});
  pin.Value(&P::diviThru, {0.8f, 30.0f});
  pin.Value(&P::countdown, {6.0f, 30.0f});
  pin.Value(&P::slowDownRatio, {1.25f, 3.0f});
  pin.Value(&P::expandVary, {0.8f, 2.0f});
  pin.Value(&P::expandNormVary, {0.5f, 2.0f});
  pin.Value(&P::newBlankTime, {3.0f});
  pin.Value(&P::dot_queue_y_pos_change, {0.5f, 6.0f});
  pin.Value(&P::tapAndHoldForSpeed_move_time, {0.01f, 0.05f});
  pin.Value(&P::moveInTime, {1.25f});
  pin.Value(&P::moveInTime2, {0.05f, 1.0f});
  pin.Value(&P::fadeVary, {0.25f, 5.0f});
  pin.Value(&P::canStopVary, {0.1f, 3.25f});
  pin.Value(&P::overlappingDots, {1, 15});
  pin.Value(&P::overlappingSpeed, {10, 80});
  pin.Value(&P::enlargeScaleOnEntry, {3.8f});
  pin.Value(&P::radius, {1.75f});
  pin.Value(&P::radius_end, {1.25f, 1.9f});
}

// Settings that ride on a modifier: so many rows of it write them.
void Riders(std::vector<Plan>& plans, SeededGenerator& random) {
  // Writes a setting into count random rows of those that may have it, or into all of them if
  // there are fewer. A count of zero or less writes nothing.
  const auto some = [&](int count, auto may, auto write) {
    std::vector<Plan*> open;
    for (auto& plan : plans)
      if (may(plan)) open.push_back(&plan);
    Shuffle(open, random);
    for (int i = 0; i < count && i < int(open.size()); ++i) write(open[i]->wish.fixed);
  };
  const auto has = [](Modifier kind, int first = 0) {
    return [=](const Plan& p) { return (p.modifiers & kind) && p.wish.level >= first; };
  };
  some(
      34, [&](const Plan& p) { return has(kSpeed)(p); }, [](ClassicPatch& p) { p.speed_varied = false; });
  some(32, has(kSwell, 118), [](ClassicPatch& p) {
    p.expandNorms = false;
    p.expandNormVary = 0;
  });
  some(25, has(kHold, 162), [](ClassicPatch& p) { p.tapAndHoldForSpeed_move_time = 0; });
  some(3, has(kHold, 424), [](ClassicPatch& p) { p.changeDirectionOnHoldEnter = true; });
  int side = 0;
  // The three directions take turns, so 42 rows give 14 of each.
  some(42, has(kOverlap), [&](ClassicPatch& p) { p.overlap_dir = 1 + side++ % 3; });
  // Targets for the whole table. Rows made by hand and the out rows are taken off first, and what
  // remains is dealt out below.
  int clockwise = 400, counter = 15;
  for (int level : GivenClassicLevels())
    if (const auto& direction = ClassicTable::RowOf(level)->normalDirection) --(*direction ? counter : clockwise);
  for (auto& plan : plans)
    if (plan.wish.fixed.outMode) plan.wish.fixed.normalDirection = true, --counter;
  // Before the clockwise ones, which go only to rows that have no direction yet.
  some(counter, has(kHold), [](ClassicPatch& p) { p.normalDirection = true; });
  some(
      clockwise, [](const Plan& p) { return !p.wish.fixed.normalDirection && !(p.modifiers & kAlter); },
      [](ClassicPatch& p) { p.normalDirection = false; });
}

// For a level in neither list the patch stays empty and the row is open to modifiers.
ClassicPatch SpecialRow(int level) {
  ClassicPatch p;
  if (In(kStickRows, level)) {
    p.ppMode = true;
    if (level == 1029) p.queueDotSizeAdjustRand = true;
  }
  if (In(kOutRows, level)) {
    p.outMode = true;
    p.fresh_out_arrays = In(kFreshOutRows, level);
    if (p.fresh_out_arrays || level == 98) p.controlled_dot_positions = p.controlled_dot_sizes = false;
  }
  return p;
}

}  // namespace

const std::vector<ClassicBlock>& ClassicBlocks() {
  // Ordered and without holes from 1 to 1452, which BlockOf relies on; the columns follow the
  // fields of ClassicBlock.
  static const std::vector<ClassicBlock> blocks = {
      {1, 100, 1, 13, 14, 28, 0, 73, 74, 135, 6, 6},     {101, 200, 3, 15, 15, 34, 3, 50, 50, 150, 5, 5},
      {201, 300, 1, 15, 15, 35, 5, 40, 40, 200, 5, 5},   {301, 400, 1, 12, 13, 32, 3, 40, 40, 160, 8, 9},
      {401, 500, 3, 12, 12, 31, 4, 40, 40, 220, 5, 5},   {501, 600, 1, 13, 14, 28, 1, 43, 44, 260, 5, 5},
      {601, 700, 1, 12, 12, 30, 3, 45, 45, 150, 6, 6},   {701, 800, 4, 13, 14, 33, 1, 40, 40, 100, 5, 5},
      {801, 900, 2, 12, 12, 33, 2, 52, 53, 200, 6, 6},   {901, 1000, 2, 8, 8, 22, 5, 40, 40, 300, 5, 6},
      {1001, 1100, 3, 12, 12, 33, 5, 65, 65, 135, 6, 6}, {1101, 1302, 1, 15, 15, 32, 5, 75, 75, 200, 7, 7},
      {1303, 1452, 1, 15, 15, 32, 5, 75, 75, 198, 7, 7}};
  return blocks;
}

const ClassicBlock& BlockOf(int level) {
  // The first block that ends at or after the level is the right one. A level above 1452 has no
  // block and must not be passed.
  return *std::find_if(ClassicBlocks().begin(), ClassicBlocks().end(), [=](const auto& b) { return level <= b.last; });
}

std::vector<int> GivenClassicLevels() {
  std::vector<int> given;
  for (int level = 1; level <= ClassicTable::kLevels; ++level)
    if (ClassicTable::ByHand(level)) given.push_back(level);
  return given;
}

std::vector<ClassicWish> PlanClassic(SeededGenerator& random) {
  const auto given = GivenClassicLevels();
  std::map<Modifier, int> left;
  for (const auto& rule : Rules()) {
    left[rule.kind] = rule.rows;
    // May fall below zero if there are more such rows by hand than planned; Modify then deals
    // none, and the count is printed below.
    for (int level : given) left[rule.kind] -= (ModifiersOf(*ClassicTable::RowOf(level)) & rule.kind) != 0;
  }
  std::vector<Plan> plans;
  for (int level = 1; level <= ClassicTable::kLevels; ++level) {
    if (In(given, level)) continue;
    Plan plan;
    plan.wish = {.level = level, .fixed = SpecialRow(level), .forgives = ForgivenessFor(level), .floor = kFloor};
    plan.special = In(kStickRows, level) || In(kOutRows, level);
    // Ranges set here are left alone by Halve, which only counts whether they stand high.
    if (level == 21) plan.wish.dots = {2, 2};
    if (level == 1031) plan.wish.dots = {18, 18};
    if (level == 22) plan.wish.speed = {73, 73};  // the block's measure, on a row that the sequence never plays
    plans.push_back(plan);
  }
  Modify(plans, left, random);
  // A shortfall does not stop the planning; the modifier is named by its bit.
  for (const auto& [kind, count] : left)
    if (count) std::fprintf(stderr, "modifier %u: %d rows not placed\n", kind, count);
  Riders(plans, random);
  Classes(plans, random);
  PinEdges(plans, random);
  std::vector<ClassicWish> wishes;
  for (const auto& plan : plans) wishes.push_back(plan.wish);
  return wishes;
}

ClassicWish WishAgain(int level, double forgives) {
  const ClassicPatch& row = *ClassicTable::RowOf(level);
  const ClassicBlock& b = BlockOf(level);
  // The same half of the block again; a row that alone holds one of the block's measures keeps its value.
  const auto again = [&](auto field, int min, int low, int high, int max, int most) -> Range {
    const int value = int(*(row.*field));
    // The row itself is counted, so 1 means that no other row of the block has this value.
    int alike = 0;
    for (int other = b.first; other <= b.last; ++other)
      alike += int((ClassicTable::RowOf(other)->*field).value_or(-1)) == value;
    const bool measure = value == min || value == low || value == high || value == max;
    // If the middle values are equal, one value serves both halves and the row cannot be moved
    // without tipping the balance, so it stays even when others share it.
    if (measure && (alike == 1 || low == high)) return {value, value};
    // In the first block a speed of 60 may become anything from 20 to 73, and a speed of 90
    // anything from 74 to 135.
    return value <= low ? Range{std::max(min, 2), low} : Range{high, std::min(max, most)};
  };
  // With floor equal to forgives the designer cannot ease its goal, so it finds a row that
  // forgives at least this much or none.
  ClassicWish wish{.level = level, .fixed = row, .forgives = forgives, .floor = forgives};
  wish.dots = again(&ClassicPatch::totalDots, b.dots_min, b.dots_low, b.dots_high, b.dots_max, b.dots_high + 8);
  wish.speed = again(&ClassicPatch::currentSpeed, std::max(b.speed_min, 20), b.speed_low, b.speed_high, b.speed_max,
                     b.speed_high * 2);
  // Stick rows write no blanks and keep the empty range.
  if (row.blankDots)
    wish.blanks = again(&ClassicPatch::blankDots, 0, b.blanks_low, b.blanks_high, 39, b.blanks_high + 8);
  return wish;
}

}  // namespace levels
