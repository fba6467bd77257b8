#pragma once
#include <vector>

#include "game/rules/outlook.h"

namespace QV::Policy {

// How a ring turns from now on, counter-clockwise rising, as an Outlook foresees it. Degrees and seconds.
struct Course {
  struct Change {
    double next = 0, every = 0;  // seconds until it comes, and from one to the next; every 0: never
  };
  double speed = 0;  // also while the ring halts
  bool halted = false;
  Change pace{}, direction{}, halt{};
  double factor = 1;      // of the speed at the next change of pace; the one after undoes it
  double tap_factor = 1;  // what the next tap makes of the speed; negative: the ring turns back

  double Frame(double now);  // answers how far the ring turns in the frame that ends then
  void Tap();
};

// A course as someone expects it who foresees only some changes: how far the ring has turned by then.
class Turning {
 public:
  Turning(const Course& course, const Foresight& known);
  double At(double seconds) const;
  double AfterTap(double tap, double seconds) const;  // when a tap has come in between
  double turn() const;                                // seconds for a whole turn; 0: the ring stands

 private:
  std::vector<double> turned_;  // after each sixtieth of a second
  double speed_, tap_factor_;
};

}  // namespace QV::Policy
