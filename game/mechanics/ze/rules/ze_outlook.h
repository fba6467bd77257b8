#pragma once
#include "game/mechanics/ze/rules/ze_maze.h"
#include "game/rules/outlook.h"

namespace QV::Policy {

// A maze at one moment, with the player resting at a stop or soon to arrive there.
class ZEOutlook final : public Outlook {
 public:
  // `arrives`: seconds until the player is at that stop.
  ZEOutlook(const ZELadder::Level& level, int stop, double arrives, double clock, const Foresight& known);
  Move At(double seconds, int choice = 0) const override;

 private:
  bool Harm(int from, double clock, int further) const;
  bool Passes_Rotors() const;
  double Met(int frame) const;
  bool Leaves_In_Time(int stop, double clock, int further) const;

  ZELadder::Level level;  // as someone expects it who foresees only what is known
  int stop;
  double arrives, clock;
  double rests = 0;    // seconds until a spoke reaches the player at its stop
  bool alone = false;  // nothing can touch it on its way to the next stop
  // How long a dash lasts that leaves in that frame of the maze's clock until it meets something; 0: it arrives. Filled
  // when asked for.
  mutable std::vector<float> met;
  int first = 0;  // frame of that list
};

}  // namespace QV::Policy
