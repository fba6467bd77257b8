/*
 * Builds the vertices for flat shapes, solids and shadows in three lists, one for each kind. A
 * piece is a quad of four corners that lies a little over the shape, and its vertices carry sizes
 * and places within the shape, from which the exact edge can be found for each pixel. Lines, rods
 * and rod shadows first thin out their points into path_, which they share and overwrite, and then
 * add a quad for each stretch. AddLine and AddRod answer how many pieces they made, and the caller
 * picks the way of drawing by it.
 */
#include "engine/screen/shapes.h"

#include "engine/text.h"

namespace engine {
namespace {

constexpr float kGlyph = -1;           // in place of a half width
constexpr float kBlurReach = 3;        // standard deviations after which nothing is seen
constexpr float kNoEnd = 100;          // radii beyond a joint, where a rod would end
constexpr float kSteepest = 0.1f;      // of a rod that points at the eye: the sight's part across it
constexpr float kGentleTurn = 0.94f;   // cosine of the sharpest turn at which a line's corner is mitred
constexpr float kSmoothJoin = 0.5f;    // cosine of the sharpest turn that a rod takes without a round join
constexpr float kSameWay = 0.9f;       // cosine between two rods that lie in one another, and have no seam
constexpr float kShadowReach = 0.96f;  // of its radius: what lies further out is too faint to be seen
constexpr float kHalfPixel = 0.51f;    // beyond an edge, where its cover ends
constexpr Vec2 kCorners[] = {{-1, -1}, {1, -1}, {-1, 1}, {1, 1}};

}  // namespace

std::uint32_t PackColour(Colour c) {
  const auto byte = [](float v) { return static_cast<std::uint32_t>(std::clamp(v, 0.0f, 1.0f) * 255 + 0.5f); };
  return byte(c.r) | byte(c.g) << 8 | byte(c.b) << 16 | byte(c.a) << 24;
}

void Shapes::Clear() {
  flat.clear();
  solid.clear();
  shadow.clear();
}

void Shapes::Add(const Lens& lens, const Plane& plane, const Shape& shape, Colour colour) {
  const float pixels = lens.PixelsAt(plane.at), grow = kBlurReach * shape.blur;
  // The quad needs room for the blur and one pixel for the soft edge, turned into plane units. A
  // half width of 40 with a blur of 4, at 2 pixels a unit, gives 40 + 12 + 0.5 = 52.5. The tiny
  // minimum keeps a plane of no size from dividing by zero.
  const float wide = shape.half_width + grow + 1 / (pixels * std::max(Length(plane.x), 1e-9f));
  const float high = shape.half_height + grow + 1 / (pixels * std::max(Length(plane.y), 1e-9f));
  // An arc is drawn around +y: its middle is turned there.
  const float half = kPi * std::clamp(shape.arc, 0.0f, 1.0f);
  const bool whole = shape.arc >= 1;
  // A whole shape gets the sine and cosine of half a turn, set exactly and not computed.
  const float sine = whole ? 0 : std::sin(half), cosine = whole ? -1 : std::cos(half);
  const std::uint32_t packed = PackColour(colour);
  for (const Vec2 corner : kCorners) {
    const Vec2 p{corner.x * wide, corner.y * high};
    // Only the place within the shape is turned, not the corner itself. For an arc of 0.25, which
    // runs clockwise from the top, half is 45 degrees, and the direction up and to the right turns
    // into +y.
    const Vec2 at = whole ? p : Vec2{p.x * cosine - p.y * sine, p.x * sine + p.y * cosine};
    flat.push_back({plane(shape.centre + p), at, shape.half_width, shape.half_height, shape.corner, shape.outline,
                    shape.blur, sine, cosine, packed});
  }
}

void Shapes::AddGlyphs(const Plane& plane, std::span<const Glyph> glyphs, float alpha) {
  for (const Glyph& glyph : glyphs) {
    const std::uint32_t packed = PackColour(glyph.colour.WithAlpha(glyph.colour.a * alpha));
    const auto corner = [&](bool right, bool top) {
      const Vec2 p{right ? glyph.top_right.x : glyph.bottom_left.x, top ? glyph.top_right.y : glyph.bottom_left.y};
      const Vec2 at{right ? glyph.uv_top_right.x : glyph.uv_bottom_left.x,
                    top ? glyph.uv_top_right.y : glyph.uv_bottom_left.y};
      // The negative half width marks the vertex as a glyph's, and the second field then holds a
      // place in the atlas and not in a shape.
      flat.push_back({plane(p), at, kGlyph, 0, 0, 0, 0, 0, -1, packed});
    };
    // The same order of corners as in kCorners, so all quads in the list are built alike.
    corner(false, false), corner(true, false), corner(false, true), corner(true, true);
  }
}

void Shapes::AddPicture(const Plane& plane, Box2 box, Vec2 low, Vec2 high, Colour colour) {
  // The colour is multiplied by its alpha here, unlike that of shapes and glyphs: red at alpha 0.5
  // becomes 0.5, 0, 0, 0.5.
  const std::uint32_t packed = PackColour({colour.r * colour.a, colour.g * colour.a, colour.b * colour.a, colour.a});
  for (const Vec2 corner : kCorners) {
    const Vec2 t{corner.x * 0.5f + 0.5f, corner.y * 0.5f + 0.5f};
    flat.push_back({plane({box.x + t.x * box.width, box.y + t.y * box.height}),
                    {Mix(low.x, high.x, t.x), Mix(low.y, high.y, t.y)},
                    0,
                    0,
                    0,
                    0,
                    0,
                    0,
                    -1,
                    packed});
  }
}

namespace {

// Leaves out points that a straight stretch passes within the tolerance, and doubled ones.
void Simplify(std::span<const Vec3> points, bool loop, float tolerance, std::vector<Vec3>& out) {
  // The points must not be a view of out, which is emptied before they are read. The first and the
  // last point are always kept.
  out.clear();
  for (std::size_t i = 0; i < points.size();) {
    out.push_back(points[i]);
    std::size_t next = i + 1;
    // Tries to reach one point further as long as all those between stay close. Each try tests
    // them again, so the limit of 32 keeps long straight paths from taking ever more time.
    for (; next + 1 < points.size() && next < i + 32; ++next) {
      const Vec3 along = points[next + 1] - points[i];
      const float length = Dot(along, along);
      bool straight = length > 0;
      for (std::size_t k = i + 1; straight && k <= next; ++k) {
        const Vec3 off = Cross(points[k] - points[i], along);
        const float t = Dot(points[k] - points[i], along);
        // The distance from the straight line is the length of off over that of along; both sides
        // are squared to save a root and a division. The bounds on t keep a point where the path
        // runs back over itself.
        straight = Dot(off, off) <= tolerance * tolerance * length && t >= 0 && t <= length;
      }
      if (!straight) break;
    }
    i = next;
  }
  // A loop is closed by repeating its first point, so later steps need no special case for the
  // last stretch. Two points enclose nothing and stay open.
  if (loop && out.size() > 2) out.push_back(out.front());
}

}  // namespace

namespace {

// How a line's width and colour run along it, by the share of its length.
struct Course {
  const Line& line;
  float alpha, length;
  float HalfWidth(float way) const {
    // The length must be above zero; AddLine returns before it asks for a width otherwise.
    const float t = way / length;
    if (line.widths.empty()) return (Mix(line.start_width, line.end_width, t) * line.width - line.soft) / 2;
    const std::size_t last = line.widths.size() - 1;
    // The widths are spread evenly over the length. With three of them, a quarter of the way gives
    // 0.5, halfway between the first and the second.
    const float at = t * static_cast<float>(last);
    // At the very end the index is the last one, and the neighbour is limited too, so nothing is
    // read beyond the list.
    const std::size_t i = std::min(static_cast<std::size_t>(at), last);
    return Mix(line.widths[i], line.widths[std::min(i + 1, last)], at - static_cast<float>(i)) * line.width / 2;
  }
  std::uint32_t ColourAt(float way) const {
    // Ends reach a little beyond the line, where the share would leave 0 to 1.
    const Colour c = Mix(line.start_colour, line.end_colour, std::clamp(way / length, 0.0f, 1.0f));
    return PackColour(c.WithAlpha(c.a * alpha));
  }
};

Vec3 Across(Vec3 way) {
  const Vec3 side = Normalised(Cross({0, 0, 1}, way));
  // A stretch along z has no side in the xy plane, so any fixed one will do.
  return side == Vec3{} ? Vec3{1, 0, 0} : side;
}

struct LineEnd {
  Vec3 at, side;  // side: longer than 1 where the corner is mitred
  float half;     // width
  bool open;      // without an edge: the line goes on
  std::uint32_t colour;
};

void AddStretch(std::vector<FlatVertex>& flat, const LineEnd (&ends)[2], float pixel, bool round) {
  const float length = Length(ends[1].at - ends[0].at);
  const bool closed = !ends[0].open && !ends[1].open;
  // Reach is where the edge lies, counted from x = 0. With both ends closed that is the middle: a
  // quad 12 long with a pixel of 1 has x from -6 to 6 and edges at 5.
  const float reach = closed ? length / 2 - pixel : length + std::max(ends[0].half, ends[1].half);
  // With one open end, x = 0 is shifted so that only the closed end comes near its edge. Closed at
  // the start, with length 10, half width 2 and pixel 1, reach is 12 and x runs from -13 to -3.
  // With both open, neither end gets near.
  const float from = !ends[0].open ? -reach - pixel : !ends[1].open ? reach + pixel - length : -length / 2;
  for (const Vec2 corner : kCorners) {
    const LineEnd& end = ends[corner.x > 0];
    const float x = corner.x > 0 ? from + length : from, y = corner.y * (end.half + pixel);
    flat.push_back({end.at + end.side * y, {x, y}, reach, end.half, round ? end.half : 0, 0, 0, 0, -1, end.colour});
  }
}

}  // namespace

// Stretches that bend gently share their corners. At sharper turns they end roundly, but for those whose other end is
// the line's own and square: a neighbour or a disc closes their joint.
int Shapes::AddLine(const Lens& lens, std::span<const Vec3> points, const Line& line, float alpha) {
  if (points.size() < 2) return 0;
  const float pixel = 1 / lens.PixelsAt(points[0]);
  // Width and colour are taken only at the points, so a line where they change must keep all of
  // them.
  const bool even = line.widths.empty() && line.start_width == line.end_width && line.start_colour == line.end_colour;
  if (even)
    Simplify(points, line.loop, pixel * 0.1f, path_);
  else
    path_.assign(points.begin(), points.end());
  // Simplify has closed the loop already in the even case.
  if (!even && line.loop) path_.push_back(points.front());
  // Equal neighbours would make a stretch without a direction.
  path_.erase(std::unique(path_.begin(), path_.end()), path_.end());
  Course course{line, alpha, 0};
  for (std::size_t i = 1; i < path_.size(); ++i) course.length += Length(path_[i] - path_[i - 1]);
  // This also ends a path that has shrunk to one point, for which there would be no stretch below.
  if (course.length <= 0) return 0;

  const int last = static_cast<int>(path_.size()) - 2;
  const auto direction = [&](int i) {  // of a stretch; none beyond the line's ends
    // In a loop the stretch before the first is the last, and the other way round.
    if (line.loop) i = (i + last + 1) % (last + 1);
    return i < 0 || i > last ? Vec3{} : Normalised(path_[i + 1] - path_[i]);
  };
  int pieces = 0;
  float done = 0;
  bool square_before = false;
  for (int i = 0; i <= last; ++i) {
    const Vec3 along = direction(i), next_to[] = {direction(i - 1), direction(i + 1)};
    const float length = Length(path_[i + 1] - path_[i]);
    const bool square = !line.round_ends && !line.loop && (i == 0 || i == last);
    LineEnd ends[2];
    for (const int e : {0, 1}) {
      // A cosine above 0.94 is a turn of less than about 20 degrees. Beyond the ends the direction
      // is zero, so the product is 0 and the line does not go on.
      const bool goes_on = Dot(along, next_to[e]) > kGentleTurn;
      const Vec3 way = goes_on ? Normalised(along + next_to[e]) : along;
      const float half = course.HalfWidth(done + static_cast<float>(e) * length);
      // A square stretch is left open at its inner end too, so that no cap of its own shows; the
      // joint is closed by the neighbour's round end or by the disc below.
      const bool open = goes_on || (square && next_to[e] != Vec3{});
      // A closed end is pushed out by a pixel for its soft edge, and a round one by half the width
      // more to hold the cap.
      const float further = (open ? 0 : pixel + (square ? 0 : half)) * (e ? 1.0f : -1.0f);
      // The side is stretched so that the width stays the same across a bend: a turn of 18 degrees
      // gives 1 / cos 9, about 1.012. Both neighbours compute the same corners, so no gap is left.
      ends[e] = {path_[i + e] + along * further, Across(way) * (1 / Dot(along, way)), half, open,
                 course.ColourAt(done + static_cast<float>(e) * length + further)};
    }
    // Two square stretches meet only in a line of exactly two. Neither rounds the joint, so a disc
    // as wide as the line fills the notch.
    if (square && square_before && Dot(along, next_to[0]) <= kGentleTurn) {
      const float half = ends[0].half;
      const Vec3 out = along * (half + pixel), side = Across(along);
      AddStretch(
          flat,
          {{path_[i] - out, side, half, false, ends[0].colour}, {path_[i] + out, side, half, false, ends[0].colour}},
          pixel, true);
      ++pieces;
    }
    AddStretch(flat, ends, pixel, !square && !(ends[0].open && ends[1].open));
    ++pieces;
    square_before = square;
    done += length;
  }
  return pieces;
}

void Shapes::AddBall(const Lens& lens, Vec3 centre, float radius, Colour colour) {
  const Vec3 to_eye = lens.ToEye(centre);
  // The sine of half the angle under which the ball is seen. It is kept below 1 so that an eye
  // close to the ball or inside it does not give the root of a negative number.
  const float k = lens.central ? std::min(radius / std::max(Length(lens.eye - centre), 1e-6f), 0.99f) : 0;
  const float seen = radius * std::sqrt(1 - k * k);  // of the circle where sights touch the ball
  // From nearby less than half of the ball is seen, and its outline lies nearer to the eye than
  // the centre. For radius 1 at distance 2, k is 0.5: a circle of radius 0.866, moved 0.5 towards
  // the eye.
  const Vec3 middle = centre + to_eye * (k * radius);
  const Vec3 across = Normalised(lens.right - to_eye * Dot(lens.right, to_eye)), along = Cross(across, to_eye);
  // The quad goes just over half a pixel past the outline: at a radius of 10 pixels, reach is
  // 1.051.
  const float pixels = lens.PixelsAt(middle) * seen, reach = 1 + kHalfPixel / pixels;
  const std::uint32_t packed = PackColour(colour);
  for (const Vec2 c : kCorners)
    solid.push_back({middle + across * (c.x * reach * seen) + along * (c.y * reach * seen),
                     {c.x * reach, c.y * reach, 0},
                     across,
                     along,
                     radius,
                     k,
                     pixels,
                     packed,
                     {}});
}

void Seam::Meet(Vec3 own, Vec3 other) {
  const float straight = Dot(own, other);
  // Nearly equal directions would also bring the divisor below close to zero.
  if (straight > kSameWay) return;
  // The plane midway between both directions cuts this rod where the way along it is slope times
  // the way across. For own {0, 1, 0} and other {1, 0, 0} the slope is 1, a mitre of 45 degrees.
  // Over several meetings the tightest slope on each side is kept.
  const float slope = Dot(other, Cross(own, {0, 0, 1})) / (1 - straight);
  left = std::max(left, slope);
  right = std::min(right, slope);
}

// Stretches that bend gently share their corners and go on as if they were one straight rod; ends and sharp turns are
// round.
int Shapes::AddRod(const Lens& lens, std::span<const Vec3> points, bool loop, float radius, Colour colour,
                   const std::array<Seam, 2>& seams) {
  if (points.size() < 2 || radius <= 0) return 0;
  Simplify(points, loop, radius * 0.01f, path_);
  stretches_.clear();
  // Repeated points are passed over here, as they give no direction. Lengths are counted in radii
  // from now on.
  for (std::size_t i = 0; i + 1 < path_.size(); ++i)
    if (const Vec3 way = path_[i + 1] - path_[i]; way != Vec3{})
      stretches_.push_back({{path_[i], path_[i + 1]}, Normalised(way), Length(way) / radius});
  const std::size_t count = stretches_.size();
  const auto way_to = [&](std::size_t turn) { return stretches_[(turn + count - 1) % count].way; };
  const auto way_from = [&](std::size_t turn) { return stretches_[turn % count].way; };
  const auto gentle = [&](std::size_t turn) {
    // An open rod has no stretch beyond its first and last point, so those are never gentle.
    // Inside, turns below 60 degrees are.
    return (loop || turn % count != 0) && Dot(way_to(turn), way_from(turn)) > kSmoothJoin;
  };
  std::size_t first_sharp = count, last_sharp = 0;
  // Goes backwards, since what is left from a stretch to the next round end builds on the stretch
  // after it: for lengths 3 and 4 with a gentle joint it is 7 and 4. Where a loop goes on past its
  // last stretch, a far value stands for no end.
  for (std::size_t i = count; i-- > 0;) {
    const bool last = i + 1 == count, goes_on = gentle(i + 1);
    stretches_[i].left = stretches_[i].length + (!goes_on ? 0 : last ? kNoEnd : stretches_[i + 1].left);
    // Notes the first and the last sharp inner turn. The seam at the start applies up to the first
    // and the seam at the finish from the last on, so a bend far from a seam is not cut by it.
    // Without a sharp turn both apply throughout.
    if (!goes_on && !last) first_sharp = i + 1, last_sharp = std::max(last_sharp, i + 1);
  }
  const std::uint32_t packed = PackColour(colour);
  float from = count && gentle(0) ? kNoEnd : 0;
  for (std::size_t i = 0; i < count; from += stretches_[i++].length) {
    const Stretch& stretch = stretches_[i];
    // A sharp turn starts a new round end, so the way along is counted from zero again.
    if (i > 0 && !gentle(i)) from = 0;
    for (const bool end : {false, true}) {
      const std::size_t turn = i + end;
      const bool goes_on = gentle(turn);
      const Vec3 at = stretch.ends[end], way = goes_on ? Normalised(way_to(turn) + way_from(turn)) : stretch.way;
      // The rod is flat towards the eye: across stands at right angles to both the rod and the
      // sight, so the quad shows its full width.
      const Vec3 sight = lens.ToEye(at), out = sight - way * Dot(sight, way), across = Cross(Normalised(out), way);
      const float pixels = lens.PixelsAt(at) * radius, reach = 1 + kHalfPixel / pixels;
      const float wider = goes_on ? 1 / Dot(stretch.way, way) : 1;  // a mitre
      // Seen at a slant, a round end sticks out further along the rod than its radius: with out
      // 0.5 long it takes twice the reach. The limit keeps this to ten times for a rod that points
      // at the eye.
      const float further = goes_on ? 0 : (end ? reach : -reach) / std::max(Length(out), kSteepest);
      for (const float side : {-reach, reach})
        solid.push_back({at + across * (side * radius * wider) + stretch.way * (further * radius),
                         {side, from + (end ? stretch.length : 0) + further, from + stretch.left},
                         across,
                         way,
                         radius,
                         0,
                         pixels,
                         packed,
                         {i < first_sharp ? seams[0] : Seam(), i >= last_sharp ? seams[1] : Seam()}});
    }
  }
  return static_cast<int>(count);
}

// Across the light the shadow is a disc or a capsule; each corner slides along the slant to the floor.
void Shapes::AddCapsuleShadow(Vec3 a, Vec3 b, float radius, float floor, float strength, Vec2 slant) {
  // Points from the floor towards the light; the slant is the sideways shift for each unit of
  // depth.
  const Vec3 light = Normalised({-slant.x, -slant.y, -1}), way = Normalised(b - a);
  Vec3 across = Normalised(Cross(light, way));
  // A ball has no direction, and a rod along the light throws a round shadow, so in both cases any
  // side across the light will do.
  if (across == Vec3{}) across = Normalised(Cross(light, {0, 1, 0}));
  const Vec3 along = Cross(across, light);
  // The length of the rod as the light sees it, in radii, never negative, as along is the rod's
  // own direction with the part along the light taken out. Slope is 1 for a rod across the light
  // and falls to 0 for one along it.
  const float length = Dot(b - a, along) / radius, slope = 1 - Dot(way, light) * Dot(way, light);
  for (const Vec2 c : kCorners) {
    const Vec3 p = (c.y < 0 ? a : b) + (across * c.x + along * c.y) * (radius * kShadowReach);
    // A corner 2 above the floor with a slant of 0.5 moves 1 sideways.
    shadow.push_back({{p.x + slant.x * (floor - p.z), p.y + slant.y * (floor - p.z), floor},
                      {c.x * kShadowReach, c.y < 0 ? -kShadowReach : length + kShadowReach, length},
                      strength,
                      way == Vec3{} ? 1 : slope});
  }
}

void Shapes::AddBallShadow(Vec3 centre, float radius, float strength, const BoardLight& light) {
  constexpr float kGrow = 1.45f;
  // Both ends in one place make the capsule a disc. It is wider than the ball to leave room for a
  // soft rim, and the floor is never less than a radius deep.
  AddCapsuleShadow(centre, centre, radius * kGrow, std::max(light.floor_depth, radius), strength, light.slant);
}

void Shapes::AddRodShadow(std::span<const Vec3> points, bool loop, float radius, float strength,
                          const BoardLight& light) {
  constexpr float kGrow = 0.03f, kFaint = 0.5f, kThin = 0.005f;  // below that radius its shadow goes with it
  if (points.size() < 2 || radius <= 0) return;
  // Thin rods fade instead of keeping a shadow wider than themselves: at radius 0.0025 the
  // strength is halved once more, to a quarter.
  strength *= kFaint * std::min(radius / kThin, 1.0f);
  // Much coarser than for the rod itself, a fifth of the radius and not a hundredth, as a soft
  // shadow hides the difference.
  Simplify(points, loop, radius * 0.2f, path_);
  for (std::size_t i = 0; i + 1 < path_.size(); ++i)
    AddCapsuleShadow(path_[i], path_[i + 1], radius + kGrow, light.floor_depth, strength, light.slant);
}

}  // namespace engine
