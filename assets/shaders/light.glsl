// The window's light on balls and sticks. World: x right, y up, z into the screen.
const vec3 kWindow = vec3(-0.4508, 0.6438, -0.6175);  // from the board to the window

// For the cosine between window and eye: what makes the way halfway between them as long as 1.
float Halfway(float window_to_eye) { return inversesqrt(1.36 + 1.2 * window_to_eye); }

// to_window, outwards and facing: the normal's cosines to the window, to the way out of the board and to the eye.
vec3 Lit(vec3 colour, vec3 ground, float to_window, float outwards, float facing, float halfway) {
  float pale = smoothstep(0.10, 0.45, dot(colour, vec3(0.2126, 0.7152, 0.0722)));  // 0 for dark things
  float lit = smoothstep(-0.78, 0.85, to_window), up = 0.5 + 0.5 * outwards, low = 1.0 - up;
  float sheen = max(to_window + 0.6 * facing, 0.0) * halfway, s2 = sheen * sheen, s4 = s2 * s2;
  float white = (0.09 - 0.07 * pale) * up * lit + (0.11 - 0.05 * pale) * s4 * s4 * s2;  // the room, the sheen
  vec3 c = colour * mix(vec3(0.60, 0.63, 0.70), vec3(1.35 - 0.35 * pale), lit) +        // shade to light
           ground * ((0.07 + 0.13 * pale) * low * low) + white;                         // the table
  float r = 1.0 - facing, r2 = r * r;
  return mix(c, ground, r2 * r2 * (0.14 + 0.26 * r));                                   // the rim: near a power of 4.5
}
