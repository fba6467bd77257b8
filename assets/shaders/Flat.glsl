// Everything flat: boxes, discs, strokes, glyphs; with RICH also arcs and soft shadows, with ACROSS lines
// that carry a texture. How far a pixel lies from the edge makes its cover.
#ifdef VERTEX
layout(location = 0) in vec3 place;
layout(location = 1) in vec2 at;     // from the shape's middle; a glyph's: pixels of the atlas
layout(location = 2) in vec4 shape;  // half width, half height, corner, outline; a glyph's half width is below 0
layout(location = 3) in vec3 extra;  // blur; sine and cosine of half the angle that is drawn of an arc around +y
layout(location = 4) in vec4 colour;
uniform mat4 view;
out vec2 spot;
out vec4 form;
out vec3 more;
out vec4 paint;

void main() {
  spot = at;
  form = shape;
  more = extra;
  paint = colour;
  gl_Position = view * vec4(place, 1.0);
}
#else
in vec2 spot;
in vec4 form;
in vec3 more;
in vec4 paint;
#include "field.glsl"
uniform vec2 finish;  // makes the alpha that is written
uniform vec3 fade;    // fades out from this height down, over so much, by so much
out vec4 pixel;

void main() {
  vec2 right = dFdx(spot), up = dFdy(spot);
  float cover;
  if (form.x < 0.0) {
    cover = Covered(spot, right, up);
  } else {
    vec2 side = vec2(spot.x < 0.0 ? -1.0 : 1.0, spot.y < 0.0 ? -1.0 : 1.0);
    vec2 q = abs(spot) - form.xy + form.z, out_q = max(q, 0.0);
    float away = length(out_q), d = away + min(max(q.x, q.y), 0.0) - form.z, thick = 2.0 * min(form.x, form.y);
    vec2 slope = side * (away > 0.0 ? out_q / away : q.x > q.y ? vec2(1.0, 0.0) : vec2(0.0, 1.0));
    float a_pixel = length(vec2(dot(slope, right), dot(slope, up)));
    if (form.w > 0.0) {  // a ring, or an arc with round ends
      thick = form.w;
      d = abs(d + 0.5 * thick) - 0.5 * thick;
#ifdef RICH
      if (more.z * abs(spot.x) > more.y * spot.y)
        d = length(vec2(abs(spot.x), spot.y) - more.yz * (form.x - 0.5 * thick)) - 0.5 * thick;
    } else if (more.z > -0.9999) {  // a piece of a pie
      vec2 p = vec2(abs(spot.x), spot.y);
      float off = length(p - more.yz * clamp(dot(p, more.yz), 0.0, form.x));
      d = max(d, off * sign(more.z * p.x - more.y * p.y));
#endif
    }
    cover = clamp(0.5 - d / a_pixel, 0.0, 1.0) - clamp(0.5 - (d + thick) / a_pixel, 0.0, 1.0);
#ifdef ACROSS  // a texture tells how the line fades from side to side
    float from_side = form.z > 0.0 ? d : abs(spot.y) - form.y;
    cover = d < 0.0 ? texture(atlas, vec2(0.5, 1.0 + from_side / thick)).a : 0.0;
#endif
#ifdef RICH
    float t = d / max(more.x, 1e-6);
    if (more.x > 0.0) cover = 1.0 / (1.0 + exp(t * (1.5976 + 0.07056 * t * t)));  // as blurred: the normal distribution's tail
#endif
  }
  float shown = 1.0 - fade.z * clamp((fade.x - gl_FragCoord.y) * fade.y, 0.0, 1.0);
  pixel = vec4(paint.rgb, finish.x + finish.y * paint.a * cover * shown);
}
#endif
