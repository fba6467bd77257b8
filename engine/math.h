/*
 * Small value types for points, turns, matrices, colours and rectangles, with the arithmetic that
 * joins them. A turn is built from an angle or a direction, chained with other turns by * and then
 * applied to a Vec3 by the same sign. In products of turns or matrices the right-hand side acts
 * first, so their order matters. Nothing here keeps state between calls.
 */
#pragma once
#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>

namespace engine {

inline constexpr float kPi = 3.14159265358979f, kFullTurn = 2 * kPi;  // radians
inline constexpr float kDegrees = 0.017453292f;                       // one degree in radians

struct Vec2 {
  float x = 0, y = 0;
  bool operator==(const Vec2&) const = default;
};
struct Vec3 {
  float x = 0, y = 0, z = 0;
  constexpr Vec3() = default;
  constexpr Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
  constexpr Vec3(Vec2 v, float z = 0) : x(v.x), y(v.y), z(z) {}
  // Drops z without a cast, so a Vec3 can go wherever a Vec2 is wanted.
  constexpr operator Vec2() const { return {x, y}; }
  bool operator==(const Vec3&) const = default;
};

constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
constexpr Vec2 operator*(Vec2 a, float s) { return {a.x * s, a.y * s}; }
constexpr Vec3 operator+(Vec3 a, Vec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
constexpr Vec3 operator-(Vec3 a, Vec3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
constexpr Vec3 operator-(Vec3 a) { return {-a.x, -a.y, -a.z}; }
constexpr Vec3 operator*(Vec3 a, float s) { return {a.x * s, a.y * s, a.z * s}; }
constexpr float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
constexpr float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr Vec3 Cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
constexpr Vec3 Scaled(Vec3 a, Vec3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
inline float Length(Vec2 a) { return std::sqrt(Dot(a, a)); }
inline float Length(Vec3 a) { return std::sqrt(Dot(a, a)); }
inline float Distance(Vec2 a, Vec2 b) { return Length(a - b); }
// A length of 1e-5 or less gives the zero vector rather than a huge factor, so the result does not
// always have length 1.
inline Vec3 Normalised(Vec3 a) {
  const float l = Length(a);
  return l > 1e-5f ? a * (1 / l) : Vec3{};
}
constexpr float Mix(float a, float b, float t) { return a + (b - a) * t; }  // t is not clamped
constexpr Vec3 Mix(Vec3 a, Vec3 b, float t) { return a + (b - a) * t; }

// A turn in space. Angles are counter-clockwise as the viewer sees them (x right, y up, z into the screen).
struct Quat {
  float x = 0, y = 0, z = 0, w = 1;
  // Half the angle goes in because applying a quaternion uses it twice: 180 degrees gives x = 1
  // and w near 0.
  static Quat AboutX(float degrees) {
    return {std::sin(degrees * kDegrees / 2), 0, 0, std::cos(degrees * kDegrees / 2)};
  }
  static Quat AboutZ(float degrees) {
    return {0, 0, std::sin(degrees * kDegrees / 2), std::cos(degrees * kDegrees / 2)};
  }
  static Quat Looking(Vec3 forward, Vec3 up);  // +z along forward
  bool operator==(const Quat&) const = default;
};
constexpr Quat operator*(Quat a, Quat b) {
  return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y - a.x * b.z + a.y * b.w + a.z * b.x,
          a.w * b.z + a.x * b.y - a.y * b.x + a.z * b.w, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}
// Flipping the axis undoes a turn only for a quaternion of length 1, since nothing is divided by
// the length here.
constexpr Quat Inverse(Quat q) { return {-q.x, -q.y, -q.z, q.w}; }
// Needs length 1 too. For 90 degrees about z and v = (1, 0, 0), t is (0, 1.414, 0); t * q.w adds
// (0, 1, 0) and the last cross product takes away (1, 0, 0), leaving (0, 1, 0).
constexpr Vec3 operator*(Quat q, Vec3 v) {
  const Vec3 u{q.x, q.y, q.z}, t = Cross(u, v) * 2;
  return v + t * q.w + Cross(u, t);
}

// Column by column, as the graphics library wants it.
struct Mat4 {
  // Row r of column c lies at m[c * 4 + r]; a new matrix is the identity.
  std::array<float, 16> m{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
};
Mat4 operator*(const Mat4& a, const Mat4& b);

struct Colour {
  float r = 1, g = 1, b = 1, a = 1;
  // The top eight bits of rgb are ignored: 0xFF8000 gives r = 1, g = 128 / 255 and b = 0.
  static constexpr Colour Hex(std::uint32_t rgb, float alpha = 1) {
    return {static_cast<float>(rgb >> 16 & 255) / 255, static_cast<float>(rgb >> 8 & 255) / 255,
            static_cast<float>(rgb & 255) / 255, alpha};
  }
  constexpr Colour WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  bool operator==(const Colour&) const = default;
};
constexpr Colour kWhite{1, 1, 1}, kBlack{0, 0, 0};
constexpr Colour Mix(Colour a, Colour b, float t) {
  return {Mix(a.r, b.r, t), Mix(a.g, b.g, t), Mix(a.b, b.b, t), Mix(a.a, b.a, t)};
}

struct Box2 {  // a rectangle by its lower left corner
  float x = 0, y = 0, width = 0, height = 0;
  constexpr Vec2 centre() const { return {x + width / 2, y + height / 2}; }
  // The edges count as inside, so two boxes that touch both hold a point on their shared edge.
  constexpr bool Contains(Vec2 p) const { return p.x >= x && p.x <= x + width && p.y >= y && p.y <= y + height; }
  bool operator==(const Box2&) const = default;
};

}  // namespace engine
