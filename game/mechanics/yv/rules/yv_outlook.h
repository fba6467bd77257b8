#pragma once
#include <vector>

#include "game/mechanics/yv/rules/yv_board.h"
#include "game/rules/outlook.h"

namespace QV::Policy {

// A board of lanes that plays itself on, in sixtieths of a second, held or not. Degrees, units, seconds.
class YVRun {
 public:
  struct Body {
    double angle = 0, radius = 0;  // on a ring
  };
  const YVLadder::Level* level = nullptr;
  float gap = 0.475f;
  double clock = 0;
  std::vector<YVFlow::Crept> groups;  // speed, and all that they have crept
  std::vector<int> landed;            // of each lane
  std::vector<std::vector<Body>> rings;
  bool started = false;
  int hold_ring = 0;

  bool Step(bool held);  // false: two dots have met
  int left() const;      // still to land
  int landings = 0;      // since this began
  double edge = 4;       // seconds between a landing since then and the nearest dot's passing, at least

 private:
  bool Touches(int lane, double s) const;
  void Land(int lane);
};

class YVOutlook final : public Outlook {
 public:
  YVOutlook(YVRun now, bool held);
  Move At(double seconds, int choice) const override;

 private:
  bool Foreseen(std::size_t frame) const;

  mutable std::vector<YVRun> ahead_;  // as long as the finger does nothing; foreseen as far as someone has asked
  mutable bool ended_ = false;        // two dots meet there, or all have landed
  bool held_;
};

}  // namespace QV::Policy
