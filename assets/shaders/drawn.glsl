// A drawing's parts, from their distance fields in the atlas: crisp at any size.
uniform sampler2D atlas;
uniform int count;
uniform vec4 places[8], colours[8], shades[8];  // pixels of the atlas, y down; from the upper left to the lower right

const float kReach = 6.0;

// The colour, times alpha, at a place of its box; right and up: how far the next pixels lie from there.
vec4 Drawn(vec2 at, vec2 right, vec2 up) {
  vec2 size = places[0].zw;
  right *= size, up *= size;
  float sharp = inversesqrt(0.5 * (dot(right, right) + dot(up, up)));
  vec4 sum = vec4(0.0);
  for (int i = 0; i < count; ++i) {
    vec2 spot = places[i].xy + vec2(at.x, 1.0 - at.y) * size;
    float d = (0.5 - texture(atlas, spot / vec2(textureSize(atlas, 0))).r) * 2.0 * kReach;
    vec4 colour = mix(colours[i], shades[i], 0.5 + 0.5 * (at.x - at.y));
    colour.a *= clamp(0.5 - d * sharp, 0.0, 1.0);
    sum = vec4(colour.rgb * colour.a, colour.a) + sum * (1.0 - colour.a);
  }
  return sum;
}
