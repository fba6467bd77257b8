#pragma once
#include <vector>

#include "game/rules/course.h"

namespace QV::Policy {

// For the player in code, dots that are shot at turning rings and must not touch. Degrees, seconds, world units.
struct RingBoard {
  struct Body {
    double angle = 0, radius = 0;
  };
  struct Ring {
    Course course;
    double radius = 2;
    std::vector<Body> bodies;
  };
  struct Shot {
    int ring = 0;
    double entry = 270;             // the angle at which it meets the ring
    double start = 2.475;           // from the ring's centre
    double radius = 0, landed = 0;  // on its way, and once it sits there
  };
  using Volley = std::vector<Shot>;  // the dots of one tap land together

  std::vector<Ring> rings;
  std::vector<Volley> next;  // for each choice
  double flight = 0.1;
};

class RingOutlook final : public Outlook {
 public:
  RingOutlook(RingBoard board, const Foresight& known);
  bool Harms(double seconds, int choice) const override;

 private:
  bool Touches(const RingBoard::Shot& shot, double tap) const;
  double Apart(int ring, double radii) const;

  RingBoard board_;
  std::vector<Turning> turning_;  // of each ring
};

}  // namespace QV::Policy
