// The atlas with the distance fields of all glyphs and drawings.
uniform sampler2D atlas;

const float kReach = 6.0;  // pixels from the edge to the field's end

// How much of a pixel is covered there; right and up: how far the next ones lie. An edge is never softer than the field
// reaches, or small drawings would stand in a grey box.
float Covered(vec2 spot, vec2 right, vec2 up) {
  float sharp = max(inversesqrt(0.5 * (dot(right, right) + dot(up, up))), 0.5 / kReach);
  float inside = (texture(atlas, spot / vec2(textureSize(atlas, 0))).r - 0.5) * 2.0 * kReach;
  return clamp(0.5 + inside * sharp, 0.0, 1.0);
}
