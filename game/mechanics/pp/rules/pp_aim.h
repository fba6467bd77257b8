#pragma once
#include <cfloat>
#include <span>

#include "game/mechanics/pp/rules/pp_ladder.h"

namespace QV::Policy {

struct PPDifficulty {
  static double BlockSizeOf(const PPLadder::Level& level, int block);
  // Half the angle that a dot, widened by the precision, takes on the ring.
  static double AlphaDeg(double scale, double radius, double precision);
};

struct PPMiss {
  static float WindowHalfDegrees(float dotScale, float ringRadius, float precision);
  static float Severity(float nearestStickDegrees, float windowHalfDegrees);  // 0 a hair's breadth … 1 far
};

// How a shot meets a ring that turns while it flies. Angles in radians; t is the share of the frame, 0 … 1.
struct PPAim {
  struct Point {
    float x = 0, y = 0;
  };
  struct Ring {
    Point centre;
    float radius = 2;
  };
  struct Shot {
    float x = 0, y_prev = 0, y = 0, radius = 0;
  };
  struct StuckPlace {
    float along = 0, across = 0;  // from the stick's tip, outward and sideways
  };
  struct Obstacle {  // a block, or a dot stuck on a stick
    float prev_angle = 0, angle = 0;
    StuckPlace place;
    float radius = 0;
  };
  struct Contact {
    int obstacle = -1;  // none
    float t = FLT_MAX;
    Point shot_at, obstacle_at;
  };
  struct Stick {
    float prev_angle = 0, angle = 0;
    float precision = 0.65f;
  };
  struct Landing {
    int stick = -1;           // the one to land on, or none
    float stick_degrees = 0;  // where it stood when the shot crossed
    int nearest = -1;
    float nearest_degrees = FLT_MAX, nearest_window = 0;
  };

  static float SpokeWidthScale(float precision);
  static StuckPlace StuckOffset(float across_at_contact, float dot_radius);
  // How far a blocked shot is pushed up so that it shows that depth inside the block.
  static double AdvanceToDepth(double vx, double vy, double rSum, double depth, double maxAdvance);

  static Point OnRing(const Ring& ring, const Obstacle& obstacle, float t);
  static Contact FirstContact(const Ring& ring, const Shot& shot, std::span<const Obstacle> obstacles);
  // The free stick whose offset from the bottom is the smallest share of its window.
  static Landing LandingAt(std::span<const Stick> free_sticks, float dot_scale, float ring_radius, float t);
};

}  // namespace QV::Policy
