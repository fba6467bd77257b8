#pragma once
#include <vector>

namespace levels {

// One ring as the packer sees it. Angles in degrees, lengths in world units, times in seconds.
struct Dot {
  double entry = 270;  // where it meets the ring
  double radius = 0.1495;
  double landed = 0.1495;  // its radius once it sits on the ring
};
struct Obstacle {
  double angle = 0, radius = 0.1495;
};
struct Board {
  double radius = 2;
  double speed = 60;       // of the ring when the player taps
  double approach = 4.75;  // of a shot just before it lands
  std::vector<Obstacle> obstacles;
  std::vector<std::vector<Dot>> volleys;  // dots of one tap land together
  std::vector<bool> reach;                // ring orientations, in half degrees, that ever come by; empty: all
};

constexpr int kCells = 720;

double TouchDegrees(double radius_a, double radius_b, double ring_radius);
// Obstacles that touch each other fail the level before the first tap.
bool Crowded(const Board& board);
// How early or late every tap may come, in seconds, while all dots still find room; negative: they never do.
double Forgives(const Board& board);

}  // namespace levels
