/*
 * Turns world points into clip space and screen pixels and back, for a camera that looks along its
 * object's +z. ViewProjection does it as one matrix, while WorldToScreen, ScreenToWorld and
 * PixelsPerUnit do it by hand, so a change to the lens, to enlarged or to moved has to be made in
 * both. Captures go through the functions held in painting() and give null while these are not
 * set.
 */
#include "engine/camera.h"

#include "engine/interface.h"
#include "engine/painting.h"

namespace engine {
namespace {

float TanHalf(const Camera& c) { return std::tan(c.field_of_view * kDegrees / 2); }

// Of the view's height so far away.
float Half(const Camera& c, float distance) { return c.orthographic ? c.size : distance * TanHalf(c); }

}  // namespace

Painting& painting() {
  static Painting now;
  return now;
}

float Camera::aspect() const {
  const Painting& now = painting();
  if (now.width > 0) return static_cast<float>(now.width) / static_cast<float>(now.height);
  return static_cast<float>(Screen::width()) / static_cast<float>(Screen::height());
}

Mat4 Camera::ViewProjection() const {
  const Quat turn = Inverse(object().world_rotation());
  const Vec3 at = turn * object().world_position();
  const Vec3 x = turn * Vec3{1, 0, 0}, y = turn * Vec3{0, 1, 0}, z = turn * Vec3{0, 0, 1};
  // Written column by column: the turned axes, then the eye's place, turned and negated, so that
  // the eye lands on the origin.
  const Mat4 view{{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, -at.x, -at.y, -at.z, 1}};
  const float n = near_plane, f = far_plane;
  Mat4 lens;
  if (orthographic) {
    lens.m = {1 / (size * aspect()), 0, 0, 0, 0, 1 / size, 0, 0, 0, 0, 2 / (f - n), 0, 0, 0, -(f + n) / (f - n), 1};
  } else {
    const float t = TanHalf(*this);
    // Depth goes from -1 at the near plane to 1 at the far one, and the lone 1 puts z into w to
    // divide by. With n = 1 and f = 3, z = 3 gives 2 * 3 - 3 = 3, and 3 / 3 = 1.
    lens.m = {1 / (t * aspect()), 0, 0, 0, 0, 1 / t, 0, 0, 0, 0, (f + n) / (f - n), 1, 0, 0, -2 * f * n / (f - n), 0};
  }
  const Mat4 place{{enlarged, 0, 0, 0, 0, enlarged, 0, 0, 0, 0, 1, 0, moved.x, moved.y, 0, 1}};
  return place * lens * view;
}

Vec3 Camera::WorldToScreen(Vec3 world) const {
  const Vec3 seen = Inverse(object().world_rotation()) * (world - object().world_position());
  // Held just above 0, so that a point at or behind the eye is not divided by zero or mirrored;
  // the z returned is the true one.
  const float half = Half(*this, std::max(seen.z, 1e-6f));
  const auto width = static_cast<float>(Screen::width()), height = static_cast<float>(Screen::height());
  const Vec2 at = Vec2{seen.x / (half * aspect()), seen.y / half} * enlarged + moved;
  return {(at.x + 1) / 2 * width, (at.y + 1) / 2 * height, seen.z};
}

float Camera::PixelsPerUnit(float distance) const {
  return enlarged * static_cast<float>(Screen::height()) / 2 / Half(*this, std::max(distance, 1e-6f));
}

Vec3 Camera::ScreenToWorld(Vec3 screen) const {
  const float half = Half(*this, screen.z);
  const auto width = static_cast<float>(Screen::width()), height = static_cast<float>(Screen::height());
  // Undoes WorldToScreen in reverse: first the shift, then the enlarging.
  const Vec2 at = (Vec2{screen.x / width * 2 - 1, screen.y / height * 2 - 1} - moved) * (1 / enlarged);
  const Vec3 seen{at.x * half * aspect(), at.y * half, screen.z};
  return object().world_position() + object().world_rotation() * seen;
}

Vec3 Camera::ScreenToPlane(Vec2 screen, float z) const {
  const Vec3 near = ScreenToWorld({screen.x, screen.y, 1}), far = ScreenToWorld({screen.x, screen.y, 2});
  const Vec3 along = far - near;
  // A ray running along the plane has no meeting point, so its point at depth 1 is answered
  // instead.
  return std::fabs(along.z) < 1e-9f ? near : near + along * ((z - near.z) / along.z);
}

PicturePtr Screen::Capture() { return painting().screen ? painting().screen() : nullptr; }

PicturePtr Camera::Capture(int width, int height) const {
  return painting().capture ? painting().capture(*this, width, height) : nullptr;
}

}  // namespace engine
