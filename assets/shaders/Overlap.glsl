// On an image over the whole screen: the struck shot as a plain disc of the other ink. Places and radius are shares of the
// screen, the radius of its width; a radius below 0 hides it.
#ifdef VERTEX
layout(location = 0) in vec3 place;
layout(location = 1) in vec2 at;
uniform mat4 view;
out vec2 spot;

void main() {
  spot = at;
  gl_Position = view * vec4(place, 1.0);
}
#else
in vec2 spot;
uniform vec4 _SetDarkColor, _Circle1Pos, _Circle1Radius;
out vec4 pixel;

void main() {
  vec2 share = vec2(length(vec2(dFdx(spot.x), dFdy(spot.x))), length(vec2(dFdx(spot.y), dFdy(spot.y))));
  float inside = _Circle1Radius.x / share.x - length((spot - _Circle1Pos.xy) / share);
  vec3 ink = _SetDarkColor.x > 1.5   ? vec3(0.941, 0.227, 0.118)
             : _SetDarkColor.x > 0.5 ? vec3(0.086, 0.122, 0.161)
                                     : vec3(0.929, 0.922, 0.871);
  pixel = vec4(ink, 1.0) * clamp(inside + 0.5, 0.0, 1.0) * step(0.0, _Circle1Radius.x);
}
#endif
