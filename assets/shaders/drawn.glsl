// A drawing's parts, from their distance fields in the atlas: crisp at any size.
#include "field.glsl"
uniform int count;
uniform vec4 places[8], colours[8], shades[8];  // pixels of the atlas, y down; from the upper left to the lower right

// The colour, times alpha, at a place of its box; right and up: how far the next pixels lie from there.
vec4 Drawn(vec2 at, vec2 right, vec2 up) {
  vec2 size = places[0].zw;
  right *= size, up *= size;
  vec4 sum = vec4(0.0);
  for (int i = 0; i < count; ++i) {
    vec4 colour = mix(colours[i], shades[i], 0.5 + 0.5 * (at.x - at.y));
    colour.a *= Covered(places[i].xy + vec2(at.x, 1.0 - at.y) * size, right, up);
    sum = vec4(colour.rgb * colour.a, colour.a) + sum * (1.0 - colour.a);
  }
  return sum;
}
