#pragma once
#include <cstdint>

#include "game/mechanics/gear/rules/gear_board.h"

namespace QV::Policy {

// The player's dot: it rides a gear, leaves it at a tap, jumps again at each further one, and falls in between.
struct GearFlight {
  enum class Event : int {
    None,
    Joined,    // it rides a gear
    Hit,       // something that it may not touch: HitPart, HitItem
    Switched,  // it has the mark of a switcher
    Star,
    Fell  // too far below its highest point
  };

  bool Riding = true;
  int Gear = 0;           // ridden, or left last
  double Offset = 90;     // its angle there, without what the gear has turned
  double X = 0, Y = 0;    // in the air
  double VY = 0, VX = 0;  // the second towards the centre line, until it is reached
  double MaxY = 0;
  int Mark = 0;
  std::uint64_t Taken = 0;  // a bit for each pickup
  int Highest = 0;          // part passed or joined
  int HitPart = -1, HitItem = -1;
  int Took = -1;  // in the last step

  static GearFlight Begin(const GearLadder::Level& level);
  void Tap(const GearBoard& board, double t);
  Event Step(const GearBoard& board, double t, double dt);
  void Join(const GearBoard& board, int gear, double t);
  void WaitAt(double y);                          // in the air, at rest
  void GiveBackSwitches(const GearBoard& board);  // those above it: it has the mark with which it first came there

  GearBoard::Point Position(const GearBoard& board, double t) const;
  double Angle(const GearBoard& board, double t) const { return Offset + board.Turn(Gear, t); }
  bool HasTaken(int part) const { return part < 64 && (Taken >> part & 1); }
  double FallLine() const { return MaxY - 3.3; }

 private:
  void Pass(const GearBoard& board);
  int GearReached(const GearBoard& board, double from_x, double from_y) const;
};

}  // namespace QV::Policy
