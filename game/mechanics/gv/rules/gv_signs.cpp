#include "game/mechanics/gv/rules/gv_signs.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace QV::Policy {
namespace {

using Point = GVSigns::Point;
using Sign = GVSigns::Sign;

constexpr double kClear = 0.25;  // dot radii between a sign and whatever is next to it
constexpr int kSides = 16;       // around a dot
constexpr double kStep = 0.05;   // dot radii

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

Point Towards(const Sign& sign, double angle) {
  const double c = std::cos(angle), s = std::sin(angle), step = kStep * sign.dot.radius;
  double away = sign.dot.radius;
  while (Gap({c * away, s * away}, sign.width, sign.height, {}) < (1 + kClear) * sign.dot.radius) away += step;
  return {c * away, s * away};
}

double Behind(const Sign& sign) { return std::atan2(sign.dot.at.y - sign.target.y, sign.dot.at.x - sign.target.x); }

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
  for (std::size_t i = 0; i < signs.size(); ++i) places[i] = Towards(signs[i], Behind(signs[i]));
  for (std::size_t i = 0; i < signs.size(); ++i) {
    if (free(i)) continue;
    double most = -1e9;
    Point freest;
    for (int side = 0; side < kSides; ++side) {
      places[i] = Towards(signs[i], Behind(signs[i]) + 2 * std::numbers::pi * side / kSides);
      const double room = Room(signs, i, places, others, sides);
      if (room > most) most = room, freest = places[i];
    }
    places[i] = freest;
  }
  return places;
}

}  // namespace QV::Policy
