#pragma once
#include <span>
#include <string_view>

#include "game/outcome/rules/fail_cinematic.h"

namespace QV::Policy {

// In the 3D view the camera swings around the board to show the two dots that touched. Angles in degrees.
struct FailSpin {
  struct Ball {  // another dot, which may hide them
    double X = 0, Y = 0, R = 0;
  };

  static bool Applies(bool view_live, const FailCore* core, bool collided, bool timed_out);
  // The swing soon takes the verdict out of the picture: it waits where that says more than everyone knows.
  static float ReadingSeconds(std::string_view verdict);
  static float Share(float taper);
  static float SpinSeconds(const FailCore* core, float taper);
  static float DwellSeconds(const FailCore* core, float taper);
  static FailCinematic::Plan Hold(FailCinematic::Plan plan, const FailCore* core, float taper);
  static double Ease(double p);
  static double Amount(double spin_progress, double release_progress);  // release below 0: not begun

  static double Reach(double distance_a, double radius_a, double distance_b, double radius_b);
  static double FrameHalfHeight(double reach, double aspect, double share, double home_half);
  struct Focus {
    double X = 0, Y = 0;
    double Reach = 0;      // of the two dots from there
    double Half = 0;       // height of the picture
    double Elevation = 0;  // of the camera
  };
  static double Blocked(double yaw, const Focus& focus, std::span<const Ball> others);
  static double Apart(double yaw, double elevation, double axis_x, double axis_y);
  // The signed sweep to add to the board's yaw.
  static double ChooseSweep(std::span<const Ball> others, const Focus& focus, double board_yaw, double axis_x,
                            double axis_y, double min_sweep);
};

}  // namespace QV::Policy
