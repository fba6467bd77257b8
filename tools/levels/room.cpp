#include "tools/levels/room.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "policy/rules/seeded.h"

namespace levels {
namespace {

using QV::Policy::SeededGenerator;

constexpr int kRestarts = 6;
constexpr double kMostForgiving = 0.4;

int Cell(double degrees) {
  const int cell = int(std::floor(degrees * 2)) % kCells;
  return cell < 0 ? cell + kCells : cell;
}

// A dot that has just passed the landing point was nearer to the shot a moment before.
double ApproachFactor(const Board& board) {
  const double along = board.speed * std::numbers::pi / 180 * board.radius;
  return std::hypot(1, along / board.approach);
}

class Packing {
 public:
  Packing(const Board& board, double error) : board_(board), error_(error), factor_(ApproachFactor(board)) {}

  bool Fits(SeededGenerator& random, bool in_order) {
    landed_.clear();
    int last = 0;
    for (const auto& volley : board_.volleys) {
      const int place = Choose(Free(volley), last, random, in_order);
      if (place < 0) return false;
      for (const Dot& dot : volley) landed_.push_back({dot.entry - place / 2.0, dot.landed});
      last = place;
    }
    return true;
  }

 private:
  std::vector<bool> Free(const std::vector<Dot>& volley) const {
    std::vector<bool> free = board_.reach.empty() ? std::vector<bool>(kCells, true) : board_.reach;
    for (const Dot& dot : volley) {
      for (const Obstacle& blank : board_.obstacles) Block(free, dot, blank, error_);
      for (const Obstacle& other : landed_) Block(free, dot, other, 2 * error_);
    }
    return free;
  }

  void Block(std::vector<bool>& free, const Dot& dot, const Obstacle& other, double error) const {
    const double apart = TouchDegrees(dot.radius, other.radius, board_.radius) * factor_ + error * board_.speed;
    const int first = Cell(dot.entry - other.angle - apart), count = std::min(kCells, int(std::ceil(4 * apart)) + 1);
    for (int i = 0; i < count; ++i) free[(first + i) % kCells] = false;
  }

  // Next to something already there, so that no room is wasted.
  static int Choose(const std::vector<bool>& free, int last, SeededGenerator& random, bool in_order) {
    std::vector<int> edges;
    int any = -1;
    for (int i = 0; i < kCells; ++i) {
      const int cell = (last + i) % kCells;
      if (!free[cell]) continue;
      if (any < 0) any = cell;
      if (!free[(cell + kCells - 1) % kCells] || !free[(cell + 1) % kCells]) edges.push_back(cell);
    }
    if (edges.empty()) return any;
    return edges[in_order ? 0 : random.Below(int(edges.size()))];
  }

  const Board& board_;
  double error_, factor_;
  std::vector<Obstacle> landed_;
};

bool Fits(const Board& board, double error) {
  SeededGenerator random(7);
  Packing packing(board, error);
  for (int i = 0; i < kRestarts; ++i)
    if (packing.Fits(random, i == 0)) return true;
  return false;
}

}  // namespace

double TouchDegrees(double a, double b, double ring) {
  return 2 * std::asin(std::min(1.0, (a + b) / (2 * ring))) * 180 / std::numbers::pi;
}

bool Crowded(const Board& board) {
  const auto& dots = board.obstacles;
  for (std::size_t i = 0; i < dots.size(); ++i)
    for (std::size_t j = 0; j < i; ++j) {
      const double apart = std::abs(std::remainder(dots[i].angle - dots[j].angle, 360));
      if (apart <= TouchDegrees(dots[i].radius, dots[j].radius, board.radius)) return true;
    }
  return false;
}

double Forgives(const Board& board) {
  if (Crowded(board) || !Fits(board, 0)) return -1;
  double low = 0, high = kMostForgiving;
  if (Fits(board, high)) return high;
  for (int i = 0; i < 8; ++i) {
    const double middle = (low + high) / 2;
    (Fits(board, middle) ? low : high) = middle;
  }
  return low;
}

}  // namespace levels
