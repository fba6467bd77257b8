// A ball or a rod on a flat piece that faces the eye: the sphere's or cylinder's surface is worked out for each pixel.
#include "light.glsl"

#ifdef VERTEX
layout(location = 0) in vec3 place;
layout(location = 1) in vec3 at;      // across, along; the rod's length: all in radii
layout(location = 2) in vec3 across;
layout(location = 3) in vec3 along;
layout(location = 4) in vec3 size;    // radius; radius by distance (balls); pixels to a radius
layout(location = 5) in vec4 colour;
uniform mat4 view;
uniform vec4 eye;                     // its place, or with w 0 the way to it
out vec3 spot;
out vec4 window, back;                // of the normal, by its parts; how squarely the eye sees the middle; for the sheen
flat out vec3 bulk;
flat out vec4 paint;

void main() {
  vec3 towards = cross(along, across), v = eye.xyz - place * eye.w;
  float away = length(v), k = size.y;
  v /= away;
  spot = at;
  window = vec4(dot(across, kWindow), dot(along, kWindow), dot(towards, kWindow), dot(towards, v));
  back = vec4(-across.z, -along.z, -towards.z, Halfway(dot(kWindow, v)));
  bulk = vec3(k, size.z, size.x * (1.0 - k * k) / (away * window.w));
  paint = vec4(colour.rgb, colour.a * min(1.0, 2.0 * size.z));  // thinner than a pixel: fainter
  gl_Position = view * vec4(place, 1.0);
}
#else
in vec3 spot;
in vec4 window, back;
flat in vec3 bulk;
flat in vec4 paint;
uniform vec3 ground;
uniform vec2 depth;  // how it changes along the view, for parallel and for central projection
#ifdef ART
uniform sampler2D art;
#endif
out vec4 pixel;

void main() {
  vec2 at = vec2(spot.x, spot.y - clamp(spot.y, 0.0, spot.z));
  float k = bulk.x, inner = 1.0 - dot(at, at);
  float inside = inner * (0.5 + inner * (0.125 + 0.0625 * inner));  // 1 - length(at), near the edge
  // Where the edge cuts a pixel, what shows is the middle of the covered part.
  float middle = 0.5 * inside + 0.25 / bulk.y, h = sqrt(max(inner, middle * (2.0 - middle))), flatter = 1.0 - k * h;
  vec3 n = vec3(at * flatter, h + k * (1.0 - h * h)), c = paint.rgb;
#ifdef ART
  vec4 a = texture(art, spot.xy * 0.5 + 0.5);
  c = c * (1.0 - a.a) + a.rgb;
#endif
  pixel = vec4(Lit(c, ground, dot(n, window.xyz), dot(n, back.xyz), h * window.w, back.w),
               paint.a * min(inside * bulk.y + 0.5, 1.0));
  float lift = bulk.z * h * flatter;  // from the flat piece to the surface, as a share of the way to the eye
  gl_FragDepth = gl_FragCoord.z - lift * (depth.x + depth.y * gl_FragCoord.w * (1.0 + lift));
}
#endif
