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
uniform sampler2D atlas;
out vec4 pixel;

const float kReach = 6.0;

void main() {
  vec2 right = dFdx(spot), up = dFdy(spot);
  float d = (0.5 - texture(atlas, spot / vec2(textureSize(atlas, 0))).r) * 2.0 * kReach;
  pixel = vec4(paint.rgb, paint.a * clamp(0.5 - d * inversesqrt(0.5 * (dot(right, right) + dot(up, up))), 0.0, 1.0));
}
#endif
