#pragma once
#include <vector>

#include "game/mechanics/pp/rules/pp_aim.h"
#include "game/rules/course.h"

namespace QV::Policy {

// For the player in code, a shot that must meet a free stick, past all that stands between.
struct PPBoard {
  Course course;
  PPAim::Ring ring;
  std::vector<PPAim::Stick> sticks;        // free ones, as they stand now
  std::vector<PPAim::Obstacle> obstacles;  // likewise
  PPAim::Shot shot;                        // before it flies
  float dot_scale = 0.08f;
  double climb = 0;    // units a second
  float meets_at = 0;  // the height at which it meets the sticks
};

class PPOutlook final : public Outlook {
 public:
  PPOutlook(PPBoard board, const Foresight& known);
  bool Harms(double seconds, int choice) const override;

 private:
  PPBoard board_;
  Turning turning_;
};

}  // namespace QV::Policy
