#include "game/rules/playable.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

#include "game/rules/dot_size.h"

namespace QV::Policy {
namespace {

constexpr double kDot = kDotRadius / 10;         // its radius
constexpr double kNextShot = 0.475;              // how far below the ring the next one waits
constexpr double kSlowest = 1, kFastest = 1000;  // degrees a second, whatever the level does to its speed
constexpr double kQuickestTap = 0.2;             // seconds

struct Bound {
  const char* name;
  float ClassicLevel::*value;
  float from, to;
};
constexpr Bound kBounds[] = {{"currentSpeed", &ClassicLevel::currentSpeed, 0, 600},
                             {"diviThru", &ClassicLevel::diviThru, 0, 60},
                             {"speedVary", &ClassicLevel::speedVary, 0, 20},
                             {"slowDownRatio", &ClassicLevel::slowDownRatio, 0, 20},
                             {"moveInTime", &ClassicLevel::moveInTime, 0, 5},
                             {"moveInTime2", &ClassicLevel::moveInTime2, 0, 5},
                             {"dot_queue_y_pos_change", &ClassicLevel::dot_queue_y_pos_change, 0, 5},
                             {"tapAndHoldForSpeed_move_time", &ClassicLevel::tapAndHoldForSpeed_move_time, 0.001f, 1},
                             {"enlargeScaleOnEntry", &ClassicLevel::enlargeScaleOnEntry, 0, 3}};

struct Sizes {
  double largest = kDot, usual = kDot;
};
Sizes Shots(const ClassicLevel& level) {
  const double swell = level.expandNorms ? kSwollenDot : 1;
  double largest = 0, sum = 0;
  for (std::size_t i = 0; i < static_cast<std::size_t>(level.totalDots); ++i) {
    const bool own = level.controlled_dot_sizes && i < level.dot_size_array.size();
    const double radius = kDot * swell * (own ? level.dot_size_array[i] : 1);
    largest = std::max(largest, radius);
    sum += radius;
  }
  return {largest, sum / level.totalDots};
}

double Blank(const ClassicLevel& level) { return kDot * (level.expandBlanks ? kSwollenBlank : 1); }

// Degrees between two dots on the ring that just touch.
double Apart(const ClassicLevel& level, double a, double b) {
  const double ring = level.dynamic_radius ? std::min(level.radius_start, level.radius_end) : level.radius;
  return 2 * std::asin(std::min((a + b) / (2 * ring), 1.0)) * 180 / std::numbers::pi;
}

// How many dots find a place between the blanks; -1 when those touch already.
int Places(const ClassicLevel& level, double dot) {
  const double own = Apart(level, dot, dot), blank = Blank(level);
  if (level.blankDots == 0) return static_cast<int>(360 / own);
  std::vector<double> at;
  for (int i = 0; i < level.blankDots; ++i) {
    const double degrees = level.BlankDegrees(i, level.diviThru + static_cast<float>(level.blankDots));
    at.push_back(degrees - 360 * std::floor(degrees / 360));
  }
  std::ranges::sort(at);
  at.push_back(at.front() + 360);
  int places = 0;
  for (std::size_t i = 1; i < at.size(); ++i) {
    const double gap = at[i] - at[i - 1], room = gap - 2 * Apart(level, blank, dot);
    if (gap < Apart(level, blank, blank)) return -1;
    if (room >= 0) places += 1 + static_cast<int>(room / own);
  }
  return places;
}

// What a speed is multiplied with, or divided by.
double Factor(bool on, float ratio) { return on && ratio > 0 ? std::max<double>(ratio, 1 / ratio) : 1; }

std::string WrongSpeed(const ClassicLevel& level, double dot) {
  const double factor = Factor(true, level.speedVary) * Factor(level.slowTimeTap, level.slowDownRatio);
  if (level.currentSpeed * factor > kFastest) return "too fast";
  if (level.outMode || level.totalDots == 1) return "";
  if (level.currentSpeed < kSlowest * factor) return "too slow";
  const double arc =
      level.alternateDirection ? level.currentSpeed * factor * ClassicLevel::AlternationSeconds(level.alterVary) : 360;
  return arc < (level.totalDots - 1) * Apart(level, dot, dot) ? "too little of the ring comes by" : "";
}

}  // namespace

std::string Unplayable(const ClassicLevel& level) {
  for (const Bound& bound : kBounds)
    if (!(level.*bound.value >= bound.from && level.*bound.value <= bound.to))
      return std::string(bound.name) + " out of range";
  const auto within = [](float from, float to) { return [=](float value) { return value >= from && value <= to; }; };
  if (!std::ranges::all_of(level.dot_size_array, within(0.1f, 3))) return "dot_size_array out of range";
  if (!std::ranges::all_of(level.dot_position_array, within(-360, 360))) return "dot_position_array out of range";

  const auto [largest, usual] = Shots(level);
  const double landed = usual * (level.enlargeOnEntry ? std::max(level.enlargeScaleOnEntry, 1.0f) : 1);
  const int places = Places(level, landed);
  if (places < 0) return "the ring's dots touch";
  if (places < level.totalDots * (level.addNewBlankOnTop ? 2 : 1) - level.addNewBlankOnTop) return "too many dots";
  if (!level.outMode && (level.dot_queue_y_pos_change < 2 * largest || largest + Blank(level) > kNextShot))
    return "the queue's dots touch";
  if (level.timeLimit && level.countdown < kQuickestTap * level.totalDots) return "too little time";
  return WrongSpeed(level, landed);
}

}  // namespace QV::Policy
