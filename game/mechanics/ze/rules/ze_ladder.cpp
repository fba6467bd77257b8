#include "game/mechanics/ze/rules/ze_ladder.h"

#include <algorithm>
#include <cmath>

namespace QV::Policy {
namespace {

using Chamber = ZELadder::Chamber;
using Stop = ZELadder::Stop;
using Rotor = ZELadder::Rotor;
using Spokes = ZELadder::Spokes;

constexpr float kWay = 1.5f;                     // of the way from the middle
constexpr float kFromFloor = 0.3f;               // of a chamber's first and last stop
constexpr float kAround = 0.35f;                 // between spokes and wall
constexpr float kFixed = 1.35f;                  // reach of the first levels' rotors
constexpr float kRoom = 1.2f, kCorridor = 0.8f;  // of the start and the end; of what joins them, as wide as high

Stop S(float x, float y) { return {.X = x, .Y = y}; }
Stop Board(float x, float y, float ride) { return {.X = x, .Y = y, .Ride = ride}; }
Stop T(float x, float y) { return {.X = x, .Y = y, .Through = true}; }

Rotor Rot(float x, float y, float radius, float speed, bool cw, Spokes spokes) {
  return {.X = x, .Y = y, .Radius = radius, .Speed = speed, .Clockwise = cw, .Spokes = std::move(spokes)};
}

struct Sizes {  // of a chamber with one rotor, or two of them one above the other
  explicit Sizes(float r) : hub(r + kAround), reach(0.8f * r), upper(hub + 2 * r + 0.45f) {}
  float hub, reach, upper;
  float low() const { return hub - reach; }
  float high() const { return hub + reach; }
  float between() const { return (hub + upper) / 2; }
  float top() const { return upper + reach; }
  float height() const { return 2 * hub; }
  float height_of_two() const { return upper + hub; }
};

Chamber Make(std::string_view kind, float height, std::vector<Rotor> rotors, std::vector<Stop> path) {
  Chamber c{.Height = height, .Rotors = std::move(rotors), .Path = std::move(path), .Kind = std::string(kind)};
  c.EntryX = c.Path.front().X;
  c.ExitX = c.Path.back().X;
  return c;
}

template <class Change>
Chamber With(Chamber c, Change&& change) {
  for (std::size_t i = 0; i < c.Rotors.size(); ++i) change(c.Rotors[i], i);
  return c;
}

Chamber Timed(Chamber c, float run, float pause, bool even_swing, bool odd_swing) {
  return With(std::move(c), [&](Rotor& rotor, std::size_t i) {
    rotor.Run = run;
    rotor.Pause = pause;
    rotor.Swing = i % 2 ? odd_swing : even_swing;
    rotor.Surge = 0;
  });
}

}  // namespace

Chamber ZELadder::One(int side, float speed, bool cw, bool mid, Spokes spokes) {
  return OneR(kFixed, side, speed, cw, mid, std::move(spokes));
}

Chamber ZELadder::OneR(float r, int side, float speed, bool cw, bool mid, Spokes spokes) {
  const Sizes at(r);
  const float s = static_cast<float>(side) * kWay;
  std::vector<Stop> path{S(s, kFromFloor)};
  if (mid) path.push_back(S(s, at.hub));
  path.push_back(S(s, at.height() - kFromFloor));
  return Make("one", at.height(), {Rot(0, at.hub, r, speed, cw, std::move(spokes))}, std::move(path));
}

Chamber ZELadder::Rail(int from, float ride, float speed, bool cw, Spokes spokes) {
  return RailR(kFixed, from, ride, speed, cw, std::move(spokes));
}

Chamber ZELadder::RailR(float r, int from, float ride, float speed, bool cw, Spokes spokes) {
  const Sizes at(r);
  const float s = static_cast<float>(from) * kWay, top = at.height() - kFromFloor;
  return Make("rail", at.height(), {Rot(0, at.hub, r, speed, cw, std::move(spokes))},
              {Board(s, kFromFloor, ride), T(s, top), S(-s, top)});
}

Chamber ZELadder::Over(float r, int from, float speed, bool cw, Spokes spokes) {
  const Sizes at(r);
  const float s = static_cast<float>(from) * kWay;
  return Make("over", at.height(), {Rot(0, at.hub, r, speed, cw, std::move(spokes))},
              {S(s, kFromFloor), S(s, at.high()), S(0, at.high()), S(-s, at.high())});
}

Chamber ZELadder::Weave(float r, int side, float speed, bool cw, Spokes spokes) {
  const Sizes at(r);
  const float s = static_cast<float>(side) * kWay;
  return Make("weave", at.height(), {Rot(0, at.hub, r, speed, cw, std::move(spokes))},
              {S(s, at.low()), S(-s, at.low()), S(-s, at.high()), S(s, at.high())});
}

Chamber ZELadder::Snake(float r, int side, float ride, float speed, bool cw, Spokes spokes) {
  const Sizes at(r);
  const float s = static_cast<float>(side) * kWay;
  return Make(
      "snake", at.height(), {Rot(0, at.hub, r, speed, cw, std::move(spokes))},
      {Board(s, at.low(), ride), T(-s, at.low()), T(-s, at.high()), T(s, at.high()), S(s, at.height() - kFromFloor)});
}

Chamber ZELadder::Two(int from, float speedA, bool cwA, Spokes a, float speedB, bool cwB, Spokes b) {
  return TwoR(1, from, speedA, cwA, std::move(a), speedB, cwB, std::move(b));
}

// The hubs stand beside one another's way, so far apart that the player fits between the spokes' circles.
Chamber ZELadder::TwoR(float r, int from, float speedA, bool cwA, Spokes a, float speedB, bool cwB, Spokes b) {
  constexpr float kAside = 0.6f, kLeast = 2.2f;
  const float s = static_cast<float>(from) * kWay, aside = static_cast<float>(from) * kAside, low = r + 0.4f;
  const float apart = 2 * r + 0.42f, rise = std::max(kLeast, std::sqrt(apart * apart - 4 * kAside * kAside));
  const float between = low + rise / 2, top = low + rise + r + 0.1f;
  return Make("two", top + kFromFloor,
              {Rot(-aside, low, r, speedA, cwA, std::move(a)), Rot(aside, low + rise, r, speedB, cwB, std::move(b))},
              {S(s, kFromFloor), S(s, between), S(-s, between), S(-s, top)});
}

Chamber ZELadder::Slalom(float r, int side, float speedA, bool cwA, Spokes a, float speedB, bool cwB, Spokes b) {
  const Sizes at(r);
  const float s = static_cast<float>(side) * kWay;
  return Make(
      "slalom", at.height_of_two(),
      {Rot(0, at.hub, r, speedA, cwA, std::move(a)), Rot(0, at.upper, r, speedB, cwB, std::move(b))},
      {S(s, at.low()), S(-s, at.low()), S(-s, at.between()), S(s, at.between()), S(s, at.top()), S(-s, at.top())});
}

Chamber ZELadder::Gauntlet(float r, int side, float ride, float speedA, bool cwA, Spokes a, float speedB, bool cwB,
                           Spokes b) {
  const Sizes at(r);
  const float s = static_cast<float>(side) * kWay;
  return Make("gauntlet", at.height_of_two(),
              {Rot(0, at.hub, r, speedA, cwA, std::move(a)), Rot(0, at.upper, r, speedB, cwB, std::move(b))},
              {Board(s, kFromFloor, ride), S(s, at.height_of_two() - kFromFloor)});
}

Chamber ZELadder::Twin(float r, int side, float ride, float speedA, bool cwA, Spokes a, float speedB, bool cwB,
                       Spokes b) {
  const Sizes at(r);
  const float s = static_cast<float>(side) * kWay;
  return Make("twin", at.height_of_two(),
              {Rot(0, at.hub, r, speedA, cwA, std::move(a)), Rot(0, at.upper, r, speedB, cwB, std::move(b))},
              {Board(s, at.low(), ride), T(-s, at.low()), T(-s, at.between()), T(s, at.between()), T(s, at.top()),
               S(-s, at.top())});
}

Chamber ZELadder::Halting(Chamber c, float run, float pause) { return Timed(std::move(c), run, pause, false, false); }
Chamber ZELadder::Swinging(Chamber c, float run, float pause) { return Timed(std::move(c), run, pause, true, true); }
Chamber ZELadder::Stepped(Chamber c, float run, float pause) {
  c.Kind += "+step";
  return Timed(std::move(c), run, pause, false, true);
}
Chamber ZELadder::Surging(Chamber c, float amount, float period) {
  return With(std::move(c), [&](Rotor& rotor, std::size_t) {
    rotor.Run = rotor.Pause = 0;
    rotor.Swing = false;
    rotor.Surge = amount;
    rotor.SurgeP = period;
  });
}

ZELadder::Level ZELadder::Build(int n, std::string_view arch, std::span<const Chamber> chambers, std::string_view card,
                                std::string_view teaches) {
  Level l;
  l.Number = n;
  l.Archetype = arch;
  l.Card = card;
  l.Teaches = teaches;
  l.CardIsMilestone = !card.empty() && n != 1 && teaches.empty();
  float y = 0, x = chambers.empty() ? 0 : chambers.front().EntryX;
  const auto add = [&](float width, float height) {  // a room on the way, with a stop in its middle
    l.Rooms.push_back({x - width / 2, y, x + width / 2, y + height});
    l.Stops.push_back(S(x, y + height / 2));
    y += height;
  };
  add(kRoom, kRoom);
  for (const Chamber& c : chambers) {
    x = c.EntryX;
    add(kCorridor, kCorridor);
    l.Rooms.push_back({-c.HalfWidth, y, c.HalfWidth, y + c.Height});
    for (Rotor rotor : c.Rotors) {
      rotor.Y += y;
      l.Rotors.push_back(std::move(rotor));
    }
    for (Stop stop : c.Path) {
      stop.Y += y;
      l.Stops.push_back(stop);
    }
    l.Kinds.push_back(c.Kind.empty() ? "?" : c.Kind);
    y += c.Height;
    x = c.ExitX;
  }
  add(kCorridor, kCorridor);
  add(kRoom, kRoom);
  return l;
}

int ZELadder::Level::Moves() const { return MovesFrom(0); }

int ZELadder::Level::MovesFrom(int stop) const {
  return static_cast<int>(
      std::count_if(Stops.begin() + stop + 1, Stops.end(), [](const Stop& s) { return !s.Through; }));
}

WWLadder::Level ZELadder::Level::Ww() const {
  WWLadder::Level level;
  static_cast<LevelRow&>(level) = *this;
  level.Board = level.Pattern = "maze";
  for (const Rotor& r : Rotors) level.Rings.push_back(WWLadder::C(r.X, r.Y, r.Radius, r.Speed, r.Clockwise, r.Spokes));
  return level;
}

}  // namespace QV::Policy
