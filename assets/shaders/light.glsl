// The window's light on balls and sticks. World: x right, y up, z into the screen.
const vec3 kWindow = vec3(-0.4508, 0.6438, -0.6175);  // from the board to the window

// 0 for dark things, 1 for pale ones
float Paleness(vec3 colour) { return smoothstep(0.10, 0.45, dot(colour, vec3(0.2126, 0.7152, 0.0722))); }

// to_window, up and facing: the normal along the window, out of the board, and towards the eye; sheen: along what lies
// halfway between window and eye.
vec3 Lit(vec3 colour, float pale, vec3 ground, float to_window, float outwards, float facing, float sheen) {
  float lit = smoothstep(-0.78, 0.85, to_window), up = 0.5 + 0.5 * outwards, low = 1.0 - up;
  vec3 c = colour * mix(vec3(0.60, 0.63, 0.70), vec3(mix(1.35, 1.0, pale)), lit);       // shade to light
  c += mix(0.09, 0.02, pale) * up * lit + ground * (mix(0.07, 0.20, pale) * low * low);  // the room, the table
  float s2 = sheen * sheen, s4 = s2 * s2;
  c += mix(0.11, 0.06, pale) * s4 * s4 * s2;
  float r = 1.0 - facing, r2 = r * r;
  return mix(c, ground, 0.4 * r2 * r2 * sqrt(r));                                        // the rim
}
