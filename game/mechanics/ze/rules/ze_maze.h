#pragma once
#include <vector>

#include "game/mechanics/ze/rules/ze_ladder.h"

namespace QV::Policy {

// How a maze moves, and what becomes of a dash or a rest in it: foretold when it begins, in steps of 1/240 s, so that
// it never depends on the frame rate. Where the rotors stand follows from the maze's clock alone.
struct ZEMaze {
  using Level = ZELadder::Level;
  struct Point {
    double x = 0, y = 0;
  };

  static double DotRadius(const Level& l);
  static double PlayerRadius(const Level& l);
  static double DiscRadius(const ZELadder::Rotor& rotor);
  static constexpr double kSpoke = 0.035;  // half its width

  // --- rotors
  static double Rate(const ZELadder::Rotor& rotor);             // against the clock
  static double Theta(const ZELadder::Rotor& rotor, double t);  // turned since the start
  static double RateAt(const ZELadder::Rotor& rotor, double t);
  static Point Tip(const ZELadder::Rotor& rotor, int spoke, double t);

  // --- the way. A dash leads from one stop to the next that is no mere bend.
  static int NextStop(const Level& l, int i);
  static double MoveSpeed(const Level& l, int i);
  static double Leg(const Level& l, int k);
  static double MoveSeconds(const Level& l, int i);
  static Point MoveAt(const Level& l, int i, double t);

  // --- contacts
  enum class Kind { Safe, Dot, Spoke, Disc, Arrive };
  struct Touch {
    ZEMaze::Kind Kind = ZEMaze::Kind::Safe;
    int Rotor = 0, Spoke = 0;
    double Seconds = 0;  // from the beginning
    int Next = 0;        // the stop where a dash arrives
  };
  static Touch At(const Level& l, Point player, double t);
  static Touch Dash(const Level& l, int i, double t0);
  static Touch Wait(const Level& l, int i, double horizon, double t0);
  // The player as it is shown at a contact, a third inside what it met, and the middle of where they overlap.
  struct Contact {
    Point player, focus;
  };
  static Contact Pressed(const Level& l, Point player, double t, const Touch& touch);
};

// Where a maze stands on the screen, and its walls. Reserves are shares of the visible height.
struct ZEPlan {
  using Level = ZELadder::Level;
  using Point = ZEMaze::Point;
  struct Extent {
    double xMin, xMax, yMin, yMax;
  };
  using Outline = std::vector<Point>;  // closed when its last point repeats the first

  static Extent Bounds(const Level& l);
  static double TopFor(const Level& l);
  static double BottomFor(double bannerShare);
  static Point Placement(const Level& l, double size, double bottom);  // of its origin, from the camera's home
  static float FitSize(const Level& l, float baseSize, float aspect, double bottom);
  static std::vector<Outline> Outlines(const Level& l);
  static bool Closed(const Outline& line);
};

}  // namespace QV::Policy
