/*
 * Fills the table's rows with random boards that simulated play can pass. DesignWW gathers kept
 * rows and plans, where a row without rings is one still to be designed. Share then deals out
 * traits over the whole table, so it must run before the first design and see the kept rows too.
 * For an open row a Designer draws rings, queues, speeds and ring dots in that order until a board
 * passes or the attempts run out, lowering its demands as it goes. At the end some rows are
 * mirrored to bring the clockwise count towards its target.
 */
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <numeric>
#include <set>

#include "tools/levels/features.h"
#include "tools/levels/room.h"
#include "tools/levels/ww.h"
#include "tools/levels/ww_plan.h"
#include "tools/levels/ww_room.h"

namespace levels {
namespace {

using QV::Policy::SeededGenerator;
using QV::Policy::WWDifficulty;
using QV::Policy::WWLadder;
using Level = WWLadder::Level;

constexpr int kAttempts = 3000, kEaseAfter = 60;
constexpr int kSized = 40;  // from that level on ring dots have sizes
constexpr double kFloor = 0.045;

struct Role {
  std::string_view name;
  int dots_from, dots_to, blanks_from, blanks_to, speed_from, speed_to;
  double forgives;
};
constexpr Role kRoles[] = {{"teach", 4, 10, 2, 5, 44, 58, 0.12},     {"relief", 6, 10, 3, 6, 46, 60, 0.12},
                           {"practice", 6, 10, 3, 7, 46, 68, 0.1},   {"standard", 7, 12, 3, 8, 48, 74, 0.085},
                           {"marathon", 12, 18, 2, 5, 43, 70, 0.07}, {"twist", 6, 12, 3, 9, 50, 74, 0.075},
                           {"sniper", 6, 8, 7, 12, 50, 86, 0.065},   {"breather", 5, 10, 3, 6, 45, 64, 0.11},
                           {"combo", 8, 12, 4, 9, 48, 75, 0.07},     {"preboss", 8, 14, 4, 10, 48, 75, 0.06},
                           {"boss", 10, 16, 4, 10, 46, 75, 0.05}};

const Role& RoleOf(std::string_view name) {
  // The name has to be one of the table's, for the search result is used as it is.
  return *std::find_if(std::begin(kRoles), std::end(kRoles), [=](const Role& role) { return role.name == name; });
}

// Where a board's queues stand: ring, side and direction of each.
struct Stand {
  int ring, side, lay = -1;
};
struct Layout {
  std::string_view board, kind;  // bent, straight or both; on one ring the pattern itself
  std::vector<Stand> stands;
};
const std::vector<Stand>& StandsOf(std::string_view board, std::string_view pattern) {
  static const std::vector<Layout> layouts = {
      {"stack", "bent", {{0, 0, 1}, {1, 2, 3}}},
      {"stack", "straight", {{0, 2}, {1, 0}}},
      {"stack", "both", {{0, 0, 1}, {0, 2}, {1, 2, 3}, {1, 0}}},
      {"diag", "bent", {{0, 0, 1}, {1, 2, 3}}},
      {"diag", "straight", {{0, 1}, {1, 3}}},
      {"diag", "both", {{0, 0, 1}, {0, 1}, {1, 2, 3}, {1, 3}}},
      {"pair", "bent", {{0, 3, 2}, {1, 1, 0}}},
      {"pair", "straight", {{0, 0}, {1, 2}}},
      {"pair", "both", {{0, 3, 2}, {0, 0}, {1, 1, 0}, {1, 2}}},
      {"tri", "bent", {{0, 0}, {1, 2, 1}, {2, 2, 3}}},
      {"tri", "straight", {{0, 0}, {1, 0}, {2, 0}}},
      {"tri", "both", {{0, 0}, {0, 2}, {1, 2, 1}, {1, 0}, {2, 2, 3}, {2, 0}}},
      {"vee", "bent", {{0, 2}, {1, 0, 1}, {2, 0, 3}}},
      {"vee", "straight", {{0, 2}, {1, 2}, {2, 2}}},
      {"vee", "both", {{0, 2}, {0, 0}, {1, 0, 1}, {1, 2}, {2, 0, 3}, {2, 2}}},
      {"tower", "bent", {{0, 0, 1}, {1, 2, 3}, {2, 2, 3}}},
      {"tower", "straight", {{0, 1}, {1, 1}, {2, 3}}},
      {"tower", "both", {{0, 0, 1}, {0, 1}, {1, 2, 3}, {1, 0, 1}, {2, 2, 3}, {2, 3}}},
      {"quad", "bent", {{0, 0, 1}, {1, 0, 3}, {2, 2, 1}, {3, 2, 3}}},
      {"quad", "straight", {{0, 2}, {1, 2}, {2, 0}, {3, 0}}},
      {"quad", "both", {{0, 0, 1}, {0, 2}, {1, 0, 3}, {1, 2}, {2, 2, 1}, {2, 0}, {3, 2, 3}, {3, 0}}},
      {"solo", "one", {{0, 0}}},
      {"solo", "cross", {{0, 0}, {0, 2}}},
      {"solo", "corner", {{0, 0}, {0, 1}}},
      {"solo", "three_sides", {{0, 2}, {0, 1}, {0, 3}}},
      {"solo", "four", {{0, 0}, {0, 2}, {0, 1}, {0, 3}}}};
  // On several rings the pattern only picks which stands are used: `outer` the straight ones,
  // `both` and `c_both` the two sorts together, other patterns the bent ones. Board and kind must
  // match a layout.
  const auto kind = board == "solo"                            ? pattern
                    : pattern == "outer"                       ? "straight"
                    : pattern == "both" || pattern == "c_both" ? "both"
                                                               : "bent";
  if (board == "stack_big") board = "stack";
  return std::ranges::find_if(layouts, [&](const Layout& l) { return l.board == board && l.kind == kind; })->stands;
}

// How a ring's dots stand.
enum class Spread { Single, Even, Groups };
Spread SpreadOf(const WWLadder::Ring& ring) {
  const int dots = int(ring.Blanks.size());
  if (dots < 2) return Spread::Single;
  auto angles = ring.Blanks;
  std::ranges::sort(angles);
  for (int i = 0; i < dots; ++i) {
    // The last gap runs over 360: dots at 110, 230 and 350 leave 120, 120 and 110 + 360 - 350 =
    // 120, so they are even.
    const float gap = i + 1 < dots ? angles[i + 1] - angles[i] : angles[0] + 360 - angles[i];
    if (std::abs(gap - 360.0f / dots) > 0.25f) return Spread::Groups;
  }
  return Spread::Even;
}

// What the whole table must come to, shared out among its rows before any is designed.
struct Shares {
  std::set<int> counter, own_speed, plain_size, low_is_large, middle_is_large;
  std::map<std::pair<int, int>, Spread> spread;  // by level and ring
};

struct Draft {
  Level level;
  const Shares& shares;
};

class Designer {
 public:
  Designer(const Draft& draft, SeededGenerator& random)
      : plan_(draft.level), shares_(draft.shares), role_(RoleOf(draft.level.Archetype)), random_(random) {}

  bool Run(Level& row, double goal) {
    for (int tries = 0; tries < kAttempts; ++tries) {
      // Eases by 8 percent after each 60 tries, but not below the floor: 0.05 goes to 0.046 and
      // then stays at 0.045. A goal that starts under the floor, such as 0.03, is left as it is.
      if (tries > 0 && tries % kEaseAfter == 0) goal = std::max(std::min(goal, kFloor), goal * 0.92);
      row = plan_;
      // From try 180 on this is 3 and takes one dot off the queues' total; from 240 on it is 4 and
      // takes one off the ring dots' share.
      eased_ = tries / kEaseAfter;
      // The order matters: Queue, Turn and Blanks work on the rings that Place adds, and Blanks
      // needs their radius. When Queue fails the row is only partly done, and the next try starts
      // again from the plan.
      Place(row);
      if (!Queue(row)) continue;
      Turn(row);
      for (int k = 0; k < row.RingCount(); ++k) Blanks(row, k);
      if (StandsClear(row) && PassableWW(row, goal)) return true;
    }
    return false;
  }

 private:
  int Within(int from, int to) { return from + random_.Below(std::max(1, to - from + 1)); }
  float Fine(double from, double to) { return float(Rounded(Between(from, to, random_.Unit()), 2)); }
  template <class T>
  T OneOf(std::initializer_list<T> values) {
    return *(values.begin() + random_.Below(int(values.size())));
  }
  bool In(const std::set<int>& levels) const { return levels.count(plan_.Number) > 0; }

  void Place(Level& l) {
    const auto ring = [&](double x, double y, float radius) {
      l.Rings.push_back(WWLadder::C(float(Rounded(x, 2)), float(Rounded(y, 2)), radius, 0));
    };
    if (l.Size == 1 && !In(shares_.plain_size)) l.Size = OneOf({0.9f, 1.1f, 1.2f});
    const std::string_view board = l.Board;
    if (board == "stack") {
      const float radius = Fine(1.08, 1.2);
      ring(0, 0, radius);
      ring(0, -Fine(2.8, 4.15), radius);
    } else if (board == "stack_big") {
      const float small = Fine(0.81, 1), large = Fine(1.3, 1.45);
      const bool low = In(shares_.low_is_large);
      ring(0, 0, low ? small : large);
      ring(0, -Fine(2.56, 4), low ? large : small);
    } else if (board == "pair") {
      const float radius = Fine(0.72, 0.8);
      ring(0, 0, radius);
      ring(Fine(1.94, 3.1), 0, radius);
    } else if (board == "diag") {
      const float radius = Fine(0.9, 1), a = Fine(0.63, 0.7);
      ring(-a, 0, radius);
      ring(a, -Fine(2, 2.25), radius);
    } else if (board == "tri" || board == "vee") {
      const float radius = Fine(0.72, 0.8), a = board == "tri" ? Fine(1.46, 1.64) : Fine(1.44, 1.58);
      const float b = Fine(1.95, 2.15) * (board == "tri" ? -1 : 1);
      ring(0, 0, Fine(1.03, 1.15));
      ring(-a, b, radius);
      ring(a, b, radius);
    } else if (board == "tower") {
      const float outer = Fine(0.72, 0.85), d = Fine(2.02, 3.35);
      const float middle = In(shares_.middle_is_large) ? Fine(outer + 0.04, 1) : Fine(0.76, std::max(0.76f, outer));
      ring(0, 0, outer);
      ring(0, -d, middle);
      ring(0, -2 * d, outer);
    } else if (board == "quad") {
      const float radius = Fine(0.63, 0.7), a = Fine(1.38, 1.53), b = Fine(1.76, 2.9);
      for (const auto& [x, y] : {std::pair{-a, 0.0f}, {a, 0.0f}, {-a, -b}, {a, -b}}) ring(x, y, radius);
    } else {
      ring(0, 0, OneOf({1.44f, 1.6f, 1.6f}));
    }
  }

  bool Queue(Level& l) {
    const auto& stands = StandsOf(l.Board, l.Pattern);
    const int queues = int(stands.size());
    // At least one dot a queue. The division below drops the remainder: 10 dots on four queues
    // make 2 each, 8 in all.
    const int dots = std::max(queues, Within(role_.dots_from, role_.dots_to) - eased_ / 3);
    const int each = std::max(1, dots / queues);
    std::vector<int> counts(queues, each);
    const std::string_view pattern = l.Pattern;
    const int turn = random_.Below(queues);
    if (pattern == "lopsided") {
      std::ranges::fill(counts, Within(1, 2));
      counts[turn] *= Within(3, 5);
    } else if (pattern == "uneven" || pattern == "c_uneven" || pattern == "spine") {
      // The chosen queue gets 1 to 3 more than `each` and the others vary by one, so with 2 each a
      // draw of 3 and 3 can come out; equal queues are thrown back.
      for (int& count : counts) count = std::max(1, each + Within(-1, 1));
      counts[turn] = std::max(2, each + Within(1, 3));
      if (std::ranges::min(counts) == std::ranges::max(counts)) return false;
    }
    if (l.Number == 280) {  // the longest queue of all
      std::ranges::fill(counts, 2);
      counts[turn] = 13;
    }
    for (int f = 0; f < queues; ++f)
      l.Feeds.push_back(WWLadder::Q(stands[f].ring, stands[f].side, counts[f], stands[f].lay));
    if (pattern == "relay" || pattern == "scatter" || pattern == "spine") Slots(l, pattern, turn);
    if (FeatureOf("mixed", l.Number) > 0) {
      // One queue has to differ: the last gets 1 where the others have another size, and 0.8 or
      // 1.3 where they have 1.
      const float one = OneOf({0.8f, 1.0f, 1.15f});
      for (auto& feed : l.Feeds) feed.Size = one;
      l.Feeds.back().Size = one == 1 ? OneOf({0.8f, 1.3f}) : 1;
    }
    const bool gaps = pattern == "relay" || pattern == "scatter" || pattern == "spine";
    const int most = l.Number <= 50 ? 7 : l.Number <= 100 ? 11 : l.Number <= 150 ? 10 : 13;
    // A pattern with gaps must really have them, and one without must have none. The longest queue
    // is capped by level, and the last cap just admits the 13 dots of level 280.
    return l.Volleys().Gapped() == gaps && std::ranges::max(counts) <= most;
  }

  // relay: one queue hands over to the next. spine: one full queue, the others join in now and then. scatter: chance.
  void Slots(Level& l, std::string_view pattern, int spine) {
    for (int f = 0; f < l.FeedCount(); ++f) {
      auto& feed = l.Feeds[f];
      if (pattern == "spine" && f == spine) continue;
      // A relay queue gets as many free places as dots, up to ten places in all: 3 dots get 3, and
      // 7 also get 3. Other patterns give up to 4. The loop adds one even when this is 0.
      const int free = std::clamp(10 - feed.Count, 0, pattern == "relay" ? feed.Count : 4);
      feed.Slots.assign(feed.Count, 'o');
      for (int i = 0; i < std::max(1, free); ++i) {
        // Inserting stops before the final `o`, so a queue never ends in a free place. In a relay,
        // 3 dots become `.o.o.o` in an even queue and `o.o..o` in an odd one, so the two take
        // turns until the last place.
        const int before_last = random_.Below(feed.Count + i);
        feed.Slots.insert(pattern == "relay" ? std::min(f % 2 + 2 * i, feed.Count + i - 1) : before_last, 1, '.');
      }
      while (feed.Slots.size() < 3) feed.Slots.insert(0, 1, '.');
    }
  }

  void Turn(Level& l) {
    const double speed = Within(role_.speed_from, role_.speed_to);
    const bool clockwise = random_.Below(2) > 0, counter = In(shares_.counter);
    const int other = 1 + random_.Below(std::max(1, l.RingCount() - 1));
    for (int k = 0; k < l.RingCount(); ++k) {
      auto& ring = l.Rings[k];
      ring.Clockwise = clockwise != (counter && k == other);
      ring.Speed = float(speed);
      // Ring 0 keeps the level's speed, and the others each draw a factor: 60 can become 40.2, 45,
      // 48, 75 or 79.8.
      if (In(shares_.own_speed) && k > 0) ring.Speed = float(Rounded(speed * OneOf({0.67, 0.75, 0.8, 1.25, 1.33}), 1));
      if (l.Number == 27) ring.Speed = 29.5f;
      if (l.Number == 280) ring.Speed = 112;     // far enough round, before it turns back, for a long queue
      if (l.Number == 216) ring.Speed = 125.7f;  // the slowest and the fastest of all
    }
  }

  void Blanks(Level& l, int k) {
    auto& ring = l.Rings[k];
    if (k == 0 && (l.Number == 56 || l.Number == 96)) return;  // one circle left bare
    const Spread spread = shares_.spread.at({l.Number, k});
    const int share = Within(role_.blanks_from, role_.blanks_to) - eased_ / 4;
    // Rings share the load: 8 dots stay 8 on one ring and become 6, 4 and 4 on each of two, three
    // and four rings.
    int count = spread == Spread::Single ? 1 : std::max(2, share * 3 / (2 + l.RingCount()));
    const bool wall = l.Number == 207 || l.Number == 217;  // the most dots on one ring, and on all of them
    if (wall) count = l.Number == 207 ? 16 - 8 * k : k == 0 ? 12 : 11;
    if (l.Number == 280) count = 1;
    const float one = l.Number < kSized ? 1 : OneOf({0.8f, 0.9f, 1.0f, 1.0f, 1.1f});
    const double wide = l.Number <= 50    ? 1.1
                        : l.Number <= 100 ? 1.2
                        : l.Number <= 150 ? 1.3
                        : l.Number <= 200 ? 1.4
                                          : 1.5;
    const float two = l.Number < kSized || random_.Below(3) ? one : float(wide);
    // Neighbours in a group alternate between the two sizes, so one of each gives the distance at
    // which they touch. A pulsing level takes 1.4 times that.
    const double touch = TouchDegrees(WWDifficulty::RadiusOf(l, one) + WWDifficulty::RadiusOf(l, two), ring.Radius) *
                         (l.PulseEvery > 0 ? 1.4 : 1);
    const double start = random_.Below(3600) / 10.0;
    const int in_group = wall                                 ? count
                         : count % 3 == 0 && random_.Below(2) ? 3
                                                              : 2,
              groups = std::max(1, count / in_group);
    for (int i = 0; i < (spread == Spread::Groups ? in_group * groups : count); ++i) {
      // With three pairs and a touch of 20 the dots come at 0, 22, 120, 142, 240 and 262, two
      // degrees clear within a pair, before `start` turns them.
      const double angle =
          spread == Spread::Groups ? 360.0 / groups * (i / in_group) + (touch + 2) * (i % in_group) : 360.0 / count * i;
      const double turned = Rounded(std::fmod(angle + start, 360), 1);
      // Rounding can give 360, which the clamp takes back to 359.8; a 0 becomes 0.1.
      ring.Blanks.push_back(float(std::clamp(turned, 0.1, 359.8)));
      if (l.Number >= kSized) ring.BlankSizes.push_back(i % 2 ? two : one);
    }
  }

  const Level& plan_;
  const Shares& shares_;
  const Role& role_;
  SeededGenerator& random_;
  int eased_ = 0;
};

// So many of the open ones, chosen by lot.
template <class T>
std::vector<T> Lot(std::vector<T> open, int count, SeededGenerator& random) {
  for (std::size_t i = open.size(); i > 1; --i) std::swap(open[i - 1], open[random.Below(int(i))]);
  // Asking for more than are open gives all of them, and a negative count none, as when kept rows
  // already exceed the total.
  open.resize(std::clamp(count, 0, int(open.size())));
  return open;
}

bool Tagged(const Level& l, std::string_view tag) {
  // Spaces on both sides make only whole words match: `own` is not found in `own_speed`.
  return (" " + l.Mechanics + " ").find(" " + std::string(tag) + " ") != std::string::npos;
}

Shares Share(const std::vector<Level>& rows, SeededGenerator& random) {
  Shares shares;
  // Of all rows that qualify so many must have a trait; those made by hand count.
  const auto deal = [&](std::set<int>& to, int total, auto may, auto has) {
    std::vector<int> open;
    for (const Level& l : rows) {
      if (l.Rings.empty() && may(l)) open.push_back(l.Number);
      if (!l.Rings.empty() && has(l)) --total;
    }
    for (int level : Lot(open, total, random)) to.insert(level);
  };
  const int counter[] = {15, 18, 18, 21, 23, 23}, own_speed[] = {11, 25, 24, 21, 27, 30};
  for (int band = 0; band < 6; ++band) {
    const auto in = [&](const Level& l) { return (l.Number - 1) / 50 == band; };
    const auto may = [&](const Level& l, int from) {
      return in(l) && l.Number > from && l.Board != "solo" && l.Archetype != "teach";
    };
    deal(
        shares.counter, counter[band], [&](const Level& l) { return may(l, 13); },
        [&](const Level& l) { return in(l) && Tagged(l, "counter"); });
    // Turn gives levels 27 and 216 one fixed speed on their rings, so a share dealt to them would
    // be lost.
    deal(
        shares.own_speed, own_speed[band],
        [&](const Level& l) { return may(l, 26) && l.Number != 27 && l.Number != 216; },
        [&](const Level& l) { return in(l) && Tagged(l, "own_speed"); });
  }
  deal(
      shares.plain_size, 112, [](const Level& l) { return l.Size == 1; }, [](const Level& l) { return l.Size == 1; });
  const auto on = [](std::string_view board) { return [=](const Level& l) { return l.Board == board; }; };
  const auto larger = [](int ring) {
    return [=](const Level& l) { return l.RingCount() > ring && l.Rings[ring].Radius > l.Rings[0].Radius; };
  };
  deal(shares.low_is_large, 33, on("stack_big"),
       [&](const Level& l) { return l.Board == "stack_big" && larger(1)(l); });
  deal(shares.middle_is_large, 14, on("tower"), [&](const Level& l) { return l.Board == "tower" && larger(1)(l); });

  // How many rings of the table should have evenly spread dots and how many a single one; kept
  // rings are taken off first.
  int even = 231, single = 55;
  std::vector<std::pair<int, int>> open;
  for (const Level& l : rows) {
    for (const auto& ring : l.Rings) {
      if (ring.Blanks.empty()) continue;
      even -= SpreadOf(ring) == Spread::Even;
      single -= SpreadOf(ring) == Spread::Single;
    }
    if (!l.Rings.empty()) continue;
    int rings = 0;
    for (const auto& stand : StandsOf(l.Board, l.Pattern)) rings = std::max(rings, stand.ring + 1);
    for (int k = 0; k < rings; ++k) {
      shares.spread[{l.Number, k}] = Spread::Groups;
      const bool bare = k == 0 && (l.Number == 56 || l.Number == 96);
      if (!bare && l.Number != 207 && l.Number != 217 && l.Number != 280) open.push_back({l.Number, k});
    }
  }
  const auto dealt = Lot(open, even + single, random);
  // The lot is already shuffled, so its first `single` rings get one dot and the rest are even;
  // rings not dealt stay groups.
  for (int i = 0; i < int(dealt.size()); ++i) shares.spread[dealt[i]] = i < single ? Spread::Single : Spread::Even;
  return shares;
}

// The same level with its rings turning the other way: the dots come by their queues' entry in the same order.
bool Mirror(Level& l) {
  const auto upright = [](const WWLadder::Feed& feed) { return feed.Side % 2 == 0; };
  // A queue at an odd side rules the mirror out, and the test comes before the first change, so a
  // refused level stays as it was.
  if (!std::ranges::all_of(l.Feeds, upright)) return false;
  for (auto& ring : l.Rings) {
    ring.Clockwise = !ring.Clockwise;
    // 540 keeps the difference positive: 30 becomes 510, then 150; 300 becomes 240.
    for (float& angle : ring.Blanks) angle = float(std::clamp(Rounded(std::fmod(540 - angle, 360), 1), 0.1, 359.8));
  }
  return true;
}

int Clockwise(const Level& l) { return int(std::ranges::count(l.Rings, true, &WWLadder::Ring::Clockwise)); }

}  // namespace

std::vector<Level> DesignWW(const std::vector<int>& again, double forgives, SeededGenerator& random) {
  std::vector<Level> rows;
  for (int n = 1; n <= WWLadder::kLevels; ++n) {
    const auto stands = std::ranges::find(WWLadder::Table(), n, &Level::Number);
    // An empty `again` redoes the rows not made by hand; otherwise only the named ones among them.
    // A kept row that the table lacks is planned like an open one.
    const bool keep = WWLadder::ByHand(n) || (!again.empty() && std::ranges::find(again, n) == again.end());
    rows.push_back(keep && stands != WWLadder::Table().end() ? *stands : PlannedWW(n));
  }
  const Shares shares = Share(rows, random);
  int failed = 0, clockwise = 0;
  for (Level& row : rows) {
    if (row.Rings.empty()) {
      // A separate level, since Run leaves its last failed try behind; on failure the row stays a
      // plan without rings.
      Level designed;
      // The Designer refers into the Draft made here, which lives only until this condition is
      // evaluated, so it must not be kept for later use.
      if (Designer({row, shares}, random).Run(designed, forgives > 0 ? forgives : RoleOf(row.Archetype).forgives)) {
        row = designed;
      } else {
        std::printf("%d: no row found\n", row.Number);
        ++failed;
      }
    }
    clockwise += Clockwise(row);
  }
  for (Level& row : rows) {  // in all 338 of the 700 turn clockwise
    // Mirroring swaps the two counts: one clockwise of three rings becomes two, a change of 1. It
    // is done only when it moves the total towards 338 without passing it, and Mirror stands last
    // in the test because it alters the row.
    const int change = row.RingCount() - 2 * Clockwise(row), wanted = 338 - clockwise;
    if (again.empty() && !WWLadder::ByHand(row.Number) && change * wanted > 0 && std::abs(change) <= std::abs(wanted) &&
        Mirror(row))
      clockwise += change;
  }
  std::printf("%d rows without success, %d rings turn clockwise\n", failed, clockwise);
  return rows;
}

}  // namespace levels
