/*
 * Searches forwards for tap times that carry a GearFlight up a board. From each state kept so far
 * it tries waiting and tapping, drops what ends the flight, merges states that are nearly equal
 * and goes on with the highest. Each state knows its predecessor, so the first one to reach the
 * goal is traced back into a list of tap times.
 */
#pragma once
#include <algorithm>
#include <cmath>
#include <functional>
#include <set>
#include <tuple>
#include <vector>

#include "game/mechanics/gear/rules/gear_flight.h"

namespace player {

using QV::Policy::GearBoard, QV::Policy::GearFlight, QV::Policy::GearLadder;

struct ClimbWish {
  int past = 1000;      // a part to pass, unless the top gear comes first
  double seconds = 60;  // within so many
  double slip = 0;      // every tap may come so much too early or too late
  std::function<bool(int part, int item)> knows = [](int, int) { return true; };  // what it avoids

  // Falling ends a flight in any case, but a hit on an item that knows() denies does not, so a
  // plan may lead right through it.
  bool Ends(const GearFlight& flight, GearFlight::Event event) const {
    return event == GearFlight::Event::Fell ||
           (event == GearFlight::Event::Hit && knows(flight.HitPart, flight.HitItem));
  }
};

struct ClimbWay {
  bool found = false;
  std::vector<double> taps;  // their times
};

// The way up of someone who may tap or not fifteen times a second and knows what will come.
inline ClimbWay Climb(const GearBoard& board, const GearFlight& from, double start = 0, const ClimbWish& wish = {}) {
  constexpr int kSteps = 40, kKept = 400;
  constexpr double kStep = 1.0 / 600, kMoment = kSteps * kStep;
  struct Here {
    GearFlight flight;
    int before = -1;
    bool tapped = false;
  };
  std::vector<std::vector<Here>> moments{{{from}}};
  const auto survives = [&](GearFlight& flight, double now, double until) {
    // The half step absorbs rounding: one moment takes exactly 40 steps, a slip of 0.034 s takes
    // 20. A riding flight is not stepped at all.
    for (int step = 0; now + (step + 0.5) * kStep < until && !flight.Riding; ++step) {
      const auto event = flight.Step(board, now + step * kStep, kStep);
      if (wish.Ends(flight, event)) return false;
    }
    return true;
  };
  const auto taps = [&](GearFlight& flight, double now) {
    // Copied before the tap, because the late case has to fly on untapped until the slip is over.
    GearFlight late = flight;
    flight.Tap(board, now);
    if (wish.slip == 0) return true;
    GearFlight early = flight;  // as if all else came later
    if (!survives(early, now + wish.slip, now + wish.slip + kMoment)) return false;
    if (!survives(late, now, now + wish.slip)) return false;
    late.Tap(board, now + wish.slip);
    return survives(late, now + wish.slip, now + wish.slip + kMoment);
  };
  while (static_cast<double>(moments.size()) * kMoment < wish.seconds) {
    const double now = start + static_cast<double>(moments.size() - 1) * kMoment;
    std::vector<Here> next;
    std::set<std::tuple<int, int, long, long, long>> seen;  // places that are as good as one another
    for (int i = 0; i < static_cast<int>(moments.back().size()); ++i)
      for (const bool tap : {false, true}) {
        GearFlight flight = moments.back()[i].flight;
        if ((tap && !taps(flight, now)) || !survives(flight, now, now + kMoment)) continue;
        const long along = flight.Riding ? std::lround(flight.Offset / 10) : std::lround(flight.VY);
        // Only survivors claim a place, and the first one keeps it: a Y of 3.42 and one of 3.44
        // both give 34. Waiting is tried before tapping, so a tap that changes next to nothing is
        // dropped.
        if (seen.insert({flight.Riding ? flight.Gear : -1, flight.Mark, along, std::lround(flight.Y * 10),
                         std::lround(flight.X * 4)})
                .second)
          next.push_back({flight, i, tap});
      }
    if (next.size() > kKept) {
      const auto height = [&](const Here& here) { return here.flight.Position(board, now).y; };
      // Puts the 400 highest in front, in no order. Their before stays right, as it points into
      // the previous moment, which is settled.
      std::ranges::nth_element(next, next.begin() + kKept, std::greater<>(), height);
      next.resize(kKept);
    }
    if (next.empty()) return {};
    moments.push_back(std::move(next));
    for (int here = 0; here < static_cast<int>(moments.back().size()); ++here) {
      const GearFlight& flight = moments.back()[here].flight;
      if (!(flight.Riding && flight.Gear == board.Last()) && flight.Highest < wish.past) continue;
      ClimbWay way{true, {}};
      // A tap falls at the start of the moment that leads to its state: one stored in moments[4]
      // was made at start + 3/15 s.
      for (int i = static_cast<int>(moments.size()) - 1, at = here; i > 0; at = moments[i--][at].before)
        if (moments[i][at].tapped) way.taps.push_back(start + (i - 1) * kMoment);
      std::ranges::reverse(way.taps);
      return way;
    }
  }
  return {};
}

inline ClimbWay Climb(const GearLadder::Level& level, const ClimbWish& wish = {}) {
  return Climb(GearBoard(level), GearFlight::Begin(level), 0, wish);
}

}  // namespace player
