// A picture made of pixels, or with DRAWN a drawing, tinted.
#ifdef VERTEX
layout(location = 0) in vec3 place;
layout(location = 1) in vec2 at;
layout(location = 4) in vec4 colour;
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
#ifdef DRAWN
#include "drawn.glsl"
#else
uniform sampler2D picture;
#endif
uniform vec3 fade;
out vec4 pixel;

void main() {
  float shown = 1.0 - fade.z * clamp((fade.x - gl_FragCoord.y) * fade.y, 0.0, 1.0);
#ifdef DRAWN
  vec4 colour = Drawn(spot, dFdx(spot), dFdy(spot));
#else
  vec4 colour = texture(picture, spot);
#endif
  pixel = colour * paint * shown;  // the colours come times alpha
}
#endif
