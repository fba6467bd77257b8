/*
 * Designs rows by drawing and testing. DesignEK walks the ladder and keeps the rows that are made
 * by hand or not asked for; the others go to a Designer, which fills the planned row with queues,
 * orbits, ring dots and a speed until StandsClear and PassableEK both agree. The longer that
 * takes, the easier the draws become. One generator serves all rows, so an added or moved draw
 * changes everything drawn after it.
 */
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <map>

#include "tools/levels/ek.h"
#include "tools/levels/ek_plan.h"
#include "tools/levels/features.h"

namespace levels {
namespace {

using QV::Policy::EKLadder;
using QV::Policy::SeededGenerator;
using Level = EKLadder::Level;

// Easing goes up one step every 25 tries, so it runs from 0 to 23.
constexpr int kAttempts = 600, kEaseAfter = 25;

struct Role {
  std::string_view name;
  int dots_from, dots_to, blanks_from, blanks_to, speed_from, speed_to;
  double forgives;
};
// The fourth entry must stay "standard": Run falls back on kRoles[3] when the archetype has no
// role here.
constexpr Role kRoles[] = {{"teach", 6, 9, 3, 5, 43, 58, 0.11},      {"relief", 8, 11, 4, 7, 46, 62, 0.1},
                           {"practice", 8, 12, 4, 8, 48, 72, 0.085}, {"standard", 8, 12, 4, 8, 48, 74, 0.075},
                           {"marathon", 12, 16, 2, 5, 50, 74, 0.06}, {"twist", 8, 12, 4, 8, 62, 90, 0.06},
                           {"sniper", 7, 11, 5, 9, 72, 104, 0.05},   {"breather", 8, 12, 3, 7, 46, 68, 0.095},
                           {"combo", 8, 13, 4, 8, 52, 78, 0.065},    {"preboss", 9, 14, 4, 9, 52, 84, 0.055},
                           {"boss", 10, 15, 3, 8, 62, 96, 0.045}};

// Of each fifty levels.
constexpr int kMostDots[] = {12, 15, 14, 16, 16, 16}, kFewestDots[] = {6, 6, 6, 7, 7, 7};
// Read by band_, which is (level - 1) / 50: level 50 takes the first entry, level 51 the second.
// Six entries reach level 300, so a longer ladder needs longer tables.
constexpr int kSlowest[] = {38, 39, 42, 43, 50, 43}, kFastest[] = {82, 83, 96, 105, 106, 106};
constexpr double kRoundest[] = {0.8, 0.77, 0.75, 0.73, 0.72, 0.71}, kFlattest[] = {0.66, 0.61, 0.58, 0.56, 0.56, 0.56};

// The rows at the table's limits.
const std::map<int, int> kDots = {{154, 17}, {204, 18}, {244, 17}, {292, 17}, {146, 5}};
// These pass by the clamp in Pace: level 296 gets 122 although its band ends at 106, and easing
// does not slow it.
const std::map<int, int> kSpeeds = {{296, 122}, {276, 115}, {216, 112}};
const std::map<int, int> kRingDots = {{187, 12}, {237, 12}, {247, 12}, {63, 10}, {128, 10}, {271, 10}};
constexpr int kLongQueues[] = {109, 114, 144, 173, 223};  // of twelve
constexpr int kFlat[] = {180, 206, 256, 264, 265};
constexpr int kBare[] = {90,  97,  130, 152, 154, 178, 190, 194, 199, 204, 221,
                         226, 244, 248, 254, 264, 265, 272, 273, 292, 294};
constexpr int kAllRingDots = 1142;
// Level 101 itself still gets three orbits at most, as kFourOrbitsFrom is tested with > and <=;
// the other three limits include the level they name.
constexpr int kSizedFrom = 93, kBentFrom = 22, kThreeOrbitsFrom = 31, kFourOrbitsFrom = 101;

bool In(const auto& levels, int level) { return std::ranges::find(levels, level) != std::end(levels); }
// The fallback is worked out before the lookup, so a draw inside it is spent even when the table
// has the level.
int Given(const std::map<int, int>& levels, int level, int otherwise) {
  const auto found = levels.find(level);
  return found == levels.end() ? otherwise : found->second;
}

class Designer {
 public:
  Designer(const Level& plan, SeededGenerator& random)
      : plan_(plan), n_(plan.Number), band_((n_ - 1) / 50), random_(random) {}

  // Forgives above zero replaces the role's own value. After 600 failed tries it returns false and
  // leaves the last try in the row.
  bool Run(Level& row, double forgives) {
    const auto role = std::ranges::find(kRoles, plan_.Archetype, &Role::name);
    role_ = role == std::end(kRoles) ? kRoles[3] : *role;
    forgives = forgives > 0 ? forgives : role_.forgives;
    for (int attempt = 0; attempt < kAttempts; ++attempt) {
      ease_ = attempt / kEaseAfter;
      // Starts again from the bare plan; otherwise queues and orbits of the failed try would pile
      // up.
      row = plan_;
      Place_Queues(row);
      Place_Orbits(row);
      row.Speed = float(Given(kSpeeds, n_, Pace()));
      // Each step of easing asks 7% less: a role at 0.075 seconds ends near 0.014 at step 23.
      if (StandsClear(row) && PassableEK(row, forgives * std::pow(0.93, ease_))) return true;
    }
    return false;
  }

 private:
  // Both ends can come up. Only the part above from is cut to a whole number, so negative ranges
  // stay even: Fives(-30, 30) has 13 equally likely values.
  int Whole(int from, int to) { return from + int(random_.Unit() * (to - from + 1)); }
  float Fives(int from, int to) { return float(5 * Whole(from / 5, to / 5)); }
  bool Chance(double share) { return random_.Unit() < share; }
  // The 720 keeps the remainder from going negative: -30 becomes 330.
  static float Turned(float degrees) { return std::fmod(degrees + 720, 360.0f); }

  int Pace() {
    const int from = std::max(role_.speed_from, kSlowest[band_]);
    // The band wins over the role: a sniper among the first fifty draws from 72 to 104 but never
    // gets more than 82.
    return std::clamp(Whole(from, std::max(from, role_.speed_to)) - ease_, kSlowest[band_], kFastest[band_]);
  }

  // --- the queues
  std::vector<float> Angles() {
    const std::string_view p = plan_.Pattern;
    const float turn = n_ < 21 ? 0 : Fives(-30, 30);  // queues stand on the axes until a level says otherwise
    if (p == "one") return {Turned(270 + (Chance(0.6) ? 0 : turn))};
    if (p == "pair" || p == "relay" || p == "pick2") return {Turned(270 + turn), Turned(90 + turn)};
    if (p == "vee") {
      const float half = Fives(45, 65);
      return {270 - half, 270 + half};
    }
    if (p == "fan") return {195, 270, 345};
    if (p == "four") return {Turned(270 + turn), Turned(0 + turn), Turned(90 + turn), Turned(180 + turn)};
    if (n_ == 22) return {300, 60, 180};
    return {Turned(270 + turn), Turned(30 + turn), Turned(150 + turn)};
  }

  // Queues at the sides bend to where the screen has room.
  float Lay(float angle) {
    if (n_ == 22) return angle == 180 ? -40 : 0;
    const double side = std::cos(angle * 3.14159265 / 180);
    if (n_ < kBentFrom || std::abs(side) < 0.75) return 0;
    // Positive at upper right and lower left, negative at the other two corners: 30 and 195
    // degrees bend by plus, 150 and 345 by minus.
    const bool up = angle > 0 && angle < 180;
    return (up == (side > 0) ? 1.0f : -1.0f) * Fives(30, 45);
  }

  int Dots(int feeds) {
    // Two dots for each queue at least, unless kDots sets the number.
    const int from = std::max({role_.dots_from, kFewestDots[band_], 2 * feeds});
    // Easing lowers only the upper end, by one dot every three steps, and never below from.
    const int most = std::clamp(role_.dots_to - ease_ / 3, from, std::max(from, kMostDots[band_]));
    return Given(kDots, n_, In(kLongQueues, n_) ? 12 : Whole(from, most));
  }

  void Place_Queues(Level& row) {
    const auto angles = Angles();
    const int feeds = int(angles.size()), dots = n_ == 22 ? 9 : Dots(feeds);
    // The first queues take the remainder: 11 dots in three queues make 4, 4 and 3.
    for (int i = 0; i < feeds; ++i)
      row.Feeds.push_back(EKLadder::Q(angles[i], dots / feeds + (i < dots % feeds), Lay(angles[i])));
    if (feeds > 1 && n_ > 22 && Chance(0.3) && row.Feeds.back().Count > 2)
      ++row.Feeds.front().Count, --row.Feeds.back().Count;
    // Overrides the even split at both ends: three queues of 4 become 12, 4 and 2, so 18 dots in
    // all.
    if (In(kLongQueues, n_) && feeds > 1) row.Feeds.front().Count = 12, row.Feeds.back().Count = 2;
    if (EKFeature("mixed", n_) > 0)
      for (int i = 0; i < feeds; ++i) row.Feeds[i].Size = i == 0 ? 1.2f : i == 1 ? 0.85f : 0;
    if (row.Pattern != "relay" && row.Pattern != "stagger") return;
    // Slots spell out Count, so this comes after the last change to it. Two queues of three give
    // "o.o.o" and ".o.o.o", and no two dots share a slot.
    for (int i = 0; i < feeds; ++i) {  // they take turns
      std::string slots(i, '.');
      for (int dot = 0; dot < row.Feeds[i].Count; ++dot) slots += (dot ? std::string(feeds - 1, '.') : "") + "o";
      row.Feeds[i].Slots = slots;
    }
  }

  // --- the orbits
  float Flatness() {
    if (In(kFlat, n_)) return 0.55f;
    // At step 23 easing takes 0.92 off the share, which leaves it below 0.08.
    return float(Rounded(Between(kRoundest[band_], kFlattest[band_], std::max(0.0, random_.Unit() - 0.04 * ease_)), 2));
  }

  void Place_Orbits(Level& row) {
    const std::string_view board = plan_.Board.substr(0, plan_.Board.find('/'));
    const float flat = Flatness(), tilt = Fives(0, 175);
    // All ovals of a row share one flatness and differ by tilt alone, kept under 180 because half
    // a turn gives the same oval.
    const auto oval = [&](float radius, float more) {
      row.Orbits.push_back(EKLadder::O(radius, flat, std::fmod(tilt + more, 180.0f)));
    };
    if (board == "circle") row.Orbits.push_back(EKLadder::O(1.6f));
    if (board == "oval") oval(1.75f, 0);
    if (board == "x") oval(1.75f, 0), oval(1.75f, Fives(60, 90));
    if (board == "atom") {
      const bool four = n_ > kFourOrbitsFrom && Chance(0.45);
      for (int k = 0; k < (four ? 4 : 3); ++k) oval(1.75f, float(k * (four ? 45 : 60)));
    }
    if (board == "ring") {
      row.Orbits.push_back(EKLadder::O(float(Rounded(1.36 + 0.12 * random_.Unit(), 2))));
      // From level 102 on, one oval comes up in 60% of rows, two in 28% and three in 12%.
      const int ovals = n_ < kThreeOrbitsFrom || Chance(0.6) ? 1 : n_ <= kFourOrbitsFrom || Chance(0.7) ? 2 : 3;
      for (int k = 0; k < ovals; ++k) oval(1.78f, float(k * (ovals == 2 ? 90 : 60)));
    }
    // Must come before the ring dots, which are shared out by the sign of Spin.
    if (plan_.Board.ends_with("/counter")) row.Orbits[Whole(0, int(row.Orbits.size()) - 1)].Spin = -1;
    if (!In(kBare, n_)) Place_Ring_Dots(row);
  }

  // Figures that the eye can hold: single dots, pairs and even spreads, their angles all ending in the same digit.
  void Place_Ring_Dots(Level& row) {
    int left = Given(kRingDots, n_, std::max(1, Whole(role_.blanks_from, role_.blanks_to) - ease_ / 3));
    if (n_ <= 50) left = std::min(left, 7);
    // Levels 1 to 5 hold at most three ring dots, levels 6 to 9 at most two.
    if (n_ < 10) left = std::min(left, n_ < 6 ? 3 : 2);
    const double digit = Whole(1, 9) / 10.0;
    const int orbits = int(row.Orbits.size()), first = Whole(0, orbits - 1);
    for (int i = 0; i < orbits && left > 0; ++i) {
      auto& orbit = row.Orbits[(first + i) % orbits];
      // What is left divided by the orbits still to fill, rounded up: 7 dots for three orbits give
      // 3, so the first may draw 1 to 4.
      const int even = (left + orbits - i - 1) / (orbits - i);
      // An orbit that runs backwards takes one dot or none; otherwise the last orbit takes all
      // that remain.
      const int share = orbit.Spin < 0 ? int(Chance(0.5)) : i + 1 == orbits ? left : std::min(left, Whole(1, even + 1));
      const double from = Whole(0, 358) + digit;
      constexpr double kPairs[] = {60, 180, 26, 126};
      const double apart = share == 2                  ? kPairs[Whole(0, 3)]
                           : share == 5 && Chance(0.5) ? 37.5
                                                       : 360.0 / std::max(1, share);
      for (int dot = 0; dot < share; ++dot)
        orbit.Blanks.push_back(float(std::clamp(Rounded(std::fmod(from + dot * apart, 360), 1), 0.1, 359.9)));
      left -= share;
      // Sizes are given to a whole orbit or not at all, one per dot, so they stay in step with
      // Blanks.
      if (n_ >= kSizedFrom && (n_ == kSizedFrom || Chance(0.25)))
        for (int dot = 0; dot < share; ++dot) orbit.BlankSizes.push_back(dot % 3 == 0 ? 1.2f : 1.0f);
    }
  }

  const Level& plan_;
  int n_, band_, ease_ = 0;
  SeededGenerator& random_;
  Role role_;
};

int RingDots(const Level& l) {
  int dots = 0;
  for (const auto& orbit : l.Orbits) dots += int(orbit.Blanks.size());
  return dots;
}

// The table holds so many in all: what is too much goes, one from a row. Fewer never make a row harder.
void Thin_Out(std::vector<Level>& rows) {
  // Counts up from minus the limit, so only a surplus is positive: 1150 ring dots leave 8, and the
  // first eight rows that qualify lose one each.
  int extra = -kAllRingDots;
  for (const Level& row : rows) extra += RingDots(row);
  for (Level& row : rows) {
    const auto fullest =
        std::ranges::max_element(row.Orbits, {}, [](const auto& orbit) { return orbit.Blanks.size(); });
    // A fullest orbit of fewer than three is spared, so thinning never leaves an orbit with less
    // than two dots.
    if (extra <= 0 || EKLadder::ByHand(row.Number) || kRingDots.contains(row.Number) || fullest->Blanks.size() < 3)
      continue;
    fullest->Blanks.pop_back();
    if (!fullest->BlankSizes.empty()) fullest->BlankSizes.pop_back();
    --extra;
  }
}

}  // namespace

std::vector<Level> DesignEK(const std::vector<int>& again, double forgives, SeededGenerator& random) {
  std::vector<Level> rows;
  int failed = 0;
  for (int n = 1; n <= EKLadder::kLevels; ++n) {
    const Level plan = PlannedEK(n);
    const bool redo = again.empty() || std::ranges::find(again, n) != again.end();
    rows.push_back(EKLadder::ByHand(n) || !redo ? EKLadder::For(n) : plan);
    // A row that already has orbits is finished. Run resets the row from the plan at each try, so
    // plan has to be a separate copy. A row that fails stays in the result and is only reported.
    if (!rows.back().Orbits.empty() || Designer(plan, random).Run(rows.back(), forgives)) continue;
    std::printf("%d: no row found\n", n);
    ++failed;
  }
  std::printf("%d rows without success\n", failed);
  // Only a complete new design is thinned; with a list of levels, the rows outside it must come
  // back unchanged.
  if (again.empty()) Thin_Out(rows);
  return rows;
}

}  // namespace levels
