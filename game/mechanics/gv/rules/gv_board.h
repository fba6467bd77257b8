#pragma once
#include <string>
#include <vector>

#include "game/mechanics/gv/rules/gv_motion.h"
#include "game/mechanics/gv/rules/gv_path.h"

namespace QV::Policy {

// The fixed geometry of a level, and where everything on it stands at a time on the snake's clock. Points are board
// units about the centre disc; arc positions are those of a dot at clock 0.
class GVBoard {
 public:
  static constexpr int MaxShooters = 16;
  static constexpr float MaxTilt = 50;

  explicit GVBoard(const GVLadder::Level& l);

  static double ShotSpeed(const GVLadder::Level& l);
  static double SpeedOf(const GVLadder::Shooter& shooter);
  static std::string SpeedLabel(const GVLadder::Shooter& shooter);  // "x2"; empty at the usual speed

  int ShooterCount() const { return static_cast<int>(ShooterX.size()); }
  double Safe() const { return Path.SafeSpacing(Reach); }
  double Touching() const;            // arc distance from which on two riding dots never touch, in no bend
  bool SpeedLabelAbove(int j) const;  // away from its lane

  void Riding(double s0, double t, double& x, double& y) const;
  void InFlight(int j, double f, double& x, double& y) const;  // at that share of its flight
  double JoinsAt(int j, double t) const;                       // the place in the train of a shot that lands then
  int Nearest(double x, double y, const std::vector<bool>& fired) const;  // the shooter that a touch means, or -1

  void Bounds(double& x_min, double& x_max, double& y_min, double& y_max) const;
  // Where the origin stands from the camera's centre, and the camera's half height, when such shares of the screen are
  // kept free at the top and at the bottom.
  void Placement(float top, float bottom, double& dx, double& dy) const;
  float FitSize(float base_size, float aspect, float top, float bottom) const;

  GVLadder::Level Level;
  GVPath Path;
  GVMotion Motion;
  double DotScale, DotRadius;
  double Reach;               // between the centres of two dots that just touch
  double Pitch = 0;           // from slot to slot
  std::vector<double> Beads;  // arc positions
  // Of each shooter: where it stands, the point of the loop it fires at, its lane's length and the seconds of its
  // flight.
  std::vector<double> ShooterX, ShooterY, TargetX, TargetY, TargetS, Lane, Lean, Flight;

 private:
  void Place(const GVLadder::Shooter& shooter);
};

}  // namespace QV::Policy
