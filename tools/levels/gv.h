#pragma once
#include <string>
#include <vector>

#include "game/mechanics/gv/rules/gv_path.h"
#include "policy/rules/seeded.h"

namespace levels {

// The way of a shot, from where its dot waits.
struct LaneGV {
  double x = 0, y = 0, to_x = 0, to_y = 0;

  double From(double px, double py) const;  // its distance to a point
  bool Fits(double reach) const;            // clear of the hub and of the beads that pass; reach: of two dots
  bool Disturbs(const LaneGV& other, double reach) const;
};
bool OffHubGV(const QV::Policy::GVPath& path);

// Do the beads, the waiting dots and the hub keep out of each other's way, before and after any tap?
bool ClearGV(const QV::Policy::GVLadder::Level& level);
// Can someone pass it who waits for every gap and taps up to so many seconds early or late?
bool PassableGV(const QV::Policy::GVLadder::Level& level, double forgives);

// Every free row anew (again empty), or only those.
std::vector<QV::Policy::GVLadder::Level> DesignGV(const std::vector<int>& again, double forgives,
                                                  QV::Policy::SeededGenerator& random);
std::string LineOf(const QV::Policy::GVLadder::Level& level);

}  // namespace levels
