#include "tests/player/packing.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "policy/rules/seeded.h"

namespace player {
namespace {

constexpr int kTries = 8, kHalvings = 7, kSettlings = 16;
constexpr double kMostSpare = 20;
constexpr double kHair = 1e-7;

double Turned(double degrees) { return degrees - 360 * std::floor(degrees / 360); }

// Turns of the ring at which a volley would touch something.
class Blocked {
 public:
  void Clear() { spans_.clear(); }
  void Add(double middle, double half) {
    const double from = Turned(middle - half), to = from + 2 * half;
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

class Packing {
 public:
  explicit Packing(const Room& room) : room_(room) {}

  // False: no room for all, each missing its place by so much.
  bool Fits(double spare, QV::Policy::SeededGenerator& random, bool in_order) {
    turns_.clear();
    double last = 0;
    for (const Volley& volley : room_.volleys) {
      const auto& gaps = FreeFor(volley, turns_.size(), spare, 2 * spare);
      if (gaps.empty()) return false;
      last = in_order ? Next(gaps, last) : Any(gaps, random);
      turns_.push_back(last);
    }
    return true;
  }

  // Every volley moves to the middle of what its neighbours leave it.
  void Settle() {
    for (int i = 0; i < kSettlings; ++i)
      for (std::size_t own = 0; own < turns_.size(); ++own) {
        const Span span = Around(own, 0);
        if (span.to - span.from < 360 - kHair) turns_[own] = (span.from + span.to) / 2;
      }
  }

  Plan Result(double spare) {
    Plan plan{spare, {}};
    for (std::size_t own = 0; own < turns_.size(); ++own) plan.places.push_back({turns_[own], Around(own, spare)});
    return plan;
  }

 private:
  // `apart` is kept from bodies, `between` from other volleys of the first `count`, except the own one.
  const std::vector<Span>& FreeFor(const Volley& volley, std::size_t count, double apart, double between,
                                   std::size_t own = SIZE_MAX) {
    blocked_.Clear();
    if (room_.reach)
      blocked_.Add((room_.reach->from + room_.reach->to) / 2 + 180, 180 - (room_.reach->to - room_.reach->from) / 2);
    for (const Shot& shot : volley) {
      for (const Body& body : room_.bodies) blocked_.Add(shot.entry - body.at, Apart(shot.radius, body.radius) + apart);
      for (std::size_t i = 0; i < count; ++i)
        for (const Shot& other : room_.volleys[i])
          if (i != own)
            blocked_.Add(shot.entry - other.entry + turns_[i],
                         Apart(std::max(shot.radius, shot.landed), other.landed) + between);
    }
    return blocked_.Gaps();
  }

  double Apart(double a, double b) const { return TouchDegrees(a, b, room_.ring) * room_.stretch; }

  Span Around(std::size_t own, double spare) {
    const double turn = turns_[own];
    for (const Span& gap : FreeFor(room_.volleys[own], turns_.size(), 0, spare, own))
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

bool Fits(Packing& packing, double spare, int tries) {
  QV::Policy::SeededGenerator random(7);
  for (int i = 0; i < tries; ++i)
    if (packing.Fits(spare, random, i == 0)) return true;
  return false;
}

}  // namespace

double TouchDegrees(double a, double b, double ring) {
  return 2 * std::asin(std::min(1.0, (a + b) / (2 * ring))) * 180 / std::numbers::pi;
}

Plan FindRoom(const Room& asked) {
  Room room = asked;
  const int tries = Alike(room.volleys) && !room.reach ? 1 : kTries;
  Packing packing(room);
  while (!room.volleys.empty() && !Fits(packing, 0, tries)) room.volleys.pop_back();
  if (room.volleys.empty()) return {};
  double low = 0, high = kMostSpare;
  if (Fits(packing, high, tries)) low = high;
  for (int i = 0; i < kHalvings && low < high; ++i) {
    const double middle = (low + high) / 2;
    (Fits(packing, middle, tries) ? low : high) = middle;
  }
  Fits(packing, low, tries);
  packing.Settle();
  return packing.Result(low);
}

}  // namespace player
