#pragma once
#include <string_view>
#include <vector>

#include "engine/math.h"

namespace engine {

// Contours of short straight pieces, in pixels.
class Contours {
 public:
  struct Contour {
    std::size_t first, end;
    bool closed;
  };
  void MoveTo(Vec2 p);
  void LineTo(Vec2 p) { points_.push_back(p); }
  void QuadTo(Vec2 b, Vec2 c);
  void CubicTo(Vec2 b, Vec2 c, Vec2 d);
  void ArcTo(Vec2 radii, float degrees, bool large, bool clockwise, Vec2 to);  // y down
  void Close();
  Vec2 at() const { return points_.empty() ? Vec2{} : points_.back(); }
  const std::vector<Vec2>& points() const { return points_; }
  std::vector<Contour> all() const;

 private:
  std::vector<Vec2> points_;
  std::vector<Contour> begun_;
};

// How far each pixel's centre lies from what is drawn on it: negative inside, no further than its reach. Row 0 is y =
// 0.
class Field {
 public:
  Field(int width, int height, float reach);
  void Fill(const Contours& contours);                 // by winding number
  void Stroke(const Contours& contours, float width);  // round ends and joins
  void Disc(Vec2 centre, float radius);
  void Ring(Vec2 centre, float radius, float width);

  int width() const { return width_; }
  int height() const { return height_; }
  float at(int x, int y) const { return distances_[static_cast<std::size_t>(y) * width_ + x]; }

 private:
  template <class Fn>
  void Near(Vec2 a, Vec2 b, float reach, Fn&& fn);
  int width_, height_;
  float reach_;
  std::vector<float> distances_;
};

// The drawings' language: SVG path commands, "Ox,y,r", "Rx,y,w,h,corner", "•x,y"; a stroke of 0 fills. Scale makes
// pixels of the drawing's units; strokes keep one width where it stretches. The origin is a pixel.
void Draw(Field& field, std::string_view strokes, float stroke, Vec2 scale, Vec2 origin = {});

}  // namespace engine
