#include "tests/player/packing.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "policy/rules/seeded.h"

namespace player {
namespace {

constexpr int kTries = 8, kHalvings = 7, kSettlings = 16;
constexpr double kMostSpare = 20, kWorthATurn = 1.1;
constexpr double kHair = 1e-7;

double Turned(double degrees) { return degrees - 360 * std::floor(degrees / 360); }

// Turns of the ring at which a volley would touch something.
class Blocked {
 public:
  void Clear() { spans_.clear(); }
  void Add(double middle, double below, double above) {
    const double from = Turned(middle - below), to = from + below + above;
    spans_.push_back({from, std::min(to, 360.0)});
    if (to > 360) spans_.push_back({0, to - 360});
  }
  // What is left between them; the last may go on beyond the full turn into the first.
  const std::vector<Span>& Gaps() {
    gaps_.clear();
    std::ranges::sort(spans_, {}, &Span::from);
    double end = 0;
    for (const Span& span : spans_) {
      if (span.from > end + kHair) gaps_.push_back({end, span.from});
      end = std::max(end, span.to);
    }
    if (end < 360 - kHair) gaps_.push_back({end, 360});
    if (gaps_.size() > 1 && gaps_.front().from == 0 && gaps_.back().to == 360) {
      gaps_.back().to += gaps_.front().to;
      gaps_.erase(gaps_.begin());
    }
    return gaps_;
  }

 private:
  std::vector<Span> spans_, gaps_;
};

enum class Order { Rising, Falling, Any };

class Packing {
 public:
  explicit Packing(const Room& room) : room_(room) {}

  // False: no room for all, each missing its place by so much.
  bool Fits(double spare, Order order, QV::Policy::SeededGenerator& random) {
    turns_.clear();
    double last = order == Order::Falling ? 360 : 0;
    for (const Volley& volley : room_.volleys) {
      const auto& gaps = FreeFor(volley, turns_.size(), spare, 2 * spare);
      if (gaps.empty()) return false;
      last = order == Order::Rising ? Next(gaps, last) : order == Order::Falling ? Last(gaps, last) : Any(gaps, random);
      turns_.push_back(last);
    }
    return true;
  }

  // Every volley moves to the middle of what its neighbours leave it.
  void Settle() {
    for (int i = 0; i < kSettlings; ++i)
      for (std::size_t own = 0; own < turns_.size(); ++own) {
        const Span span = Around(own, own, 0);
        if (span.to - span.from < 360 - kHair) turns_[own] = (span.from + span.to) / 2;
      }
  }

  Plan Result(double spare) {
    Plan plan{spare, {}};
    for (std::size_t own = 0; own < turns_.size(); ++own) plan.places.push_back({turns_[own], Around(own, 0, spare)});
    return plan;
  }

 private:
  // `apart` is kept from bodies, `between` from other volleys: those before `own` have landed, the others will later.
  const std::vector<Span>& FreeFor(const Volley& volley, std::size_t own, double apart, double between,
                                   std::size_t skipped = SIZE_MAX) {
    blocked_.Clear();
    if (room_.reach) {
      const double half = 180 - (room_.reach->to - room_.reach->from) / 2;
      blocked_.Add(room_.reach->to + half, half, half);
    }
    for (const Shot& shot : volley) {
      for (const Body& body : room_.bodies) Block(shot.entry - body.at, shot.radius + body.radius, apart, false);
      for (std::size_t i = 0; i < turns_.size(); ++i)
        for (const Shot& other : room_.volleys[i])
          if (i != skipped)
            Block(shot.entry - other.entry + turns_[i], std::max(shot.radius, shot.landed) + other.landed, between,
                  i >= own);
    }
    return blocked_.Gaps();
  }

  void Block(double middle, double radii, double more, bool lands_later) {
    const double apart = TouchDegrees(radii, room_.ring), passed = apart * room_.stretch;
    double below = room_.sense > 0 ? apart : passed, above = room_.sense < 0 ? apart : passed;
    if (lands_later) std::swap(below, above);
    blocked_.Add(middle, below + more, above + more);
  }

  Span Around(std::size_t own, std::size_t landed, double spare) {
    const double turn = turns_[own];
    for (const Span& gap : FreeFor(room_.volleys[own], landed, 0, spare, own))
      for (const double shift : {0.0, 360.0, -360.0})
        if (turn + shift >= gap.from - kHair * 10 && turn + shift <= gap.to + kHair * 10)
          return {gap.from - shift, gap.to - shift};
    return {turn, turn};
  }

  // The next edge after the last one, so that no room is wasted.
  static double Next(const std::vector<Span>& gaps, double last) {
    for (const Span& gap : gaps)
      if (gap.from >= last - kHair) return gap.from;
    return gaps.front().from;
  }
  static double Last(const std::vector<Span>& gaps, double last) {
    for (auto gap = gaps.rbegin(); gap != gaps.rend(); ++gap)
      if (gap->to <= last + kHair) return gap->to;
    return gaps.back().to;
  }
  static double Any(const std::vector<Span>& gaps, QV::Policy::SeededGenerator& random) {
    const Span& gap = gaps[random.Below(static_cast<int>(gaps.size()))];
    return random.Below(2) ? gap.from : gap.to;
  }

  const Room& room_;
  Blocked blocked_;
  std::vector<double> turns_;
};

// Dots that are alike and fall one by one pack best in order; others are tried in several ways.
bool Alike(const std::vector<Volley>& volleys) {
  return std::ranges::all_of(
      volleys, [&](const Volley& volley) { return volley.size() == 1 && volley[0].radius == volleys[0][0].radius; });
}

struct Ways {
  std::vector<Order> orders;
  bool Fit(Packing& packing, double spare) const {
    QV::Policy::SeededGenerator random(7);
    return std::ranges::any_of(orders, [&](Order order) { return packing.Fits(spare, order, random); });
  }
};

// The most by which every shot may miss its place.
double MostSpare(Packing& packing, const Ways& ways) {
  if (ways.Fit(packing, kMostSpare)) return kMostSpare;
  double low = 0, high = kMostSpare;
  for (int i = 0; i < kHalvings; ++i) {
    const double middle = (low + high) / 2;
    (ways.Fit(packing, middle) ? low : high) = middle;
  }
  return low;
}

}  // namespace

double TouchDegrees(double radii, double ring) {
  return 2 * std::asin(std::min(1.0, radii / (2 * ring))) * 180 / std::numbers::pi;
}

Plan FindRoom(const Room& asked) {
  Room room = asked;
  Packing packing(room);
  // In the order in which they come by it goes quickest; the other way takes a turn for each, but less room.
  const Order forth = room.sense < 0 ? Order::Falling : Order::Rising;
  const Order back = room.sense < 0 ? Order::Rising : Order::Falling;
  Ways ways{{forth}}, slow{{back}};
  if (!Alike(room.volleys) || room.reach) ways.orders.insert(ways.orders.end(), kTries, Order::Any);
  while (!room.volleys.empty() && !ways.Fit(packing, 0) && !slow.Fit(packing, 0)) room.volleys.pop_back();
  if (room.volleys.empty()) return {};
  double spare = MostSpare(packing, ways);
  if (spare < room.enough)
    if (const double more = MostSpare(packing, slow); more > spare * kWorthATurn) spare = more, ways = slow;
  ways.Fit(packing, spare);
  packing.Settle();
  return packing.Result(spare);
}

}  // namespace player
