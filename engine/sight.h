#pragma once
#include "engine/draw.h"
#include "engine/math.h"

namespace engine {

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

// Where there are solids, what lies flat is drawn before them and what is printed or written after them: a soft edge
// then mixes with what is really behind it. Rods without a shadow are lines on the table.
enum class Standing { Flat, Solid, Print };
Standing StandingOf(const Renderer& piece);

// The share of a ball, a rod, a line or a flat picture that one sees in a camera's picture, by itself or through larger
// balls.
float SeenShare(const Camera& camera, const Renderer& piece);

}  // namespace engine
