/*
 * Builds a rotation from a viewing direction and multiplies 4x4 matrices; neither keeps any state.
 */
#include "engine/math.h"

namespace engine {

Quat Quat::Looking(Vec3 forward, Vec3 up) {
  const Vec3 f = Normalised(forward);
  Vec3 r = Cross(up, f);
  // When up runs along f the cross product vanishes, so a world axis stands in: y, or x once f is
  // itself near y.
  if (Dot(r, r) < 1e-10f) r = Cross(std::fabs(f.y) < 0.9f ? Vec3{0, 1, 0} : Vec3{1, 0, 0}, f);
  r = Normalised(r);
  const Vec3 u = Cross(f, r);
  // From the turn's matrix with the columns r, u, f.
  const float trace = r.x + u.y + f.z;
  // Each branch divides by four times a component that cannot be small: a half turn about y has
  // trace -1, so u.y leads with s = 4.
  if (trace > 0) {
    const float s = std::sqrt(trace + 1) * 2;
    return {(u.z - f.y) / s, (f.x - r.z) / s, (r.y - u.x) / s, s / 4};
  }
  if (r.x > u.y && r.x > f.z) {
    const float s = std::sqrt(1 + r.x - u.y - f.z) * 2;
    return {s / 4, (u.x + r.y) / s, (f.x + r.z) / s, (u.z - f.y) / s};
  }
  if (u.y > f.z) {
    const float s = std::sqrt(1 + u.y - r.x - f.z) * 2;
    return {(u.x + r.y) / s, s / 4, (f.y + u.z) / s, (f.x - r.z) / s};
  }
  const float s = std::sqrt(1 + f.z - r.x - u.y) * 2;
  return {(f.x + r.z) / s, (f.y + u.z) / s, s / 4, (r.y - u.x) / s};
}

Mat4 operator*(const Mat4& a, const Mat4& b) {
  Mat4 out;
  for (int column = 0; column < 4; ++column)
    for (int row = 0; row < 4; ++row) {
      float sum = 0;
      for (int k = 0; k < 4; ++k) sum += a.m[k * 4 + row] * b.m[column * 4 + k];
      out.m[column * 4 + row] = sum;
    }
  return out;
}

}  // namespace engine
