// A ball or a rod on a flat piece that faces the eye: the sphere's or cylinder's surface is worked out for each pixel.
#include "light.glsl"

#ifdef VERTEX
layout(location = 0) in vec3 place;
layout(location = 1) in vec3 at;      // across, along; the rod's length: all in radii
layout(location = 2) in vec3 across;
layout(location = 3) in vec3 along;
layout(location = 4) in vec3 size;    // radius; radius by distance (balls); radii to a pixel
layout(location = 5) in vec4 colour;
uniform mat4 view;
uniform vec4 eye;                     // its place, or with w 0 the way to it
out vec3 spot, bulk, window, back, sight;
out vec4 paint;
out float pale;

void main() {
  vec3 towards = cross(along, across);
  vec3 v = eye.xyz - place * eye.w;
  spot = at;
  bulk = size;
  window = vec3(dot(across, kWindow), dot(along, kWindow), dot(towards, kWindow));
  back = vec3(across.z, along.z, towards.z);
  sight = vec3(dot(across, v), dot(along, v), dot(towards, v));
  paint = colour;
  pale = Paleness(colour.rgb);
  gl_Position = view * vec4(place, 1.0);
}
#else
in vec3 spot, bulk, window, back, sight;
in vec4 paint;
in float pale;
uniform vec3 ground;
uniform vec2 depth;  // how it changes along the view, for parallel and for central projection
#ifdef ART
uniform sampler2D art;
#endif
out vec4 pixel;

void main() {
  vec2 at = vec2(spot.x, spot.y - clamp(spot.y, 0.0, spot.z));
  float k = bulk.y, soft = bulk.z, rho = length(at);
  float cover = clamp((1.0 - rho) / soft + 0.5, 0.0, 1.0) - clamp((-1.0 - rho) / soft + 0.5, 0.0, 1.0);
  // Where the edge cuts a pixel, what shows is the middle of the covered part.
  at *= min(1.0, (1.0 + rho - 0.5 * soft) / (2.0 * rho + 1e-6));
  float h = sqrt(max(1.0 - dot(at, at), 0.0)), near = 1.0 / (1.0 + k * h), m = sqrt(1.0 - k * k);
  vec3 n = vec3(at * m, k + h) * near;
  vec3 v = normalize(sight);
  float to_window = dot(n, window), facing = max(dot(n, v), 0.0);
  float sheen = max(to_window + 0.6 * facing, 0.0) * inversesqrt(1.36 + 1.2 * dot(window, v));
  vec3 c = paint.rgb;
#ifdef ART
  vec4 a = texture(art, spot.xy * 0.5 + 0.5);
  c = mix(c, a.rgb, a.a);
#endif
  pixel = vec4(Lit(c, pale, ground, to_window, -dot(n, back), facing, sheen), cover * paint.a);
  float lift = bulk.x * m * m * h * near / sight.z;  // from the flat piece to the surface, along the sight
  gl_FragDepth = gl_FragCoord.z - depth.x * lift - depth.y * gl_FragCoord.w * lift / (1.0 - lift);
}
#endif
