// A rod of few pixels: lit at its sides, with what lies between them mixed.
#include "light.glsl"

#ifdef VERTEX
layout(location = 0) in vec3 place;
layout(location = 1) in vec3 at;  // across, along; the rod's length: all in radii
layout(location = 2) in vec3 across;
layout(location = 3) in vec3 along;
layout(location = 4) in vec3 size;  // radius; nothing; pixels to a radius
layout(location = 5) in vec4 colour;
uniform mat4 view;
uniform vec4 eye;  // its place, or with w 0 the way to it
uniform vec3 ground;
out vec4 spot;     // at; pixels to a radius
out vec4 paint;

vec3 LitAt(float side, vec3 towards, vec3 v) {
  vec3 n = side * across + sqrt(1.0 - side * side) * towards;
  return Lit(colour.rgb, ground, dot(n, kWindow), -n.z, max(dot(n, v), 0.0), Halfway(dot(kWindow, v)));
}

void main() {
  const float kSide = 0.65;
  vec3 towards = cross(along, across), v = normalize(eye.xyz - place * eye.w);
  vec3 left = LitAt(-kSide, towards, v), right = LitAt(kSide, towards, v);
  paint = vec4(0.5 * (left + right + (right - left) * at.x / kSide), colour.a * min(1.0, 2.0 * size.z));
  spot = vec4(at, size.z);
  gl_Position = view * vec4(place + towards * size.x, 1.0);
}
#else
in vec4 spot, paint;
uniform vec2 finish;  // makes the alpha that is written
out vec4 pixel;

void main() {
  float past = spot.y - clamp(spot.y, 0.0, spot.z), inner = 1.0 - spot.x * spot.x - past * past;
  float inside = inner * (0.5 + inner * (0.125 + 0.0625 * inner));
  float cover = min(inside * spot.w + 0.5, 1.0);
  if (cover <= 0.0) discard;
  pixel = vec4(paint.rgb, finish.x + finish.y * paint.a * cover);
}
#endif
