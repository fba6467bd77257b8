#pragma once
#include <vector>

#include "game/mechanics/ek/rules/ek_ladder.h"
#include "game/rules/motion_schedule.h"
#include "game/rules/outlook.h"

namespace QV::Policy {

// For the player in code, an orbit level at one moment: what would become of the next volley.
class EKOutlook final : public Outlook {
 public:
  struct Body {
    int orbit = 0;
    double a = 0;  // its angle, had the board not turned
    double radius = 0;
  };
  // `theta`: how far the board has turned by then. `next`: the queues that fire together, for each choice. The level
  // must outlive it.
  EKOutlook(const EKLadder::Level& level, double clock, double theta, std::vector<Body> riding,
            std::vector<std::vector<int>> next, const Foresight& known);
  bool Harms(double seconds, int choice) const override;
  Body Landing(int feed, double seconds) const;  // of a dot that is fired then

 private:
  double Theta(double seconds) const;  // how far the board will have turned
  bool FliesInto(const Body& shot, int feed, double seconds) const;
  struct Span {
    double least, most;
  };
  bool Meet(const Body& a, const Body& b, Span turns) const;
  double Apart(const Body& a, const Body& b) const;
  double Between(const Body& a, const Body& b, double theta) const;

  const EKLadder::Level& level_;
  std::vector<Body> riding_;
  std::vector<std::vector<int>> next_;
  std::vector<double> ahead_;  // as someone expects who foresees only what is known
  std::vector<Span> later_;    // all that the board comes by from then on
  struct Pair {
    int orbit, other;
    double touch, apart;
  };
  mutable std::vector<Pair> pairs_;  // what Apart has found
};

}  // namespace QV::Policy
