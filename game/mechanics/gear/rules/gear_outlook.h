#pragma once
#include <memory>

#include "game/mechanics/gear/rules/gear_flight.h"
#include "game/rules/outlook.h"

namespace QV::Policy {

// A climb as its player sees it. A tap does harm when the dot dies of it, or comes less far than by a better moment: a
// door is missed, height is lost.
class GearOutlook final : public Outlook {
 public:
  GearOutlook(const GearLadder::Level& level, const GearFlight& flight, double now, const Foresight& known);
  Move At(double seconds, int choice = 0) const override;

 private:
  struct Tap {
    double height = -1e9;  // that it leads to; far below: death
    double edge = 0;
  };
  Tap Look_At(GearFlight flight, double t) const;
  double Best(GearFlight flight, double t, double until) const;
  bool Flies(GearFlight& flight, double& t, double until) const;
  double Height(const GearFlight& flight, double t) const;
  double Edge(const GearFlight& tapped, double t) const;

  GearLadder::Level believed_;
  std::unique_ptr<GearBoard> board_;
  std::vector<Tap> taps_;  // one for each frame from now on
  double highest_ = -1e9;
};

}  // namespace QV::Policy
