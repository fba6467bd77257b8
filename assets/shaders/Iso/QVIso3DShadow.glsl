// The soft shadow of a ball or a rod, laid on the floor. Blended by minimum, so that overlapping ones never add up.
#ifdef VERTEX
layout(location = 0) in vec3 place;
layout(location = 1) in vec3 at;  // across, along; the rod's length: all in radii
layout(location = 2) in vec2 shade;  // its strength; how squarely the light meets the rod
uniform mat4 view;
out vec3 spot;
flat out vec2 dark;

void main() {
  spot = at;
  dark = shade;
  gl_Position = view * vec4(place, 1.0);
}
#else
#include "grain.glsl"
in vec3 spot;
flat in vec2 dark;
uniform vec3 ground;
out vec4 pixel;

void main() {
  vec2 at = vec2(spot.x, spot.y - clamp(spot.y, 0.0, spot.z));
  float d = dark.y * (1.0 - dot(at, at));
  pixel = d > 0.0 ? vec4(ground * (1.0 - dark.x * d * d * (3.0 - 2.0 * d)) + Grain(), 1.0) : vec4(1.0);
}
#endif
