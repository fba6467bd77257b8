#pragma once
#include "engine/math.h"

namespace engine {

class Ball;
class Camera;

struct Sphere {
  Vec3 at;
  float radius = 0;
};

// A ball shows through every ball before it that is at least twice its size and 0.3 in radius. Small ones never show
// through one another: a row of them would turn into glass.
bool ShowsThrough(const Sphere& ball, const Sphere& before);
Colour& shown_through();  // the colour in which one shows through a ball of its own colour: that of the print on them

// Someone who looks at the world.
struct Viewer {
  Vec3 eye, forward{0, 0, 1};
  bool central = false;  // perspective
  float Away(Vec3 p) const { return Dot(p - eye, forward); }
  Vec3 ToEye(Vec3 p) const { return central ? Normalised(eye - p) : -forward; }
  bool Covers(const Sphere& before, const Sphere& ball) const;  // some of it
};
Viewer ViewerOf(const Camera& camera);

Sphere SphereOf(const Ball& ball);

// The share of a ball that one sees in a camera's picture, by itself or through larger ones. The flat board has no
// balls and hides nothing.
float SeenShare(const Camera& camera, const Ball& ball);

}  // namespace engine
