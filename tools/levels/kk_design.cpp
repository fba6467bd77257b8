/*
 * Fills the free rows by trial: candidates are drawn at random, measured with ForgivesKK, and the
 * one that forgives least while still reaching the goal is kept. For a whole table, Drafts first
 * fixes what each row must have, spreading features and variants over the levels, and then a
 * Designer completes each free row. For single levels the draft comes from the built table
 * instead. One generator runs through all of it, so adding, dropping or reordering a draw changes
 * the rows that follow. Clocks are set last, from the finished rows.
 */
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <functional>
#include <numeric>

#include "game/mechanics/kk/rules/kk_queues.h"
#include "tools/levels/kk.h"
#include "tools/levels/kk_landmarks.h"
#include "tools/levels/plan.h"
#include "tools/levels/room.h"

namespace levels {
namespace {

using QV::Policy::KKDifficulty;
using QV::Policy::KKLadder;
using QV::Policy::KKQueues;
using QV::Policy::SeededGenerator;
using Level = KKLadder::Level;

constexpr int kLast = KKLadder::kLevels;
// The attempts fall into six blocks of 40, so eased runs from 0 to 5.
constexpr int kAttempts = 240, kEaseAfter = 40;
constexpr double kFloor = 0.045, kTooEasy = 1.45, kWidestGap = 0.638;

struct Role {
  std::string_view name;
  int dots_from, dots_to, blanks_from, blanks_to, speed_from, speed_to;
  double forgives;
};
constexpr Role kRoles[] = {{"teach", 4, 8, 2, 4, 44, 56, 0.12},      {"relief", 4, 8, 2, 5, 46, 60, 0.12},
                           {"practice", 6, 10, 2, 5, 46, 68, 0.1},   {"standard", 8, 14, 2, 6, 48, 76, 0.085},
                           {"marathon", 14, 22, 1, 3, 43, 70, 0.07}, {"twist", 7, 12, 3, 7, 50, 82, 0.075},
                           {"sniper", 4, 7, 6, 11, 50, 86, 0.065},   {"breather", 5, 10, 2, 4, 45, 64, 0.11},
                           {"combo", 8, 14, 3, 6, 48, 82, 0.07},     {"preboss", 9, 15, 3, 7, 48, 88, 0.06},
                           {"boss", 11, 18, 3, 7, 46, 94, 0.05}};

// The name has to be one of kRoles, because the result of the search is dereferenced directly.
const Role& RoleOf(std::string_view name) {
  return *std::find_if(std::begin(kRoles), std::end(kRoles), [=](const Role& role) { return role.name == name; });
}

// The last digit picks from the cycle, after the exceptions: 66 is "teach" but 76 is "sniper", and
// 131 is "relief" while 121 stays "teach". Each name returned here needs an entry in kRoles.
std::string_view ArchetypeOf(int level) {
  constexpr std::string_view cycle[] = {"boss",  "teach",  "practice", "standard", "marathon",
                                        "twist", "sniper", "breather", "combo",    "preboss"};
  if (level == 23 || (level % 10 == 6 && level <= 66)) return "teach";
  if (level % 10 == 1 && level > 100 && level != 121 && level != 171 && level != 251) return "relief";
  return cycle[level % 10];
}

class Designer {
 public:
  Designer(const KKDraft& draft, double goal, SeededGenerator& random) : draft_(draft), goal_(goal), random_(random) {}

  // Writes row only when a candidate is accepted, so after a false result the caller's row is
  // unchanged.
  bool Run(Level& row) {
    // A goal already under kFloor is its own floor; otherwise the first easing would raise it.
    const double floor = std::min(goal_, kFloor);
    const Role& role = RoleOf(draft_.level.Archetype);
    const bool rest = role.forgives > 0.1;  // may be easier than asked
    double goal = goal_, best = 1e9;
    for (int tries = 0; tries < kAttempts; ++tries) {
      const int eased = tries / kEaseAfter;
      // Each new block lowers the goal by 12 percent: 0.12 becomes 0.1056 after 40 attempts, while
      // 0.05 stops at 0.045.
      if (tries > 0 && tries % kEaseAfter == 0) goal = std::max(floor, goal * 0.88);
      // Every attempt starts from the draft again, so the marks that ask for slots or sizes are
      // still there for Compose.
      Level l = draft_.level;
      if (!Compose(l, eased)) continue;
      double forgives = ForgivesKK(l);
      if (!draft_.speed_set && forgives > 0) {
        // Treats forgiveness as inversely proportional to speed and aims 12 percent above the
        // goal. Speed 60 forgiving 0.1 against a goal of 0.085 gives 60 * 0.1 / 0.0952, so 63. The
        // role's range has the last word.
        l.Speed = float(
            std::clamp(std::floor(l.Speed * forgives / (goal * 1.12)), double(role.speed_from), double(role.speed_to)));
        // The new speed is an estimate, rounded down and clamped, so the row is measured again
        // before it is judged.
        forgives = ForgivesKK(l);
      }
      // Of the rows that reach the goal, the one forgiving least is kept. The goal falls from
      // block to block, so a later, harder row can still replace an earlier one.
      if (forgives < goal || forgives >= best) continue;
      best = forgives;
      row = l;
      // Teach, relief and breather rows take the first hit. The others go on until one lies within
      // 1.45 times the goal, and otherwise end with the best one seen.
      if (rest || forgives <= goal * kTooEasy) break;
    }
    return best < 1e9;
  }

 private:
  // Both ends are included; a range the wrong way round still gives Below a bound of 1.
  int Within(int from, int to) { return from + random_.Below(std::max(1, to - from + 1)); }
  template <class T>
  T OneOf(std::initializer_list<T> values) {
    return *(values.begin() + random_.Below(int(values.size())));
  }

  // Draws whatever the draft leaves open and returns false for a row outside the limits. Queues
  // come first, because the sizes are made to match their counts.
  bool Compose(Level& l, int eased) {
    const Role& role = RoleOf(l.Archetype);
    if (!draft_.queues_set) {
      // Easing takes away two dots per step here and one blank per step below, but never goes
      // under four dots and one blank count.
      const int dots = std::max(4, Within(role.dots_from, role.dots_to) - 2 * eased);
      if (l.Choose)
        ChooseQueues(l, dots);
      else if (!l.Slots[0].empty())
        SlottedQueues(l, dots);
      else
        PlainQueues(l, dots);
      // Rounding and chance can miss the wanted number of dots, so the result is counted. Queues
      // held by a landmark skip this check.
      if (l.Dots() < 4 || l.Dots() > 24 || std::ranges::max(l.Queues) > 13) return false;
    }
    if (!draft_.speed_set) l.Speed = float(Within(role.speed_from, role.speed_to));
    SizeQueues(l);
    if (!draft_.blanks_set) Blanks(l, std::max(1, Within(role.blanks_from, role.blanks_to) - eased));
    return KKQueues::GapFor(l) <= kWidestGap;
  }

  void PlainQueues(Level& l, int dots) {
    // A random first side turns the shape around the ring: with turn 3, opposite is 1 and beside
    // is 0.
    const int turn = random_.Below(4), opposite = (turn + 2) % 4, beside = (turn + 1) % 4;
    l.Queues = {};
    switch (random_.Below(7)) {
      case 0:
        // Integer division drops the rest: 14 dots become 3 on each side, 12 in all.
        l.Queues.fill(std::max(1, dots / 4));
        l.Pattern = "all";
        break;
      case 1:
        for (int& side : l.Queues) side = std::max(1, dots / 4 + Within(-1, 1));
        l.Pattern = "uneven";
        break;
      case 2:
        l.Queues[turn] = l.Queues[opposite] = dots / 2;
        l.Pattern = "pair";
        break;
      case 3:
        l.Queues[turn] = std::max(1, dots / 4);
        // Takes what the first side left, so 14 dots split into 3 and 11.
        l.Queues[opposite] = dots - l.Queues[turn];
        l.Pattern = "lopsided";
        break;
      case 4:
        l.Queues[turn] = l.Queues[beside] = dots / 2;
        l.Pattern = "corner";
        break;
      case 5:
        l.Queues.fill(std::max(1, dots / 3));
        l.Queues[turn] = 0;
        l.Pattern = "three";
        break;
      default:
        l.Queues[turn] = std::min(dots, 9);
        l.Pattern = "one";
        break;
    }
    const auto [least, most] = std::ranges::minmax(l.Queues);
    // The random offsets can come out equal, and then the pattern is named for what it really is.
    if (l.Pattern == "uneven" && least == most) l.Pattern = "all";
  }

  void ChooseQueues(Level& l, int dots) {
    const int sides = Within(2, 4), turn = random_.Below(4);
    l.Queues = {};
    // Two sides are placed opposite each other, while three or four follow one another: from turn
    // 1, two sides are 1 and 3.
    for (int i = 0; i < sides; ++i) l.Queues[(turn + (sides == 2 ? 2 * i : i)) % 4] = std::max(1, dots / sides);
    l.Pattern = sides == 2 ? "c2" : sides == 3 ? "c3" : "c4";
    if (sides == 4 && random_.Below(2)) {
      l.Queues[turn] += Within(1, 2);
      l.Pattern = "c4u";
    }
  }

  // weave: the sides take turns. spine: one full side, the others join in now and then. scatter: chance.
  void SlottedQueues(Level& l, int dots) {
    const int kind = random_.Below(3), spine = random_.Below(4);
    // About half the slots of a side hold a dot, hence twice the dots shared among the sides: 10
    // dots on 3 sides give 6 slots each.
    const int sides = kind == 1 ? 3 : Within(2, 4), length = std::clamp(2 * dots / sides, 3, 12);
    l.Pattern = kind == 0 ? "weave" : kind == 1 ? "spine" : "scatter";
    // Also removes the "o" that only marked the row as slotted.
    l.Slots = {};
    for (int i = 0; i < sides; ++i) {
      const int side = (spine + i) % 4;
      std::string slots;
      for (int slot = 0; slot < length; ++slot) {
        // With six slots, a spine reads "oooooo", ".o...o" and "..o" once trimmed; a weave
        // alternates "o.o.o." with ".o.o.o".
        const bool dot = kind == 0 ? (slot + i) % 2 == 0 : kind == 1 ? i == 0 || slot % 4 == i : random_.Below(2) == 0;
        slots += dot ? 'o' : '.';
      }
      // Cuts trailing gaps. If a side drew no dot, find_last_not_of gives npos, which wraps to 0
      // here and empties the string.
      slots.erase(slots.find_last_not_of('.') + 1);
      l.Slots[side] = slots;
    }
    // Queues are counted back from the slots, so that the dot limits in Compose see the real
    // numbers.
    for (int side = 0; side < 4; ++side) l.Queues[side] = int(std::ranges::count(l.Slots[side], 'o'));
  }

  // Sizes follow the queue: growing, shrinking, by turns, or each side its own.
  void SizeQueues(Level& l) {
    // A single 0 on side 0 is the mark for sizes wanted, set by Shape or by DesignKK for a redone
    // row.
    if (draft_.level.QueueSizes[0].size() != 1 || draft_.level.QueueSizes[0][0] != 0) return;  // not asked for
    const int kind = random_.Below(4);
    const float small = OneOf({0.75f, 0.8f, 0.85f, 0.9f}), big = OneOf({1.1f, 1.2f, 1.3f, 1.35f});
    for (int side = 0; side < 4; ++side) {
      const int count = l.QueueCount(side);
      l.QueueSizes[side].clear();
      for (int i = 0; i < count; ++i) {
        // A lone dot gets share 0, which avoids dividing by zero.
        const double share = count > 1 ? double(i) / (count - 1) : 0;
        const double size = kind == 0   ? Between(small, big, share)
                            : kind == 1 ? Between(big, small, share)
                            : kind == 2 ? (i % 2 ? big : small)
                                        : (side % 2 ? big : small);
        // Sizes land on steps of 0.05: 0.967 becomes 0.95.
        l.QueueSizes[side].push_back(float(Rounded(std::round(size * 20) / 20, 2)));
      }
    }
  }

  void Blanks(Level& l, int count) {
    const double start = random_.Below(900) / 10.0;
    std::vector<double> angles;
    const int kind = random_.Below(6);
    // Spacing inside clusters and pairs is built on this angle, widened by 1.4 when the row
    // pulses.
    const double touch = TouchDegrees(2 * 0.1495 * l.Size * 1.3, l.Radius) * (l.PulseEvery > 0 ? 1.4 : 1);
    if (kind == 0) {
      for (int i = 0; i < count; ++i) angles.push_back(360.0 / count * i);
      l.Layout = "even";
    } else if (kind == 1) {
      // Sets the lowest bit, so 4 becomes 5 and 5 stays 5.
      const int odd = count | 1;
      for (int i = 0; i < odd; ++i) angles.push_back(360.0 / odd * i);
      l.Layout = "odd";
    } else if (kind == 2) {  // the same in every quarter, as the volleys are
      // Works in whole groups of four: 3 gives 4 blanks, 8 gives a second group turned by 45
      // degrees. The roles ask for 11 at most; a third group would land on the first.
      for (int i = 0; i < 4 * std::max(1, count / 4); ++i) angles.push_back(i % 4 * 90 + i / 4 * 45);
      l.Layout = "quarter";
    } else if (kind == 3) {
      for (int i = 0; i < count; ++i) angles.push_back(360.0 / count * (i + 0.35 * random_.Unit()));
      // Each blank moves by at most 35 percent of the step, so with 4 blanks neighbours stay at
      // least 58.5 degrees apart.
      l.Layout = "random";
    } else if (kind == 4) {
      // Groups of three, the last one perhaps smaller: 7 blanks start groups at 0, 120 and 240,
      // and the last holds one.
      for (int i = 0; i < count; ++i) angles.push_back(i / 3 * 360.0 / ((count + 2) / 3) + i % 3 * (touch + 2));
      l.Layout = "cluster";
    } else {
      const int pairs = std::max(1, count / 2);
      // An odd count loses one and a count of 1 becomes a pair.
      for (int i = 0; i < 2 * pairs; ++i) angles.push_back(i / 2 * 360.0 / pairs + i % 2 * (touch + 3));
      l.Layout = "pairs";
    }
    l.BlankAngles.clear();
    for (double angle : angles) l.BlankAngles.push_back(float(Rounded(std::fmod(angle + start, 360), 1)));
    // Sizes are matched by index, so sorting first makes them alternate around the ring.
    std::ranges::sort(l.BlankAngles);
    l.BlankSizes.clear();
    if (l.Number < 40) return;
    // Two times in three all blanks share one size; otherwise a second size takes every other
    // blank.
    const float one = OneOf({0.8f, 0.9f, 1.0f, 1.1f, 1.2f}),
                other = random_.Below(3) ? one : OneOf({0.85f, 1.05f, 1.3f, 1.5f});
    for (std::size_t i = 0; i < l.BlankAngles.size(); ++i) l.BlankSizes.push_back(i % 2 ? other : one);
  }

  const KKDraft& draft_;
  double goal_;
  SeededGenerator& random_;
};

double SecondsNeeded(const Level& l) {
  const double volleys = l.Choose ? l.Dots() : std::max(1, int(std::ranges::max(l.Queues)));
  return 2 + volleys * 0.45 +
         1.6 * 360 / l.Speed * (l.AlterEvery > 0 || l.TapReverses ? 1.5 : 1) * (l.StopEvery > 0 ? 1.6 : 1);
}

const std::vector<Feature>& Features() {
  static const std::vector<Feature> features = {
      {"vary", 36, 26, 1.68, 2.3, {}},           {"alter", 20, 13, 5.4, 3.0, {"vary"}},
      {"stop", 19, 41, 1.03, 0.7, {"alter"}},    {"clock", 16, 61, 1, 1, {"alter", "stop"}},
      {"shot", 22, 36, 0.24, 0.34, {}},          {"shotAlt", 18, 66, 0.25, 0.32, {"shot"}},
      {"slowTap", 17, 21, 1.65, 2.1, {"clock"}}, {"dirTap", 22, 16, 1, 1, {"alter", "clock"}},
      {"pulse", 20, 51, 1.46, 1.0, {}},          {"ring", 20, 71, 1.52, 1.45, {"shot", "shotAlt"}},
      {"sizes", 60, 31, 1, 1, {"ring"}},
  };
  return features;
}

void Shape(Level& l, const std::map<std::string, double>& used) {
  Give<KKLadder>(l, used);
  // Stronger changes come faster: 1.68 gives 2.48 and 2.3 gives 1.6. The two limits repeat those
  // of "vary" in Features and have to change with them.
  if (l.SpeedVary > 0) l.SpeedEvery = float(Rounded(Between(2.48, 1.6, (l.SpeedVary - 1.68) / (2.3 - 1.68)), 2));
  if (used.count("sizes")) l.QueueSizes[0] = {0};  // asks the designer for some
}

KKDraft Blank(int number) {
  KKDraft draft;
  draft.level.Number = number;
  draft.level.Archetype = ArchetypeOf(number);
  return draft;
}

// So many of the open levels, chosen by lot.
std::vector<int> Lot(std::vector<int> open, int count, SeededGenerator& random) {
  // Shuffles the whole list and keeps the front. A negative count keeps nothing, one too large
  // keeps everything.
  for (std::size_t i = open.size(); i > 1; --i) std::swap(open[i - 1], open[random.Below(int(i))]);
  open.resize(std::clamp(count, 0, int(open.size())));
  return open;
}

// Returns one draft per level, level n at index n - 1. Rows by hand and landmarks with a hold are
// closed: they count towards the totals but are given nothing more.
std::vector<KKDraft> Drafts(SeededGenerator& random) {
  std::vector<KKDraft> drafts;
  std::vector<int> closed;
  for (int n = 1; n <= kLast; ++n) {
    KKDraft draft = Blank(n);
    if (KKLadder::ByHand(n)) {
      draft.level = KKLadder::For(n);
      closed.push_back(n);
    } else if (const KKLandmark* landmark = KKLandmarkOf(n)) {
      draft.level.Card = landmark->card;
      draft.level.Teaches = landmark->teaches;
      // A card that teaches nothing is a milestone, as at level 25. Such a landmark has no hold,
      // so its row stays open for features.
      draft.level.CardIsMilestone = !landmark->card.empty() && landmark->teaches.empty();
      if (landmark->hold) landmark->hold(draft);
      if (landmark->hold) closed.push_back(n);
    }
    drafts.push_back(draft);
  }
  FeatureMap map;
  // The features of closed rows have to be known before spreading, which is told how many are
  // already used.
  for (int n : closed) map[n] = UsedIn<KKLadder>(drafts[n - 1].level, Features());
  for (const auto& feature : Features()) {
    const int used =
        int(std::count_if(closed.begin(), closed.end(), [&](int n) { return map[n].count(feature.name) > 0; }));
    SpreadFeature(feature, closed, used, kLast, random, map);
  }
  const auto is_closed = [&](int n) { return std::ranges::find(closed, n) != closed.end(); };
  for (int n = 1; n <= kLast; ++n)
    if (!is_closed(n)) Shape(drafts[n - 1].level, map[n]);

  // The total is for the whole table: if 3 rows already surge, 16 leaves 13 to hand out. Order
  // matters, since slots avoid the rows given Choose and surges need the SpeedVary set by Shape.
  const auto spread = [&](int total, auto has, auto may, auto give) {
    std::vector<int> open;
    for (int n = 1; n <= kLast; ++n) {
      const Level& l = drafts[n - 1].level;
      total -= has(l);
      if (!is_closed(n) && !has(l) && may(l)) open.push_back(n);
    }
    for (int n : Lot(open, total, random)) give(drafts[n - 1].level);
  };
  const auto gaps = [](const Level& l) {
    return std::ranges::any_of(l.Slots, [](const auto& s) { return !s.empty(); });
  };
  spread(
      72, [](const Level& l) { return l.Choose; }, [](const Level&) { return true; },
      [](Level& l) { l.Choose = true; });
  // The "o" is only a mark that sends Compose to SlottedQueues, which writes the real slots.
  spread(
      52, gaps, [](const Level& l) { return !l.Choose && l.Number > 23; }, [](Level& l) { l.Slots[0] = "o"; });
  spread(
      16, [](const Level& l) { return l.Surge; }, [](const Level& l) { return l.SpeedVary > 0 && l.Number > 121; },
      [](Level& l) { l.Surge = true; });
  spread(
      144, [](const Level& l) { return !l.NormalDirection; }, [](const Level&) { return true; },
      [](Level& l) { l.NormalDirection = false; });
  for (auto& draft : drafts)
    if (!is_closed(draft.level.Number) && draft.level.Number > 13) {
      // Repeats act as weights: 1 comes up three times in ten, 1.4 once.
      constexpr float sizes[] = {1, 1, 1, 0.9f, 1.1f, 1.1f, 1.2f, 0.9f, 1.3f, 1.4f};
      draft.level.Size = sizes[random.Below(10)];
    }
  return drafts;
}

// A TimeLimit of 1 marks a row that wants a clock. The real limit depends on the final queues and
// speed, so this runs after all rows are designed. A need of 12.95 seconds gives 19.
void SetClocks(std::vector<Level>& rows) {
  std::vector<Level*> timed;
  for (auto& l : rows)
    if (l.TimeLimit == 1) {
      l.TimeLimit = std::clamp(int(std::ceil(SecondsNeeded(l) * 1.4)), 8, 39);
      timed.push_back(&l);
    }
  // The ends are stretched below, which takes two different rows.
  if (timed.size() < 2) return;
  const auto [least, most] = std::minmax_element(
      timed.begin(), timed.end(), [](const Level* a, const Level* b) { return a->TimeLimit < b->TimeLimit; });
  (*most)->TimeLimit = 39;
  if (SecondsNeeded(**least) <= 8) (*least)->TimeLimit = 8;
}

}  // namespace

std::vector<Level> DesignKK(const std::vector<int>& again, double forgives, SeededGenerator& random) {
  std::vector<KKDraft> drafts;
  if (again.empty()) drafts = Drafts(random);
  std::vector<Level> rows;
  int failed = 0;
  for (int n = 1; n <= kLast; ++n) {
    const bool redo = std::ranges::find(again, n) != again.end();
    if (KKLadder::ByHand(n) || (!again.empty() && !redo)) {
      // Rows that are not designed now pass through unchanged, so the result always covers every
      // level in order.
      rows.push_back(again.empty() ? drafts[n - 1].level : KKLadder::For(n));
      continue;
    }
    KKDraft draft = again.empty() ? drafts[n - 1] : Blank(n);
    if (redo) {
      // The hold runs only for its flags here, as the table's row replaces the level right after.
      // What a landmark sets therefore stays as the table has it.
      if (const KKLandmark* landmark = KKLandmarkOf(n); landmark && landmark->hold) landmark->hold(draft);
      draft.level = KKLadder::For(n);
      const bool sized = std::ranges::any_of(draft.level.QueueSizes, [](const auto& s) { return !s.empty(); });
      // Redrawn queues need new sizes, so the old ones give way to the mark.
      if (sized && !draft.queues_set) draft.level.QueueSizes = {{{0}, {}, {}, {}}};
      if (std::ranges::any_of(draft.level.Slots, [](const auto& s) { return !s.empty(); }) && !draft.queues_set)
        draft.level.Slots[0] = "o";
    }
    // A redone level aims at the seconds from the caller, a whole table at those of each role.
    const double goal = redo ? forgives : RoleOf(draft.level.Archetype).forgives;
    Level row;
    if (!Designer(draft, goal, random).Run(row)) {
      std::printf("%d: no row found %s", n, LineOf(draft.level).c_str());
      ++failed;
      // The draft stands in, so there is still one row for each level.
      row = draft.level;
    }
    rows.push_back(row);
  }
  SetClocks(rows);
  std::printf("%d rows without success\n", failed);
  return rows;
}

}  // namespace levels
