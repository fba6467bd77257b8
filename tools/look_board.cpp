/*
 * Builds a board scene: a large ball in the middle, sticks out to smaller balls around it, and a
 * column of balls below, some with words bent round their surface. MakeBoard comes first, since
 * its root holds all parts and its camera's pose decides which way each print faces. Print lays
 * the words out flat, has Wrapped bend their glyphs over a unit sphere, then moves, turns and
 * scales that mesh to fit its ball.
 */
#include "tools/look.h"

using namespace engine;

namespace look {
namespace {

// kHalfField is a tangent, that of 17.5 degrees, so kHalfHeight / kHalfField, about 16.02, is the
// distance at which 5.05 units fill half of a 35 degree view.
constexpr float kYaw = 10, kElevation = 30, kHalfHeight = 5.05f, kHalfField = 0.3152987888789835f;
constexpr float kHub = 0.675f, kDot = 0.1495f, kFontUnit = 0.0425f;

// --- numbers printed on balls
Vec3 Wrap(Vec2 flat) {
  // The flat length is taken as an angle in radians from the front point {0, 0, -1}, so {0.5, 0}
  // lands at about {0.479, 0, -0.878}. The cap of 1.5 lies just short of a quarter turn and keeps
  // far points on the near half; the tiny lengths are caught to avoid dividing by zero.
  const float l = Length(flat), g = std::min(l, 1.5f);
  return l < 1e-4f ? Vec3{0, 0, -1} : Vec3{flat.x / l * std::sin(g), flat.y / l * std::sin(g), -std::cos(g)};
}

std::shared_ptr<Mesh> Wrapped(const Text& text, Vec2 at, float radius) {
  constexpr int kGrid = 8;
  auto mesh = std::make_shared<Mesh>();
  for (const Glyph& glyph : text.glyphs()) {
    // All glyphs share one mesh, so each one's indices start after the points already there, 81 to
    // a glyph.
    const auto base = static_cast<std::uint32_t>(mesh->positions.size());
    for (int i = 0; i <= kGrid; ++i)
      for (int k = 0; k <= kGrid; ++k) {
        const float u = static_cast<float>(k) / kGrid, v = static_cast<float>(i) / kGrid;
        const Vec2 flat{Mix(glyph.bottom_left.x, glyph.top_right.x, u), Mix(glyph.bottom_left.y, glyph.top_right.y, v)};
        // Dividing by the radius turns distances on the ball into angles; the mesh keeps radius 1
        // until Print scales it.
        mesh->positions.push_back(Wrap((flat + at) * (1 / radius)));
        mesh->uv0.push_back({Mix(glyph.uv_bottom_left.x, glyph.uv_top_right.x, u),
                             Mix(glyph.uv_bottom_left.y, glyph.uv_top_right.y, v), 0, 0});
      }
    for (std::uint32_t i = 0; i < kGrid; ++i)
      for (std::uint32_t k = 0; k < kGrid; ++k) {
        // 9 is kGrid + 1, the points in a row, so c + 9 lies straight above c and c + 10 above its
        // right neighbour. These numbers must change along with kGrid.
        const std::uint32_t c = base + 9 * i + k;
        for (const std::uint32_t corner : {c, c + 9, c + 10, c + 10, c + 1, c}) mesh->triangles.push_back(corner);
      }
  }
  return mesh;
}

struct Board {
  Ref<Object> root;
  Ref<Camera> eye;
  Colour ink, paper;

  Object& AddBall(Vec2 at, float radius, Colour colour) const {
    Object& o = Object::Make("Ball", root);
    o.set_position(at);
    auto& ball = o.add<Ball>();
    ball.radius = radius;
    ball.colour = colour;
    return o;
  }
  void Stick(Vec2 from, Vec2 to) const {
    auto& tube = Object::Make("Stick", root).add<Tube>();
    tube.points = {from, to};
    tube.radius = 0.0105f;
    tube.colour = ink;
    tube.sorting_order = -1;
  }
  // The ball must have its radius and final place by now: the print hangs from the root, not from
  // the ball, and would stay behind if the ball moved later.
  void Print(Object& ball, const std::string& words, float size, float spacing, Vec2 at, float tilt) const {
    Text& text = Object::Make("Label", ball).add<Text>();
    text.forced_off = true;
    text.unit = kFontUnit;
    text.style.weight = 700;
    text.style.size = size;
    text.style.spacing = spacing;
    text.set_text(words);
    const float radius = ball.find<Ball>()->radius;
    Object& print = Object::Make("Print", root);
    print.set_position(ball.world_position());
    const Quat turn = eye->object().world_rotation();
    // Looking from the eye to this very ball, not along the camera's axis, brings the print's -Z
    // side to face the eye even for balls away from the middle of the view.
    print.set_rotation(Quat::Looking(ball.world_position() - eye->object().world_position(), turn * Vec3{0, 1, 0}) *
                       Quat::AboutX(tilt));
    // Slightly larger than the ball, so that the two surfaces do not coincide: on the hub the
    // print floats about 0.008 above.
    print.set_scale(radius * 1.012f);
    MeshView& view = print.add<MeshView>();
    const float off = text.ink().centre().x;  // what is seen is centred, not its spaces
    view.mesh = Wrapped(text, at - Vec2{off, 0}, radius);
    view.material = text.glyph_material();
    view.colour = paper.WithAlpha(0.955f);
    view.sorting_order = 1;
  }
};

Board MakeBoard(Colour ground, Colour ink, Colour paper, float shadow) {
  Board board;
  board.root = Object::Make("Board");
  board.ink = ink;
  board.paper = paper;
  Camera& eye = Object::Make("Camera", board.root).add<Camera>();
  board.eye = eye;
  eye.orthographic = false;
  eye.background = ground;
  const Quat turn = Quat::AboutZ(-kYaw) * Quat::AboutX(-(90 - kElevation));
  eye.object().set_rotation(turn);
  // Backs away from the origin along the line of sight; the two small numbers shift the eye along
  // its own right and up axes.
  eye.object().set_position(turn * Vec3{0.0437f, 0.0007f, -kHalfHeight / kHalfField});
  board_light() = {ground, {0.73f, -1.0426f}, 1.5f * kDot, shadow};
  return board;
}

}  // namespace

void RingLevel(Colour ground, Colour ink, Colour paper, float shadow) {
  const Board board = MakeBoard(ground, ink, paper, shadow);
  const Vec2 centre{0, -0.2515f};
  Object& hub = board.AddBall(centre, kHub, ink);
  board.Print(hub, "34", 18.6f, -4.5f, {0, 0.03f}, 14);
  board.Print(hub, "LEVEL", 2.9f, 8, {0, -0.365f}, 14);
  constexpr struct {
    float angle;
    const char* number;
  } kDots[] = {{97, ""}, {52, "7"}, {131, ""}, {18, ""}, {168, "6"}, {-22, ""}, {-146, ""}, {-59, "8"}};
  for (const auto& dot : kDots) {
    const Vec2 at = centre + Vec2{std::cos(dot.angle * kDegrees), std::sin(dot.angle * kDegrees)} * 2;
    board.Stick(centre, at);
    Object& ball = board.AddBall(at, kDot, ink);
    // An empty number leaves the ball bare. Size times unit gives 0.155 whatever kFontUnit is.
    if (*dot.number) board.Print(ball, dot.number, 0.155f / kFontUnit, 0, {}, 0);
  }
  for (int i = 0; i < 5; ++i)
    board.Print(board.AddBall({0, -2.7261f - 0.5f * static_cast<float>(i)}, kDot, ink), std::to_string(5 - i),
                0.155f / kFontUnit, 0, {}, 0);
}

}  // namespace look
