#pragma once
#include <unordered_map>

#include "game/mechanics/ze/rules/ze_maze.h"
#include "game/rules/outlook.h"

namespace QV::Policy {

// For the player in code, a maze at one moment, with the player resting at a stop or soon to arrive there.
class ZEOutlook final : public Outlook {
 public:
  // What came of dashes by stop and frame of the maze's clock. It holds for every attempt at a level.
  struct Memory {
    int level = 0;
    std::unordered_map<int, bool> harms;
  };
  // `arrives`: seconds until the player is at that stop.
  ZEOutlook(const ZELadder::Level& level, int stop, double arrives, double clock, const Foresight& known,
            Memory& shared);
  bool Harms(double seconds, int choice = 0) const override;

 private:
  bool Harm(int from, double clock, int further) const;
  int Key(int frame) const { return level.Last() * frame + stop; }
  bool LeavesInTime(int stop, double clock, int further) const;

  ZELadder::Level level;  // as someone expects it who foresees only what is known
  int stop;
  double arrives, clock;
  double rests = 0;  // seconds until a spoke reaches the player at its stop
  Memory own;
  Memory* memory;  // shared by all who foresee everything
};

}  // namespace QV::Policy
