#include "game/mechanics/gv/rules/gv_signs.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace QV::Policy {
namespace {

using Point = GVSigns::Point;
using Sign = GVSigns::Sign;

constexpr double kClear = 0.25;   // dot radii between a sign and whatever is next to it
constexpr double kFurther = 0.7;  // likewise, between a sign and its dot where there is no room so close
constexpr int kSides = 16;        // around a dot
constexpr double kStep = 0.05;    // dot radii
constexpr int kRounds = 4;        // one that moves may make room for another

Point Middle(const Sign& sign, Point from_dot) { return {sign.dot.at.x + from_dot.x, sign.dot.at.y + from_dot.y}; }

// Between a point and a box with those half sides.
double Gap(Point middle, double width, double height, Point at) {
  return std::hypot(std::max(0.0, std::abs(at.x - middle.x) - width),
                    std::max(0.0, std::abs(at.y - middle.y) - height));
}

// How much room a sign has there; below zero it lies on something.
double Room(const std::vector<Sign>& signs, std::size_t own, const std::vector<Point>& places,
            const std::vector<GVSigns::Disc>& others, GVSigns::Sides sides) {
  const Sign& sign = signs[own];
  const Point middle = Middle(sign, places[own]);
  double room =
      std::min(middle.x - sign.width - sides.left, sides.right - middle.x - sign.width) + kClear * sign.dot.radius;
  for (const auto& one : others) room = std::min(room, Gap(middle, sign.width, sign.height, one.at) - one.radius);
  for (std::size_t i = 0; i < signs.size(); ++i) {
    room = std::min(room, Gap(middle, sign.width, sign.height, signs[i].dot.at) - signs[i].dot.radius);
    if (i == own) continue;
    const Point other = Middle(signs[i], places[i]);
    room = std::min(room, std::max(std::abs(other.x - middle.x) - sign.width - signs[i].width,
                                   std::abs(other.y - middle.y) - sign.height - signs[i].height));
  }
  return room;
}

// Clear of its own dot by that many dot radii.
Point Towards(const Sign& sign, double angle, double clear) {
  const double c = std::cos(angle), s = std::sin(angle), step = kStep * sign.dot.radius;
  double away = sign.dot.radius;
  while (Gap({c * away, s * away}, sign.width, sign.height, {}) < (1 + clear) * sign.dot.radius) away += step;
  return {c * away, s * away};
}

double Behind(const Sign& sign) { return std::atan2(sign.dot.at.y - sign.target.y, sign.dot.at.x - sign.target.x); }

// As near to behind its dot as there is room, if need be a little further out; without room anywhere, on the freest
// side.
Point NearestFree(const std::vector<Sign>& signs, std::size_t own, std::vector<Point> places,
                  const std::vector<GVSigns::Disc>& others, GVSigns::Sides sides) {
  double most = -1e9;
  Point freest;
  for (const double clear : {kClear, kFurther})
    for (int i = 0; i < kSides; ++i) {
      const int side = i % 2 ? (i + 1) / 2 : -i / 2;
      places[own] = Towards(signs[own], Behind(signs[own]) + 2 * std::numbers::pi * side / kSides, clear);
      const double room = Room(signs, own, places, others, sides);
      if (room >= kClear * signs[own].dot.radius) return places[own];
      if (room > most) most = room, freest = places[own];
    }
  return freest;
}

}  // namespace

std::vector<Point> GVSigns::Place(const std::vector<Sign>& signs, const std::vector<Disc>& others, Sides sides) {
  std::vector<Point> places;
  for (const Sign& sign : signs) places.push_back({0, (sign.above ? kAway : -kAway) * sign.dot.radius});
  const auto free = [&](std::size_t i) {
    return Room(signs, i, places, others, sides) >= kClear * signs[i].dot.radius;
  };
  bool all = true;
  for (std::size_t i = 0; i < signs.size(); ++i) all = all && free(i);
  if (all) return places;
  for (std::size_t i = 0; i < signs.size(); ++i) places[i] = Towards(signs[i], Behind(signs[i]), kClear);
  for (int round = 0; round < kRounds; ++round)
    for (std::size_t i = 0; i < signs.size(); ++i)
      if (!free(i)) places[i] = NearestFree(signs, i, places, others, sides);
  return places;
}

}  // namespace QV::Policy
