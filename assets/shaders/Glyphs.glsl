// Glyphs carried by a mesh, such as a number wrapped on a ball.
#ifdef VERTEX
layout(location = 0) in vec3 place;
layout(location = 2) in vec2 at;  // pixels of the atlas
layout(location = 3) in vec4 colour;
uniform mat4 view;
out vec2 spot;
out vec4 paint;

void main() {
  spot = at;
  paint = colour;
  gl_Position = view * vec4(place, 1.0);
}
#else
in vec2 spot;
in vec4 paint;
#include "field.glsl"
out vec4 pixel;

void main() { pixel = vec4(paint.rgb, paint.a * Covered(spot, dFdx(spot), dFdy(spot))); }
#endif
