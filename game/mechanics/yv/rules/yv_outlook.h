#pragma once
#include <memory>
#include <vector>

#include "game/mechanics/yv/rules/yv_board.h"
#include "game/rules/outlook.h"

namespace QV::Policy {

// What never changes while a level is played, reckoned once.
struct YVSettled {
  YVSettled(const YVLadder::Level& level, float gap);

  struct Lane {
    int ring = 0, group = 0;
    double entry = 270, radius = 0, pace = 1;
    std::vector<double> start, arrive;  // of each dot: from the ring, and what its group creeps until it lands
  };
  std::vector<Lane> lanes;
  std::vector<MotionSchedule::Motion> turning;
  std::vector<double> radius;          // of each ring
  double gap, rise, fall, fast, slow;  // fast while held; on some boards that is the slower speed
  bool choose;
};

// For the player in code, a board of lanes that plays itself on, in sixtieths of a second, held or not. Degrees, units,
// seconds.
class YVRun {
 public:
  struct Body {
    double angle = 0, radius = 0;  // on a ring
  };
  std::shared_ptr<const YVSettled> level;
  double clock = 0;
  std::vector<YVFlow::Crept> groups;  // speed, and all that they have crept
  std::vector<int> landed;            // of each lane
  std::vector<std::vector<Body>> rings;
  bool started = false;
  int hold_ring = 0;

  bool Step(bool held);  // false: two dots have met
  int left() const;      // still to land

 private:
  bool Touches(int lane, double s) const;
  void Land(int lane);
};

class YVOutlook final : public Outlook {
 public:
  YVOutlook(YVRun now, bool held);
  bool Harms(double seconds, int choice) const override;

 private:
  bool Foreseen(std::size_t frame) const;

  mutable std::vector<YVRun> ahead_;  // as long as the finger does nothing; foreseen as far as someone has asked
  mutable bool ended_ = false;        // two dots meet there, or all have landed
  bool held_;
};

}  // namespace QV::Policy
