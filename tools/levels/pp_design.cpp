/*
 * Designs the rows of the ladder in two stages that share one random generator. Drafts decides
 * which rows get which features, and marks lists that are still to be designed with a single
 * placeholder value. Designer then draws concrete sticks, sizes, widths and blocks for one draft,
 * and sets the speed so that ForgivesPP meets the goal of the row's role. DesignPP runs both
 * stages, or takes existing rows and redesigns the requested ones. Rows made by hand pass through
 * unchanged, but count towards the totals. Since the draws come from one sequence, an added or
 * moved draw changes the rows designed after it.
 */
#include <algorithm>
#include <cmath>
#include <cstdio>

#include "game/mechanics/pp/rules/pp_aim.h"
#include "tools/levels/plan.h"
#include "tools/levels/pp.h"
#include "tools/levels/room.h"

namespace levels {
namespace {

using QV::Policy::PPDifficulty;
using QV::Policy::PPLadder;
using QV::Policy::SeededGenerator;
using Level = PPLadder::Level;

constexpr int kLast = PPLadder::kLevels;
// The goal is eased at tries 40, 80, 120, 160 and 200, but not below kFloor.
constexpr int kAttempts = 240, kEaseAfter = 40;
constexpr double kFloor = 0.042, kSlowest = 30;
// A block format opens on the level after its number: level 43 still has flank alone, 44 may also
// draw cluster.
constexpr int kFirstCluster = 43, kFirstGate = 59, kFirstWall = 126;

// Both stick bounds are included, fastest caps the speed, and forgives is the goal in seconds: the
// smaller, the harder.
struct Role {
  std::string_view name;
  int sticks_from, sticks_to, fastest;
  double forgives;
};
constexpr Role kRoles[] = {{"teach", 2, 3, 40, 0.08},     {"relief", 3, 4, 42, 0.08},    {"practice", 3, 4, 46, 0.072},
                           {"standard", 3, 5, 52, 0.062}, {"marathon", 5, 9, 50, 0.058}, {"twist", 3, 5, 56, 0.056},
                           {"sniper", 2, 4, 66, 0.046},   {"breather", 3, 4, 44, 0.075}, {"combo", 3, 6, 56, 0.052},
                           {"preboss", 4, 8, 58, 0.048},  {"boss", 4, 10, 62, 0.044}};

// The name must be in kRoles, as the result of the search is used without a check. A new archetype
// in ArchetypeOf therefore needs its role here too.
const Role& RoleOf(std::string_view name) {
  return *std::find_if(std::begin(kRoles), std::end(kRoles), [=](const Role& role) { return role.name == name; });
}

// The last digit picks the role, with two exceptions: 66 is teach while 76 is sniper, and 91 is
// teach while 111 is relief.
std::string_view ArchetypeOf(int level) {
  constexpr std::string_view cycle[] = {"boss",  "teach",  "practice", "standard", "marathon",
                                        "twist", "sniper", "breather", "combo",    "preboss"};
  if (level % 10 == 6 && level <= 66) return "teach";
  if (level % 10 == 1 && level > 100) return "relief";
  return cycle[level % 10];
}

std::string_view MilestoneOf(int level) {
  switch (level) {
    case 25:
      return "LEVEL 25!";
    case 50:
      return "LEVEL 50!";
    case 100:
      return "LEVEL 100!";
    case 150:
      return "LEVEL 150. HALFWAY!";
    case 200:
      return "LEVEL 200!";
    default:
      return "";
  }
}

class Designer {
 public:
  Designer(const Level& draft, double goal, SeededGenerator& random) : draft_(draft), goal_(goal), random_(random) {}

  // Takes the first attempt that meets the goal and returns true. If none does, row is left as the
  // caller passed it.
  bool Run(Level& row) {
    const Role& role = RoleOf(draft_.Archetype);
    double goal = std::max(goal_, kFloor), best = 1e9;
    for (int tries = 0; tries < kAttempts; ++tries) {
      // For a standard row the goal goes 0.062, 0.0546, 0.0480, 0.0423 and then stays at 0.042.
      if (tries > 0 && tries % kEaseAfter == 0) goal = std::max(kFloor, goal * 0.88);
      Level l = draft_;
      // One dot for each stick. Past level 200 the upper bound grows by one, so a boss draws 4 to
      // 11.
      l.Sticks = l.Dots = l.Number == 294 ? 12 : Within(role.sticks_from, role.sticks_to + (l.Number > 200));
      // Judged at the slowest speed first; the proper speed follows from that result.
      l.Speed = float(kSlowest);
      // A list that is not empty in the draft means that this part is to be drawn; its old values
      // are dropped. Blocks comes last because it needs the final sticks, sizes and widths.
      if (!draft_.Sizes.empty()) l.Sizes = QueueSizes(l.Dots);
      if (!draft_.StickAngles.empty()) Layout(l);
      if (!draft_.StickPrecision.empty()) Widths(l);
      if (!draft_.BlockAngles.empty()) Blocks(l);
      if (l.AlterEvery > 0) l.AlterEvery = 20;  // judged without it, then long enough for a whole turn
      const double forgives = ForgivesPP(l);
      if (forgives <= 0) continue;
      // Forgiveness falls in proportion to speed. If 0.1 seconds are forgiven at 30 and the goal
      // is 0.062, then 30 * 0.1 / 0.062 = 48.4 gives speed 48. Rounding down stays on the
      // forgiving side.
      l.Speed = float(std::clamp(std::floor(l.Speed * forgives / goal), kSlowest, double(role.fastest)));
      // Each direction must last for 364 degrees at the slower speed: a whole turn plus the 4
      // degrees that ForgivesPP adds. Adding 0.05 before rounding keeps the tenth from falling
      // short: at speed 42, 8.667 becomes 8.7, which is 365.4 degrees.
      if (l.AlterEvery > 0)
        l.AlterEvery = float(Rounded(364 / (l.SpeedVary > 0 ? l.Speed / l.SpeedVary : l.Speed) + 0.05, 1));
      // Judged again, since the clamp may have raised the speed to kSlowest, where a tight board
      // misses the goal.
      const double result = ForgivesPP(l);
      if (result < goal || result >= best) continue;
      best = result;
      row = l;
      break;
    }
    return best < 1e9;
  }

 private:
  // Both ends can be drawn; if to lies below from, the result is from.
  int Within(int from, int to) { return from + random_.Below(std::max(1, to - from + 1)); }
  double Some(double from, double to) { return from + random_.Unit() * (to - from); }
  template <class T>
  T OneOf(std::initializer_list<T> values) {
    return *(values.begin() + random_.Below(int(values.size())));
  }

  // Growing, shrinking, by turns, or all alike.
  std::vector<float> QueueSizes(int dots) {
    const double small = Some(0.75, 0.9), big = Some(1.1, 1.3);
    const int kind = random_.Below(4);
    std::vector<float> sizes;
    for (int i = 0; i < dots; ++i) {
      // Runs from 0 at the first dot to 1 at the last; a single dot takes 0 to avoid dividing by
      // zero.
      const double share = dots > 1 ? double(i) / (dots - 1) : 0;
      const double size = kind == 0   ? Between(small, big, share)
                          : kind == 1 ? Between(big, small, share)
                          : kind == 2 ? (i % 2 ? small : big)
                                      : big;
      sizes.push_back(float(Rounded(size, 2)));
    }
    return sizes;
  }

  // Chooses one formula for the whole row and calls it for each stick index.
  void Layout(Level& l) {
    struct Kind {
      std::string_view name;
      double (Designer::*angle)(int, int);
    };
    constexpr Kind kinds[] = {{"triplets", &Designer::Triplets}, {"alternating", &Designer::Alternating},
                              {"arc", &Designer::Arc},           {"jitter", &Designer::Jitter},
                              {"pairs", &Designer::Pairs},       {"twin", &Designer::Twin},
                              {"random", &Designer::Chance},     {"golden", &Designer::Golden},
                              {"thirds", &Designer::Thirds},     {"wave", &Designer::Wave}};
    const Kind& kind = kinds[random_.Below(int(std::size(kinds)))];
    // Drawn once for each layout, so that its sticks share the same spacing.
    lean_ = random_.Unit();
    l.Layout = kind.name;
    l.StickAngles.clear();
    for (int i = 0; i < l.Sticks; ++i) l.StickAngles.push_back(float(Rounded((this->*kind.angle)(i, l.Sticks), 1)));
    // Some formulas jump around the ring: golden gives 0, 137.5, 275, 52.5. Blocks relies on the
    // order when it takes the first and last stick.
    std::ranges::sort(l.StickAngles);
  }
  // From 20 up to 24 degrees between neighbours in a group.
  double Step() const { return 20 + 4 * lean_; }
  // Groups of three, evenly spread: 4 sticks make 2 groups, at 0, 20, 40 and 180 when lean_ is 0.
  double Triplets(int i, int n) { return i / 3 * 360.0 / ((n + 2) / 3) + i % 3 * Step(); }
  // Odd sticks move towards the one before: with 4 sticks, the second stands at 36 to 54 degrees
  // instead of 90.
  double Alternating(int i, int n) { return i % 2 ? 360.0 / n * (i - 1 + 0.4 + 0.2 * lean_) : 360.0 / n * i; }
  // The sticks span 150 to 240 degrees and leave the rest of the ring empty. The max guards a
  // single stick.
  double Arc(int i, int n) { return i * (150 + 90 * lean_) / std::max(1, n - 1); }
  double Jitter(int i, int n) { return 360.0 / n * (i + (i ? Some(-0.15, 0.15) : 0)); }
  double Pairs(int i, int n) { return i / 2 * 360.0 / ((n + 1) / 2) + i % 2 * (Step() + 4); }
  // The first half, rounded up, starts at 0 and the rest at 180: 9 sticks make 5 and 4.
  double Twin(int i, int n) { return i < (n + 1) / 2 ? i * Step() : 180 + (i - (n + 1) / 2) * Step(); }
  double Chance(int i, int n) { return 360.0 / n * (i + (i ? Some(-0.35, 0.35) : 0)); }
  double Golden(int i, int) { return std::fmod(137.5 * i, 360); }
  double Thirds(int i, int) { return i % 3 * 120 + i / 3 * (Step() + 2); }
  // The shift is at most 120 / n degrees, a third of the even spacing. The first stick stays at 0.
  double Wave(int i, int n) { return 360.0 / n * i + (i ? 200.0 / n * 0.6 * std::sin(2 * M_PI * i / n + lean_) : 0); }

  // By turns from wide to narrow, one narrow stick before medium ones, or each by chance. One
  // entry is needed for each stick, because ForgivesPP reads them by index.
  void Widths(Level& l) {
    l.StickPrecision.clear();
    const int kind = random_.Below(3);
    for (int i = 0; i < l.Sticks; ++i)
      l.StickPrecision.push_back(kind == 0   ? (i % 2 ? 0.42f : 1.0f)
                                 : kind == 1 ? (i == 0 ? 0.42f : 0.65f)
                                             : OneOf({0.42f, 0.65f, 1.0f}));
  }

  // Must give the same angles as Sticks in pp_board.cpp, or blocks would be placed around other
  // sticks than those that ForgivesPP measures.
  std::vector<double> SticksOf(const Level& l) const {
    std::vector<double> sticks(l.StickAngles.begin(), l.StickAngles.end());
    for (int i = 0; int(sticks.size()) < l.Sticks; ++i) sticks.push_back(360.0 / (l.DiviThru + l.Sticks) * i);
    return sticks;
  }

  // flank: one beside each stick. gate: one on either side. cluster: a group behind one stick. wall: all empty arcs
  // filled.
  void Blocks(Level& l) {
    const int latest = l.Number > kFirstWall ? 4 : l.Number > kFirstGate ? 3 : l.Number > kFirstCluster ? 2 : 1;
    const int kind = random_.Below(latest);
    constexpr std::string_view names[] = {"flank", "cluster", "gate", "wall"};
    l.BlockFormat = names[kind];
    const double size = Some(0.8, 1.1), radius = 0.08 * l.Size * 1.495;
    const double large = l.MixedSizes ? 1.25 : l.Sizes.empty() ? 1 : std::ranges::max(l.Sizes);
    const double widest = l.StickPrecision.empty() ? l.Precision : std::ranges::max(l.StickPrecision);
    // Distance from stick to block: where the largest dot touches a block 5 percent over size,
    // plus the aim at the widest stick, plus 0.3 degrees. The factor 1.01 is the one ForgivesPP
    // uses, so the blocks do not become the tightest limit.
    const double clear = TouchDegrees(radius * (large + size * 1.05), l.Radius) * 1.01 +
                         PPDifficulty::AlphaDeg(0.08 * l.Size * large, l.Radius, widest) + 0.3;
    // Distance between two blocks, both taken at 5 percent over size, with 0.4 degrees to spare.
    const double next = TouchDegrees(2 * radius * size * 1.05, l.Radius) + 0.4;
    const auto sticks = SticksOf(l);
    std::vector<double> blocks;
    // Adds a block unless it would crowd a stick or another block; refused places are simply left
    // out. A stick at 0 with clear 9 asks for -9, which becomes 351. The 0.01 lets a block at
    // exactly the wanted distance pass despite rounding.
    const auto put = [&](double angle) {
      angle = std::fmod(angle + 360, 360);
      const auto near = [&](double stick) { return std::abs(std::remainder(angle - stick, 360)) < clear - 0.01; };
      const auto taken = [&](double block) { return std::abs(std::remainder(angle - block, 360)) < next - 0.01; };
      if (angle <= 352.4 && angle >= 0.3 && std::ranges::none_of(sticks, near) && std::ranges::none_of(blocks, taken))
        blocks.push_back(angle);
    };
    // A cluster grows behind the last stick alone. For a wall, 3 to 9 blocks follow each stick;
    // gate and wall also try the side before it.
    for (double stick : sticks) {
      if (kind == 1 && stick != sticks.back()) continue;
      const int run = kind == 1 ? Within(2, 5) : kind == 3 ? Within(3, 9) : 1;
      for (int i = 0; i < run; ++i) put(stick + clear + i * next);
      if (kind >= 2) put(stick - clear);
    }
    if (kind == 1) put(sticks.front() + clear);
    // Cut before sorting, so the blocks placed first are kept.
    if (blocks.size() > 32) blocks.resize(32);
    std::ranges::sort(blocks);
    l.BlockAngles.clear();
    l.BlockSizes.clear();
    // Angles and sizes are filled together and share an index. The sizes stay within the 5 percent
    // that the distances above allow for.
    for (double angle : blocks) {
      l.BlockAngles.push_back(float(Rounded(angle, 1)));
      l.BlockSizes.push_back(float(Rounded(std::max(0.8, size * Some(0.95, 1.05)), 2)));
    }
    if (blocks.size() < 2) l.Sticks = 99;  // no room for blocks: this attempt fails
  }

  // A reference, so the draft must outlive the designer.
  const Level& draft_;
  double goal_, lean_ = 0;
  SeededGenerator& random_;
};

// Names must match the ladder's columns, because UsedIn and Give search by them. The exceptions
// are widths and sizes, which are lists and are handled in FeaturesOf and Shape.
const std::vector<Feature>& Features() {
  static const std::vector<Feature> features = {
      {"vary", 30, 11, 1.63, 2.3, {}},
      {"alter", 15, 21, 1, 1, {"vary"}},
      {"divi", 20, 26, 2, 11, {}},
      {"stop", 21, 41, 1.03, 0.7, {"alter"}},
      {"clock", 21, 71, 54, 26, {"alter", "stop"}},
      {"shot", 16, 56, 0.25, 0.34, {}},
      {"dirTap", 17, 31, 1, 1, {"alter", "clock"}},
      {"slowTap", 20, 51, 1.72, 2.1, {}},
      {"widths", 20, 66, 1, 1, {}},
      {"mixed", 20, 81, 1, 1, {"widths"}},
      {"sizes", 51, 16, 1, 1, {"widths", "mixed"}},
  };
  return features;
}

std::map<std::string, double> FeaturesOf(const Level& l) {
  auto used = UsedIn<PPLadder>(l, Features());
  if (!l.StickPrecision.empty()) used["widths"] = 1;
  if (!l.Sizes.empty()) used["sizes"] = 1;
  return used;
}

void Shape(Level& l, const std::map<std::string, double>& used) {
  Give<PPLadder>(l, used);
  // A stronger change of speed comes more often: 1.63 gives 2.55, 2.3 gives 1.6, and 1.89 gives
  // 2.18. The bounds repeat those of vary in Features and must change with them.
  if (l.SpeedVary > 0) l.SpeedEvery = float(Rounded(Between(2.55, 1.6, (l.SpeedVary - 1.63) / (2.3 - 1.63)), 2));
  // The 1 is a placeholder that makes the list count as wanted; Designer replaces it.
  if (used.count("widths")) l.StickPrecision = {1};
  if (used.count("sizes")) l.Sizes = {1};
}

std::vector<Level> Drafts(SeededGenerator& random) {
  std::vector<Level> rows;
  std::vector<int> closed;
  for (int n = 1; n <= kLast; ++n) {
    Level l;
    l.Number = n;
    l.Archetype = ArchetypeOf(n);
    l.Card = MilestoneOf(n);
    if (PPLadder::ByHand(n)) {
      l = PPLadder::For(n);
      closed.push_back(n);
    }
    rows.push_back(l);
  }
  const auto is_closed = [&](int n) { return std::ranges::find(closed, n) != closed.end(); };
  FeatureMap map;
  // The rows made by hand are entered first, so that the spreading sees what they already use.
  for (int n : closed) map[n] = FeaturesOf(rows[n - 1]);
  for (const auto& feature : Features()) {
    const int used =
        int(std::count_if(closed.begin(), closed.end(), [&](int n) { return map[n].count(feature.name) > 0; }));
    SpreadFeature(feature, closed, used, kLast, random, map);
  }
  for (int n = 1; n <= kLast; ++n)
    if (!is_closed(n)) Shape(rows[n - 1], map[n]);
  // Thirteen breather rows with a slowly shrinking ring: 57 gets 1.73, 177 gets 1.69, 297 gets
  // 1.65.
  for (int n = 57; n <= 297; n += 20) rows[n - 1].Radius = float(Rounded(Between(1.73, 1.65, (n - 57) / 240.0), 2));

  // Brings the number of rows with a property up to total. Rows that have it already count, also
  // those made by hand, but it is given to open rows alone. These are shuffled first, so chance
  // decides which ones get it.
  const auto spread = [&](int total, auto has, auto may, auto give) {
    std::vector<Level*> open;
    for (auto& l : rows) {
      total -= has(l);
      if (!is_closed(l.Number) && !has(l) && may(l)) open.push_back(&l);
    }
    for (std::size_t i = open.size(); i > 1; --i) std::swap(open[i - 1], open[random.Below(int(i))]);
    if (total > int(open.size())) std::printf("%d rows too few\n", total - int(open.size()));
    for (int i = 0; i < std::min(total, int(open.size())); ++i) give(*open[i]);
  };
  const auto any = [](const Level&) { return true; };
  spread(
      220, [](const Level& l) { return !l.StickAngles.empty(); },
      [](const Level& l) { return l.DiviThru == 0 && l.Number > 29; }, [](Level& l) { l.StickAngles = {0}; });
  spread(
      89, [](const Level& l) { return !l.BlockAngles.empty(); },
      [](const Level& l) { return !l.MixedSizes && l.Archetype != "relief" && l.Number != 294; },
      [](Level& l) { l.BlockAngles = {0}; });
  // Needs SpeedVary, so it has to come after Shape.
  spread(
      6, [](const Level& l) { return l.Surge; },
      [](const Level& l) { return l.SpeedVary > 0 && !l.MixedSizes && l.Number > 121; },
      [](Level& l) { l.Surge = true; });
  spread(
      36, [](const Level& l) { return !l.NormalDirection; }, any, [](Level& l) { l.NormalDirection = false; });
  constexpr float sizes[] = {0.85f, 0.9f, 0.95f, 1, 1.05f, 1.15f, 1.2f, 1.25f};
  std::vector<Level*> usual;
  // 214 rows in total shall have size 1.1; those made by hand are taken off first.
  int rest = 214, other = 0;
  for (auto& l : rows) {
    if (is_closed(l.Number))
      rest -= l.Size == 1.1f;
    else
      usual.push_back(&l);
  }
  for (std::size_t i = usual.size(); i > 1; --i) std::swap(usual[i - 1], usual[random.Below(int(i))]);
  // Rows with mixed sizes, surges or sized dots move to the front and so get 1.1 first. The others
  // keep their shuffled order, and those beyond the quota go through the eight other sizes in
  // turn.
  std::stable_partition(usual.begin(), usual.end(),
                        [](const Level* l) { return l->MixedSizes || l->Surge || !l->Sizes.empty(); });
  for (std::size_t i = 0; i < usual.size(); ++i) usual[i]->Size = int(i) < rest ? 1.1f : sizes[other++ % 8];
  return rows;
}

}  // namespace

// With again empty, the whole ladder is drafted anew and each role sets its goal. Otherwise the
// rows come from PPLadder, and the listed ones are redesigned for forgives. A row made by hand
// stays as it is even when listed.
std::vector<Level> DesignPP(const std::vector<int>& again, double forgives, SeededGenerator& random) {
  std::vector<Level> drafts;
  if (again.empty()) drafts = Drafts(random);
  std::vector<Level> rows;
  int failed = 0;
  for (int n = 1; n <= kLast; ++n) {
    const bool redo = std::ranges::find(again, n) != again.end();
    // On a redo the existing row is the draft: its filled lists tell Designer what to draw again,
    // so it keeps its features.
    const Level draft = again.empty() ? drafts[n - 1] : PPLadder::For(n);
    rows.push_back(draft);
    if (PPLadder::ByHand(n) || (!again.empty() && !redo)) continue;
    const double goal = redo ? forgives : RoleOf(draft.Archetype).forgives;
    if (Designer(draft, goal, random).Run(rows.back())) continue;
    // The row stays in the result as its draft, so the number of rows does not change.
    std::printf("%d: no row found %s", n, LineOf(draft).c_str());
    ++failed;
  }
  std::printf("%d rows without success\n", failed);
  return rows;
}

}  // namespace levels
