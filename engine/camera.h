#pragma once
#include "engine/draw.h"

namespace engine {

// Looks along its object's +z. Screen points are pixels of the phone's screen, counted from the bottom left.
class Camera final : public Component, public Listed<Camera> {
 public:
  bool orthographic = true;
  float size = 5;            // half the height it shows, orthographic
  float field_of_view = 35;  // degrees from bottom to top, perspective
  float near_plane = 0.1f, far_plane = 240;
  std::uint32_t layers = 0xFFFFFFFF;  // one bit a layer
  int order = 0;                      // lower ones are drawn first, later ones over them
  bool clears = true;                 // fills the screen with its background first
  Colour background{0, 0, 0, 1};
  float enlarged = 1;  // the finished picture, about the middle of the screen
  Vec2 moved;          // and then, by that many halves of the screen

  float aspect() const;  // width by height
  Mat4 ViewProjection() const;
  Vec3 WorldToScreen(Vec3 world) const;            // z: the distance along the view
  float PixelsPerUnit(float distance) const;       // along the view
  Vec3 ScreenToWorld(Vec3 screen) const;           // z: the distance along the view
  Vec3 ScreenToPlane(Vec2 screen, float z) const;  // where the ray through that pixel meets the plane of this z
  // What it sees now, drawn into pixels that can be read; null without a way to draw.
  PicturePtr Capture(int width, int height) const;
};

}  // namespace engine
