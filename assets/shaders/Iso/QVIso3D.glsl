// A ball, or a rod with round ends, on a flat piece through its middle. For each pixel the sight is followed from the piece
// to the surface; all lengths on the way are in radii.
// MEETS: a ball that cuts into another one, drawn before it. BEHIND: the flat disc of what another one hides of it.
#include "light.glsl"
#if defined(MEETS) || defined(BEHIND)
#define PAIR
uniform vec4 other;  // its place and radius
#endif

#ifdef VERTEX
layout(location = 0) in vec3 place;
layout(location = 1) in vec3 at;      // across, along; the rod's length
layout(location = 2) in vec3 across;
layout(location = 3) in vec3 along;
layout(location = 4) in vec3 size;    // radius; radius by distance (balls); pixels to a radius
layout(location = 5) in vec4 colour;
layout(location = 6) in vec4 seams;   // at a rod's two ends, the slopes of the lines that bound its own part
uniform mat4 view;
uniform vec4 eye;                     // its place, or with w 0 the way to it
out vec4 spot;                        // at; the sight's part along the rod
out vec4 window, back;                // of the normal, by its parts; the sight's part out of the piece; for the sheen
out vec2 near;  // pixels to a radius, and the distance: they change along a rod
flat out vec2 bulk;
flat out vec4 paint, parts;
#ifdef PAIR
out vec3 from_other, to_eye;
flat out float pixels;  // to a unit
#endif

void main() {
  vec3 towards = cross(along, across), v = eye.xyz - place * eye.w;
  float away = length(v), k = size.y;
#ifdef PAIR
  from_other = place - other.xyz, to_eye = v, pixels = size.z / size.x;
#endif
  v /= away;
  spot = vec4(at, at.z > 0.0 ? dot(along, v) : 0.0);
  window = vec4(dot(across, kWindow), dot(along, kWindow), dot(towards, kWindow), at.z > 0.0 ? dot(towards, v) : 1.0);
  back = vec4(-across.z, -along.z, -towards.z, Halfway(dot(kWindow, v)));
  near = vec2(size.z, away);
  bulk = vec2(k, size.x * (1.0 - k * k));
  paint = vec4(colour.rgb, colour.a * min(1.0, 2.0 * size.z));  // thinner than a pixel: fainter
  parts = seams;
  gl_Position = view * vec4(place, 1.0);
}
#else
#include "grain.glsl"
in vec4 spot, window, back;
in vec2 near;
flat in vec2 bulk;
flat in vec4 paint, parts;
uniform vec3 ground;
uniform vec2 finish;  // makes the alpha that is written
uniform vec2 depth;  // how it changes along the view, for parallel and for central projection
#ifdef DRAWN
#include "drawn.glsl"
#endif
out vec4 pixel;
#ifdef PAIR
in vec3 from_other, to_eye;
flat in float pixels;

// How much of the pixel the other ball covers, and how far its surface lies from the piece, as a share of the way to the eye.
vec2 Other() {
  float away = length(to_eye), along = dot(from_other, to_eye) / away;
  float past = sqrt(max(dot(from_other, from_other) - along * along, 0.0));
  float lift = sqrt(max(other.w * other.w - past * past, 0.0)) - along;
  return vec2(clamp((other.w - past) * pixels + 0.5, 0.0, 1.0), lift / away);
}
#endif

const float kNoSeam = -50.0;  // and below

// How far the surface lies within the rod's own part at an end, in radii; away: along the rod.
float Within(vec2 slopes, float away, float aside) {
  float slope = aside > 0.0 ? slopes.x : slopes.y;
  return slopes.x < kNoSeam ? 1e3 : (away - slope * aside) * inversesqrt(1.0 + slope * slope);
}

void main() {
  float k = bulk.x, out_of = window.w, along = spot.w, middle = 1.0 - spot.x * spot.x;
  float met = spot.y + along / out_of * sqrt(max(middle, 0.0));  // where the sight meets the rod's side
  float past = spot.y - clamp(met, 0.0, spot.z);
  bool round_end = met < 0.0 || met > spot.z;
  float inner = round_end ? middle - past * past * out_of * out_of : middle;
  float inside = inner * (0.5 + inner * (0.125 + 0.0625 * inner));  // the way to the edge, near it
  float cover = min(inside * near.x + 0.5, 1.0);
#ifdef MEETS  // what is left out has no slope, and along the seam it is needed
  cover = max(cover, 0.0);
#else
  if (cover <= 0.0) discard;
#endif
  // Where the edge cuts a pixel, what shows is the middle of the covered part.
  float cut = 0.5 * inside + 0.25 / near.x, h = sqrt(max(max(inner, cut * (2.0 - cut)), 0.0));
  float lift = round_end ? h - past * along : h / out_of, flatter = 1.0 / (1.0 + k * h);
#ifdef BEHIND
  pixel = vec4(paint.rgb, paint.a * cover * Other().x);
#else
  vec3 n = vec3(spot.x * flatter, round_end ? (past + lift * along) * flatter : 0.0, lift * out_of + k * (1.0 - h * h)), c = paint.rgb;
#ifdef DRAWN
  vec4 a = Drawn(spot.xy * 0.5 + 0.5, vec2(0.5 / near.x, 0.0), vec2(0.0, 0.5 / near.x));
  c = c * (1.0 - a.a) + a.rgb;
#endif
  pixel = vec4(Lit(c, ground, dot(n, window.xyz), dot(n, back.xyz), round_end ? h : h * out_of, back.w) + Grain(),
               finish.x + finish.y * paint.a * cover);
  float away = spot.y + lift * along;
  if (round_end && spot.z > 0.0) lift -= 0.02;  // where two rods join, the sides win over the ends
  if (max(parts.x, parts.z) > kNoSeam) {
    float aside = n.x * back.z - n.z * back.x;
    float within = min(Within(parts.xy, away, aside), Within(parts.zw, spot.z - away, -aside));
    pixel.a *= clamp(within * near.x * sqrt(1.0 - along * along) + 0.5, 0.0, 1.0);
    if (pixel.a <= 0.0) discard;
    lift += 0.15 * clamp(2.0 - within, 0.0, 1.0);  // along the seam both share the pixel
  }
#endif
  lift *= bulk.y / near.y * flatter;  // now a share of the way to the eye
#ifdef MEETS
  vec2 there = Other();
  float nearer = lift - there.y;
  pixel.a *= 1.0 - there.x * clamp(0.5 - nearer / fwidth(nearer), 0.0, 1.0);
  if (pixel.a <= 0.0) discard;
  if (there.x > 0.0) lift = max(lift, there.y + 1e-5);  // along the seam both share the pixel
#endif
  gl_FragDepth = gl_FragCoord.z - lift * (depth.x + depth.y * gl_FragCoord.w / (1.0 - lift));
}
#endif
