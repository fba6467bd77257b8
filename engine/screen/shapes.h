#pragma once
#include <array>
#include <span>
#include <vector>

#include "engine/draw.h"
#include "engine/sight.h"

namespace engine {

struct Glyph;

// How places become pixels: a camera's view, or a canvas.
struct Lens : Viewer {
  Mat4 view;
  Vec3 right{1, 0, 0}, up{0, 1, 0};
  float pixels = 1;  // to a unit; central: at distance 1
  float near = 0, far = 1;
  float PixelsAt(Vec3 p) const { return central ? pixels / std::max(Away(p), near) : pixels; }
};

// An object's own plane in the world: where its origin lies and what its x and y come to.
struct Plane {
  Vec3 at, x{1, 0, 0}, y{0, 1, 0};
  Vec3 operator()(Vec2 p) const { return at + x * p.x + y * p.y; }
};

struct FlatVertex {
  Vec3 place;
  Vec2 at;
  float half_width, half_height, corner, outline, blur, sine, cosine;
  std::uint32_t colour;
};
// Where a rod meets others that were drawn before it and have other colours, two lines through its end bound its own
// part, one on each side.
struct Seam {
  static constexpr float kNone = 100;
  float left = -kNone, right = kNone;  // their slopes: along the rod by aside
  void Meet(Vec3 own, Vec3 other);     // the ways from there into both; they lie flat on the board
};
struct SolidVertex {
  Vec3 place, at, across, along;
  float radius, nearness, pixels;  // the last: to a radius
  std::uint32_t colour;
  std::array<Seam, 2> seams;  // at a rod's ends
};
struct ShadowVertex {
  Vec3 place, at;
  float strength, slope;
};

std::uint32_t PackColour(Colour c);

// A flat shape in its object's plane.
struct Shape {
  Vec2 centre;
  float half_width = 0.5f, half_height = 0.5f;
  float corner = 0;
  float outline = 0;  // 0 fills
  float blur = 0;     // one standard deviation
  float arc = 1;      // how much of it is drawn, clockwise from the top
};

// Vertices of a frame, four to a piece, by the way they are drawn. Nothing here knows the graphics library.
class Shapes {
 public:
  void Clear();
  std::vector<FlatVertex> flat;
  std::vector<SolidVertex> solid;
  std::vector<ShadowVertex> shadow;

  void Add(const Lens& lens, const Plane& plane, const Shape& shape, Colour colour);
  void AddGlyphs(const Plane& plane, std::span<const Glyph> glyphs, float alpha);
  void AddPicture(const Plane& plane, Box2 box, Vec2 low, Vec2 high, Colour colour);  // low, high: in the texture
  // One piece for each straight stretch, with round joins. Answers how many.
  int AddLine(const Lens& lens, std::span<const Vec3> points, const Line& line, float alpha);

  void AddBall(const Lens& lens, Vec3 centre, float radius, Colour colour);
  int AddRod(const Lens& lens, std::span<const Vec3> points, bool loop, float radius, Colour colour,
             const std::array<Seam, 2>& seams = {});  // as lines
  void AddBallShadow(Vec3 centre, float radius, float strength, const BoardLight& light);
  void AddRodShadow(std::span<const Vec3> points, bool loop, float radius, float strength, const BoardLight& light);

 private:
  void AddCapsuleShadow(Vec3 a, Vec3 b, float radius, float floor, float strength, Vec2 slant);
  struct Stretch {  // of a rod
    Vec3 ends[2], way;
    float length, left = 0;  // in radii; the latter up to the next end
  };
  std::vector<Vec3> path_;
  std::vector<Stretch> stretches_;
};

}  // namespace engine
