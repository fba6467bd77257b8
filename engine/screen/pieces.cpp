/*
 * Turns renderers and interface images into pieces on the sheet. Add sends a renderer to the
 * method for its kind, while images come in by AddImage with their box. A method gives up early on
 * what is too faint, adds vertices to the sheet's shapes or mesh, and then pushes, which settles
 * the way, grade, texture or material for what was added since the push before. That order
 * matters: vertices added between a piece and its push would be drawn as part of it. Lens, alpha
 * and ground are read by these methods and must be set before the calls.
 */
#include "engine/screen/pieces.h"

namespace engine {
namespace {

// Alpha of 0.99 and up counts as solid; at 0.001 or less a piece is dropped before it costs a
// vertex.
constexpr float kOpaque = 0.99f, kInvisible = 0.001f;
constexpr float kFinePixels = 90;  // of a ball's width, from which its colours are given grain
constexpr float kThinPixels = 2;   // of a rod's radius, up to which its light is simplified
constexpr float kShownThrough = 0.45f;

using Way = Sheet::Way;
using Grade = Sheet::Grade;

// A single white part without a shade has no colours of its own, so its cover alone, tinted by the
// caller, gives the whole picture.
bool Plain(const Picture& picture) {
  return picture.parts().size() == 1 && !picture.parts()[0].shade && picture.parts()[0].colour == kWhite;
}

Colour Shown(Colour colour, Colour tint, float alpha) {
  return {colour.r * tint.r, colour.g * tint.g, colour.b * tint.b, colour.a * tint.a * alpha};
}

constexpr float kHalfField = 0.3152987888789835f;  // tangent of half the board view's field

// The board as its 3D view sees it at rest, with a canvas unit for a unit: interface balls are drawn where they stand
// in it.
Lens BoardLens(Vec2 canvas, float pixels) {
  // The three axes are unit vectors at right angles to each other. Up has a negative z, so z grows
  // towards the floor, and the shadow of an interface ball relies on that.
  constexpr float kYaw = 10 * kDegrees, kElevation = 30 * kDegrees;
  const float cy = std::cos(kYaw), sy = std::sin(kYaw), ce = std::cos(kElevation), se = std::sin(kElevation);
  Lens lens;
  lens.right = {cy, -sy, 0};
  lens.up = {sy * se, cy * se, -ce};
  lens.forward = {sy * ce, cy * ce, se};
  lens.central = true;
  lens.near = 1;
  lens.far = 100000;
  const float far = lens.far, near = lens.near;
  const Vec3 &r = lens.right, &u = lens.up, &f = lens.forward;
  const float x = canvas.y / canvas.x / kHalfField, y = 1 / kHalfField, a = (far + near) / (far - near);
  // Written column by column, with the eye at the origin. The fourth row is forward, so w is the
  // depth of a point; depth near comes out at -1 and depth far at 1.
  lens.view.m = {r.x * x, u.x * y, f.x * a, f.x,     r.y * x,
                 u.y * y, f.y * a, f.y,     r.z * x, u.z * y,
                 f.z * a, f.z,     0,       0,       -2 * far * near / (far - near),
                 0};
  // Pixels for a unit at depth 1. Divided by the depth at which interface balls stand, canvas.y /
  // 2 / kHalfField, it gives the pixels passed in again.
  lens.pixels = pixels * canvas.y / 2 / kHalfField;
  return lens;
}

}  // namespace

// The axes carry the object's scale, so what is drawn on the plane keeps the object's own units:
// with a scale of 2 the point {3, 0} lies 6 units from the object.
Plane PlaneOf(const Object& object) {
  const Quat turn = object.world_rotation();
  const Vec3 scale = object.world_scale();
  if (turn == Quat{}) return {object.world_position(), {scale.x, 0, 0}, {0, scale.y, 0}};
  return {object.world_position(), turn * Vec3{scale.x, 0, 0}, turn * Vec3{0, scale.y, 0}};
}

// The result views either the caller's own points or points_, which the next call that transforms
// overwrites. Use it up before that and do not keep it.
std::span<const Vec3> Pieces::World(const Object& object, const std::vector<Vec3>& points, bool already) {
  if (already) return points;
  const Quat turn = object.world_rotation();
  const Vec3 scale = object.world_scale(), at = object.world_position();
  points_.clear();
  for (const Vec3 p : points) points_.push_back(at + turn * Scaled(scale, p));
  return points_;
}

void Pieces::Add(Renderer& renderer) {
  switch (renderer.kind()) {
    case Renderer::Kind::Sprite:
      return AddSprite(static_cast<Sprite&>(renderer));
    case Renderer::Kind::Text:
      return AddText(static_cast<Text&>(renderer));
    case Renderer::Kind::Line:
      return AddLine(static_cast<Line&>(renderer));
    case Renderer::Kind::Ball:
      return AddBall(static_cast<Ball&>(renderer));
    case Renderer::Kind::Tube:
      return AddTube(static_cast<Tube&>(renderer));
    case Renderer::Kind::Mesh:
      return AddMesh(static_cast<MeshView&>(renderer));
    // An image cannot be drawn from here, since its box is known only to the caller of AddImage.
    case Renderer::Kind::Image:
      return;
  }
}

// The short ways for discs, boxes and drawings hold only without a material. With one, even a disc
// goes through its texture, so that the material has a picture to work on.
void Pieces::AddPicture(const Plane& plane, Box2 box, const Picture& picture, Colour colour, const Renderer& owner,
                        const MaterialPtr& material) {
  if (!material && picture.kind() == Picture::Kind::Disc) {
    // The plane is scaled to the box so that a circle of radius 1 fills it: a box of 40 by 20
    // gives axes of 20 and 10, and the disc becomes an ellipse.
    const Plane unit{plane(box.centre()), plane.x * (box.width / 2), plane.y * (box.height / 2)};
    sheet_.shapes.Add(lens, unit, {{}, 1, 1, 1}, colour);
    return sheet_.Push(Way::Flat);
  }
  if (!material && picture.kind() == Picture::Kind::Box) {
    sheet_.shapes.Add(lens, plane, {box.centre(), box.width / 2, box.height / 2}, colour);
    return sheet_.Push(Way::Flat);
  }
  if (!material && picture.kind() == Picture::Kind::Drawing) return AddDrawing(plane, box, picture, colour);
  sheet_.shapes.AddPicture(plane, box, {0, 0}, {1, 1}, colour);
  const GLuint texture = sheet_.textures.Find(picture);
  material ? sheet_.PushOwn(Way::Picture, *material, owner.settings, texture) : sheet_.Push(Way::Picture, texture);
}

// One of a single white part is a glyph like any other.
void Pieces::AddDrawing(const Plane& plane, const Box2& box, const Picture& drawing, Colour colour) {
  const std::span<const Atlas::Cell> cells = Atlas::Get().Drawing(drawing);
  // Without a cell there is nothing to show, and cells[0] below would not exist.
  if (cells.empty()) return;
  const auto& [quad, place] = cells[0];
  const Vec2 low{quad.x, quad.y}, high{quad.x + quad.width, quad.y + quad.height};
  // The cell's quad is in shares of the box. With a box from -10 that is 20 wide, a quad at 0.25
  // of width 0.5 starts at -5 and is 10 wide.
  const Vec2 corner{box.x + low.x * box.width, box.y + low.y * box.height};
  const Vec2 size{quad.width * box.width, quad.height * box.height};
  if (Plain(drawing)) {
    const Vec2 at{static_cast<float>(place.x), static_cast<float>(place.y)};
    const Vec2 end = at + Vec2{static_cast<float>(place.width), static_cast<float>(place.height)};
    const Glyph glyph{0, corner, corner + size, {at.x, end.y}, {end.x, at.y}, colour, 0};  // y down
    sheet_.shapes.AddGlyphs(plane, {&glyph, 1}, 1);
    return sheet_.Push(Way::Flat);
  }
  // The quad serves twice here: it places the corners, and as low and high it picks the same part
  // of the drawing, so the picture is neither moved nor stretched.
  sheet_.shapes.AddPicture(plane, {corner.x, corner.y, size.x, size.y}, low, high, colour);
  sheet_.PushDrawing(Way::Picture, drawing);
}

void Pieces::AddSprite(Sprite& sprite) {
  const Colour colour = Shown(sprite.colour, sprite.tint, alpha);
  if (!sprite.picture || colour.a <= kInvisible) return;
  const Vec2 half = sprite.extents();
  AddPicture(PlaneOf(sprite.object()), {-half.x, -half.y, sprite.size.x, sprite.size.y}, *sprite.picture, colour,
             sprite, sprite.material);
}

void Pieces::AddText(Text& text) {
  // Each glyph has a colour of its own, so only a factor for their alpha is passed on.
  const float strength = alpha * text.tint.a;
  if (text.text().empty() || text.colour.a * strength <= kInvisible) return;
  sheet_.shapes.AddGlyphs(PlaneOf(text.object()), text.glyphs(), strength);
  sheet_.Push(Way::Flat);
}

void Pieces::AddLine(Line& line) {
  // The line is dropped only if even its stronger end cannot be seen; one that fades out to
  // nothing is still drawn.
  const float strongest = std::max(line.start_colour.a, line.end_colour.a) * alpha;
  if (strongest <= kInvisible) return;
  const int pieces = sheet_.shapes.AddLine(lens, World(line.object(), line.points, line.world_space), line, alpha);
  // Two different end colours count as see-through even at full alpha.
  const bool see_through = strongest < kOpaque || line.start_colour != line.end_colour;
  const Picture* across = line.texture.get();
  const GLuint texture = across ? sheet_.textures.Find(*across) : 0;
  // A single stretch without a texture has no joints at which it could overlap itself, so it can
  // go with the flat shapes.
  pieces > 1 || across ? sheet_.PushLine(PackColour(line.start_colour), see_through, texture) : sheet_.Push(Way::Flat);
}

void Pieces::AddBall(Ball& ball, const Sphere& met) {
  const Colour colour = ball.colour.WithAlpha(ball.colour.a * alpha);
  const auto [at, radius] = SphereOf(ball);
  if (colour.a <= kInvisible || radius <= 0) return;
  sheet_.shapes.AddBall(lens, at, radius, colour);
  // In front wins over see-through: a pale ball with in_front set still goes the front way.
  const Way way = ball.in_front ? Way::Front : colour.a < kOpaque ? Way::Ghost : Way::Solid;
  // The order decides what counts when several are set: a material before art, and art before the
  // plain cut with the other ball.
  if (ball.material) return sheet_.PushOwn(way, *ball.material, ball.settings, 0, met);
  if (ball.art) return sheet_.PushDrawing(way, *ball.art, met);
  if (met.radius > 0) return sheet_.PushBall(way, met);
  // A ball of radius 0.5 at 100 pixels a unit is 100 pixels wide and gets the fine grade; one of
  // radius 0.4 has 80 and does not.
  sheet_.Push(way, 0, 2 * radius * lens.PixelsAt(at) > kFinePixels ? Grade::Fine : Grade::Usual);
}

void Pieces::AddHidden(const Ball& ball, const Ball& before) {
  const auto [at, radius] = SphereOf(ball);
  const Colour own = ball.colour, over = before.colour;
  // A ball of the same colour as the one before it would not stand out through it, so it takes
  // another colour. Alpha is left out of the comparison.
  const Colour shown = own.WithAlpha(1) == over.WithAlpha(1) ? shown_through() : own;
  // Both alphas weaken it: a solid ball behind one of alpha 0.5 shows at 0.45 * 1 * 0.5 = 0.225.
  sheet_.shapes.AddBall(lens, at, radius, shown.WithAlpha(kShownThrough * own.a * over.a));
  sheet_.PushBall(Way::Behind, SphereOf(before));
}

void Pieces::AddTube(Tube& tube, const std::array<Seam, 2>& seams) {
  const Colour colour = tube.colour.WithAlpha(tube.colour.a * alpha);
  if (colour.a <= kInvisible || tube.points.size() < 2) return;
  // Points in world space come with a radius in world units. Otherwise the scale along x alone
  // sets the thickness, without its sign, as a mirrored object would give a negative radius.
  const float radius = tube.radius * (tube.world_space ? 1 : std::fabs(tube.object().world_scale().x));
  const std::span<const Vec3> points = World(tube.object(), tube.points, tube.world_space);
  const int pieces = sheet_.shapes.AddRod(lens, points, tube.loop, radius, colour, seams);
  // A see-through rod of several stretches has joints where they overlap, so it goes another way
  // than a straight one.
  const Way way = colour.a >= kOpaque ? Way::Solid : pieces > 1 ? Way::BentGhost : Way::Ghost;
  if (tube.material) return sheet_.PushOwn(way, *tube.material, tube.settings);
  // The size on screen is judged at the first point and holds for the whole tube.
  sheet_.Push(way, 0, radius * lens.PixelsAt(points[0]) < kThinPixels ? Grade::Thin : Grade::Usual);
}

// Rods and small balls only add their vertices and leave the push to the caller, so that a run of
// shadows can go together. A fine ball ends such a run with pushes of its own.
void Pieces::AddShadow(const Renderer& solid) {
  const BoardLight& light = board_light();
  if (solid.kind() == Renderer::Kind::Ball) {
    const Ball& ball = static_cast<const Ball&>(solid);
    if (!ball.casts_shadow || ball.colour.a <= kInvisible) return;
    const Vec3 at = ball.object().world_position();
    const float radius = ball.radius * std::fabs(ball.object().world_scale().x);
    const bool fine = 2 * radius * lens.PixelsAt(at) > kFinePixels;
    // Without this push the shadows gathered so far would be drawn in the fine grade as well.
    if (fine) sheet_.Push(Way::Shadow);  // those before it
    sheet_.shapes.AddBallShadow(at, radius, light.shadow * ball.colour.a, light);
    if (fine) sheet_.Push(Way::Shadow, 0, Grade::Fine);
  } else if (solid.kind() == Renderer::Kind::Tube) {
    const Tube& tube = static_cast<const Tube&>(solid);
    const float scale = tube.world_space ? 1 : std::fabs(tube.object().world_scale().x);
    if (tube.casts_shadow && tube.colour.a > kInvisible)
      sheet_.shapes.AddRodShadow(World(tube.object(), tube.points, tube.world_space), tube.loop, tube.radius * scale,
                                 light.shadow * tube.colour.a, light);
  }
}

void Pieces::AddMesh(MeshView& view) {
  const float shown = view.colour.a * alpha;
  if (!view.mesh || view.mesh->positions.empty() || shown <= kInvisible) return;
  const Mesh& mesh = *view.mesh;
  const Quat turn = view.object().world_rotation();
  const Vec3 scale = view.object().world_scale(), at = view.object().world_position();
  const Vec3 x = turn * Vec3{scale.x, 0, 0}, y = turn * Vec3{0, scale.y, 0}, z = turn * Vec3{0, 0, scale.z};
  // Meshes share one list of vertices, so this mesh's indices are moved up by what was there
  // before; it must be read before the first vertex is added.
  const auto base = static_cast<std::uint32_t>(sheet_.mesh.size());
  const std::uint32_t whole = PackColour(view.colour.WithAlpha(shown));
  // Solid white changes nothing, so the mixing for each vertex can be skipped.
  const bool tinted = whole != 0xFFFFFFFF;
  for (std::size_t i = 0; i < mesh.positions.size(); ++i) {
    const Vec3 p = mesh.positions[i];
    std::uint32_t colour = i < mesh.colours.size() ? mesh.colours[i] : 0xFFFFFFFF;
    if (tinted) {
      std::uint32_t mixed = 0;
      // Multiplies the four bytes one by one and rounds: 200 by 128 gives (25600 + 127) / 255 =
      // 100, and 255 by 255 stays 255.
      for (int shift = 0; shift < 32; shift += 8)
        mixed |= ((colour >> shift & 255) * (whole >> shift & 255) + 127) / 255 << shift;
      colour = mixed;
    }
    // The lists beside the positions may be shorter or empty: a missing normal or texture place
    // becomes zeros, a missing colour white.
    const bool lit = i < mesh.normals.size();
    sheet_.mesh.push_back({at + x * p.x + y * p.y + z * p.z, lit ? turn * mesh.normals[i] : Vec3{},
                           i < mesh.uv0.size() ? mesh.uv0[i] : std::array<float, 4>{},
                           i < mesh.uv1.size() ? mesh.uv1[i] : Vec2{}, colour});
  }
  for (const std::uint32_t index : mesh.triangles) sheet_.triangles.push_back(base + index);
  const Way way = shown < kOpaque ? Way::Veil : Way::Mesh;
  const Picture* picture = view.picture.get();
  const GLuint texture = picture ? sheet_.textures.Find(*picture) : 0;
  view.material ? sheet_.PushOwn(way, *view.material, view.settings, texture) : sheet_.Push(way, texture);
}

void Pieces::AddInterfaceBall(const Image& image, const Plane& plane, const Box2& box) {
  const Vec2 canvas = Screen::canvas();
  const Vec2 at = plane(box.centre());
  // The shorter side decides, measured after the object's scale, so the ball stays round and
  // inside its box.
  const float radius = std::min(box.width * Length(plane.x), box.height * Length(plane.y)) / 2;
  // Balls and shadows pushed below stand in the board's space and not on the canvas, so the sheet
  // has to be given this lens for its solids.
  const Lens& board = sheet_.solids = BoardLens(canvas, lens.pixels);
  // At this depth a unit is as large as a canvas unit. With a canvas 2000 high the depth is about
  // 3172, and a ball 500 above the middle lands halfway up to the top edge.
  const Vec3 centre = board.right * at.x + board.up * at.y + board.forward * (canvas.y / 2 / kHalfField);
  // The weights give the brightness of the ground. On a pale one the shadow is much fainter, 0.15
  // in place of 0.42.
  const bool pale = 0.2126f * ground.r + 0.7152f * ground.g + 0.0722f * ground.b > 0.5f;
  const float strength = (pale ? 0.15f : 0.42f) * image.colour.a * alpha * image.ball_shadow;
  if (strength > 0) {
    BoardLight light;
    // Puts the floor right under the ball, so that it rests on its shadow.
    light.floor_depth = centre.z + radius;
    sheet_.shapes.AddBallShadow(centre, radius, strength, light);
    sheet_.Push(Way::Shadow, 0, Grade::Fine);
  }
  sheet_.shapes.AddBall(board, centre, radius, image.colour.WithAlpha(image.colour.a * alpha));
  sheet_.Push(Way::Ghost, 0, Grade::Fine);
}

void Pieces::AddImage(Image& image, const Box2& box) {
  const Plane plane = PlaneOf(image.object());
  const Colour colour = Shown(image.colour, image.tint, alpha);
  const float half_width = box.width / 2, half_height = box.height / 2;
  // Corners can be no rounder than half the shorter side.
  const float corner = std::min({image.corner, half_width, half_height});
  if (image.ball) return colour.a > kInvisible ? AddInterfaceBall(image, plane, box) : void();
  // The shadow goes first, to lie under the image. It has its own colour and is drawn even if the
  // image itself is invisible.
  if (image.shadow_blur > 0 && image.shadow_colour.a * alpha > kInvisible) {
    sheet_.shapes.Add(lens, plane,
                      {box.centre() + image.shadow_offset, half_width, half_height, corner, 0, image.shadow_blur / 2},
                      image.shadow_colour.WithAlpha(image.shadow_colour.a * alpha));
    sheet_.Push(Way::Rich);
  }
  if (colour.a <= kInvisible) return;
  if (image.picture || image.material) {
    Box2 shown = box;
    if (image.picture && image.keeps_shape) {
      // A picture of 200 by 100 has shape 2; in a box of 100 by 100 it becomes 100 by 50, centred.
      const float shape = static_cast<float>(image.picture->width()) / static_cast<float>(image.picture->height());
      shown.width = std::min(box.width, box.height * shape), shown.height = shown.width / shape;
      shown.x = box.centre().x - shown.width / 2, shown.y = box.centre().y - shown.height / 2;
    }
    // A material without a picture still needs something to be drawn on: one white pixel, made
    // once and kept.
    static const PicturePtr blank = Picture::FromPixels(1, 1, {0xFFFFFFFF});
    return AddPicture(plane, shown, image.picture ? *image.picture : *blank, colour, image, image.material);
  }
  Shape shape{box.centre(), half_width, half_height, corner, image.outline};
  const float amount = std::clamp(image.amount, 0.0f, 1.0f);
  // An empty bar would still leave a thin line from its softened edge.
  if (image.fill != Image::Fill::Whole && amount <= 0) return;
  // The cut comes off one side by shrinking and moving together. Filled from the left by 0.25, a
  // half width of 40 loses 30 and the centre moves 30 left: what remains runs from -40 to -20, a
  // quarter of the 80.
  const float cut_x = half_width * (1 - amount), cut_y = half_height * (1 - amount);
  switch (image.fill) {
    case Image::Fill::Whole:
      break;
    case Image::Fill::FromLeft:
      shape.half_width -= cut_x, shape.centre.x -= cut_x;
      break;
    case Image::Fill::FromRight:
      shape.half_width -= cut_x, shape.centre.x += cut_x;
      break;
    case Image::Fill::FromBottom:
      shape.half_height -= cut_y, shape.centre.y -= cut_y;
      break;
    case Image::Fill::Clockwise:
      // The largest corner makes a square box a disc, from which the arc is cut.
      shape.arc = amount, shape.corner = std::min(half_width, half_height);
      break;
  }
  // After a cut the shape may be narrower than its corners allow, so they are limited again.
  shape.corner = std::min({shape.corner, shape.half_width, shape.half_height});
  sheet_.shapes.Add(lens, plane, shape, colour);
  sheet_.Push(shape.arc < 1 ? Way::Rich : Way::Flat);
}

}  // namespace engine
