// A mesh of any shape in the board's light; one without normals is flat.
#include "light.glsl"

#ifdef VERTEX
layout(location = 0) in vec3 place;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec4 at;
layout(location = 3) in vec4 colour;
uniform mat4 view;
uniform vec4 eye;
out vec3 outwards, sight;
out vec4 paint;
out vec2 spot;

void main() {
  outwards = normal;
  spot = at.xy;
  sight = eye.xyz - place * eye.w;
  paint = colour;
  gl_Position = view * vec4(place, 1.0);
}
#else
in vec3 outwards, sight;
in vec4 paint;
in vec2 spot;
uniform vec3 ground;
#ifdef ART
uniform sampler2D art;
#endif
out vec4 pixel;

void main() {
  pixel = paint;
#ifdef ART
  vec4 a = texture(art, spot);
  pixel.rgb = pixel.rgb * (1.0 - a.a) + a.rgb;
#endif
  if (dot(outwards, outwards) < 0.25) return;
  vec3 n = normalize(outwards), v = normalize(sight);
  pixel.rgb = Lit(pixel.rgb, ground, dot(n, kWindow), -n.z, max(dot(n, v), 0.0), Halfway(dot(kWindow, v)));
}
#endif
