#pragma once
#include <cstdint>
#include <string_view>
#include <vector>

#include "game/mechanics/gear/rules/gear_ladder.h"
#include "game/rules/dot_size.h"

namespace QV::Policy {

struct GearGeometry {
  static constexpr std::string_view MarkNames[] = {"clay", "plum", "sage", "ochre"};
  static double SegmentDistance(double px, double py, double ax, double ay, double bx, double by);
  static double Wrap(double degrees);  // into [0, 360)
};

// Where everything of a level is at any time, and what the dot touches there. It keeps no state: time may go back.
// Parts, pieces and spokes are given by their index, which the caller keeps within range.
class GearBoard {
 public:
  using Part = GearLadder::Part;
  struct Point {
    double x = 0, y = 0;
  };
  struct Touch {
    int part = -1, item = -1;  // the spoke, arm, side or piece
    explicit operator bool() const { return part >= 0; }
  };

  static constexpr double kOrbit = 1.225;
  static constexpr double kDot = kDotRadius * kDotScale;  // radius of the player's and the spokes' dots
  static constexpr double kArm = 1.15;                    // of a cross

  explicit GearBoard(const GearLadder::Level& level);
  const GearLadder::Level& Level;

  const std::vector<Part>& Parts() const { return Level.Parts(); }
  int Count() const { return static_cast<int>(Parts().size()); }
  int Last() const { return Count() - 1; }  // the top gear
  double Y(int p) const { return Parts()[p].Y; }
  bool IsGear(int p) const { return Parts()[p].Kind == GearLadder::Kind::Gear; }
  bool IsSwitch(int p) const { return Parts()[p].Kind == GearLadder::Kind::Switch; }
  bool IsStar(int p) const { return Parts()[p].Kind == GearLadder::Kind::Star; }
  bool IsPickup(int p) const { return GearLadder::IsPickup(Parts()[p]); }

  int Score(int highest) const;                                    // obstacles up to that part
  double AirBelow(int p) const { return airBelow[p]; }             // free height down to the obstacle below
  static double SlotExtentOf(std::span<const Part> parts, int p);  // with the parts beside it
  double SlotExtent(int p) const { return SlotExtentOf(Parts(), p); }
  double HalfWidth() const;  // from the centre line to the furthest tip of all that turns

  double Turn(int p, double t) const;  // since time 0: degrees, in bars units
  double SpokeAngle(int p, int k, double t) const;
  Point OnOrbit(int p, double degrees) const;
  Point Tip(int p, int k, double t) const { return OnOrbit(p, SpokeAngle(p, k, t)); }

  double PieceStart(int p, int k) const { return starts[p][k]; }
  double PieceSpan(int p, int k) const { return starts[p][k + 1] - starts[p][k]; }
  double PieceAngle(int p, int k, double t) const;
  int Pearls(int p, int k) const;  // of a dotted ring's piece
  Point Corner(int p, int k, double t) const;
  Point ArmTip(int p, int k, double t) const;

  // --- a row of bars: its pieces are numbered by any whole number, piece 0 starts where the row has slid
  double BarSlide(int p, double t) const;
  double BarPeriod(int p) const { return starts[p].back(); }
  int BarIndex(int p, int j) const;
  double BarOffset(int p, int j) const;
  double BarLength(int p, int j) const { return PieceSpan(p, BarIndex(p, j)); }
  double BarStart(int p, double t, int j) const { return BarSlide(p, t) + BarOffset(p, j); }
  int BarPiece(int p, double t, double x) const;  // the one at x
  int BarMark(int p, int j) const { return Parts()[p].Marks[BarIndex(p, j)]; }
  static int FloorDiv(int a, int b);

  // The first thing that a dot of that mark may not touch but does; a spoke, or a piece of another mark.
  Touch Touching(double t, double x, double y, int mark) const;
  static double ArcDistance(double x, double y, double radius, double from, double span);
  Point Contact(int p, int item, double t, double x, double y) const;  // where it is touched
  int AtPickup(double x, double y, std::uint64_t taken) const;         // -1: none

  // --- where a dot waits below a part after a retry
  static double EarlyRise(const GearLadder::Level& level);
  static double FloorDip(const GearLadder::Level& level);
  double HoverBelow(int p) const;
  bool CanWaitBelow(int p) const;  // with room to dip

 private:
  int SpokeTouched(int p, double t, double x, double y) const;
  int PieceTouched(int p, double t, double x, double y, int mark) const;
  bool ReachesOutOfItsNeighbours(int p, int k, double t, double x, double y) const;
  bool BarPieceTouches(int p, double t, int j, double x, double y) const;

  std::vector<int> scoreUpTo;
  std::vector<std::vector<double>> starts;  // of each piece, and the end of the last
  std::vector<double> airBelow;
};

}  // namespace QV::Policy
