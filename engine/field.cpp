/*
 * Turns drawings written as text into signed distances, one for each pixel's centre: negative
 * inside, positive outside up to the field's reach. Draw reads the strokes command by command;
 * curves and arcs become short straight pieces in Contours, and Field measures pixels against
 * those pieces or directly against a circle. Each shape joins the field by the smaller distance,
 * so shapes add up in whatever order they come, and a later one cannot cut into an earlier one.
 */
#include "engine/field.h"

#include <charconv>
#include <stdexcept>
#include <string>

namespace engine {
namespace {

constexpr float kTolerance = 0.04f;  // pixels between a curve and its pieces

// A chord over 1/n of a quadratic strays from it by at most bend / (4n²), bend being |a - 2b + c|;
// this solves for n. A bend of 10 pixels gives √62.5 ≈ 7.9, so 8 pieces. From about 655 pixels on
// the upper bound holds, and the error may pass the tolerance.
int Pieces(float bend) { return std::clamp(static_cast<int>(std::ceil(std::sqrt(bend / (4 * kTolerance)))), 1, 64); }

// over_length is one over the squared length of along, or 0 for a piece without length, which is
// then measured from a alone. Clamping t is what rounds the ends.
float SquaredDistance(Vec2 p, Vec2 a, Vec2 along, float over_length) {
  const Vec2 from = p - a;
  const float t = std::clamp(Dot(from, along) * over_length, 0.0f, 1.0f);
  const Vec2 off = from - along * t;
  return Dot(off, off);
}

}  // namespace

// --- contours
void Contours::MoveTo(Vec2 p) {
  begun_.push_back({points_.size(), 0, false});
  points_.push_back(p);
}

void Contours::QuadTo(Vec2 b, Vec2 c) {
  const Vec2 a = at();
  const int n = Pieces(Length(a - b * 2 + c));
  for (int i = 1; i <= n; ++i) {
    const float t = static_cast<float>(i) / static_cast<float>(n), s = 1 - t;
    LineTo(a * (s * s) + b * (2 * s * t) + c * (t * t));
  }
}

void Contours::CubicTo(Vec2 b, Vec2 c, Vec2 d) {
  const Vec2 a = at();
  // A cubic's second derivative reaches up to 6 times the larger difference, a quadratic's is 2
  // times its own, hence the factor 3.
  const int n = Pieces(3 * std::max(Length(a - b * 2 + c), Length(b - c * 2 + d)));
  for (int i = 1; i <= n; ++i) {
    const float t = static_cast<float>(i) / static_cast<float>(n), s = 1 - t;
    LineTo(a * (s * s * s) + b * (3 * s * s * t) + c * (3 * s * t * t) + d * (t * t * t));
  }
}

// From the ends to the ellipse's centre, then along it.
void Contours::ArcTo(Vec2 radii, float degrees, bool large, bool clockwise, Vec2 to) {
  const Vec2 from = at();
  float rx = std::fabs(radii.x), ry = std::fabs(radii.y);
  if (rx == 0 || ry == 0 || from == to) return LineTo(to);
  const float c = std::cos(degrees * kDegrees), s = std::sin(degrees * kDegrees);
  const Vec2 half = (from - to) * 0.5f, p{c * half.x + s * half.y, c * half.y - s * half.x};
  // Above 1, the radii are too small to reach both ends, and both grow by one factor until they
  // just do. Ends 4 apart with radii of 1 give 4, so the radii become 2 and the centre falls
  // midway.
  const float grow = p.x * p.x / (rx * rx) + p.y * p.y / (ry * ry);
  if (grow > 1) rx *= std::sqrt(grow), ry *= std::sqrt(grow);
  const float d = rx * rx * p.y * p.y + ry * ry * p.x * p.x;
  // Two ellipses pass through both ends; the flags pick one by this sign. The max catches a value
  // that rounding pushed below zero, as can happen after the radii grew.
  const float k = std::sqrt(std::max(0.0f, (rx * rx * ry * ry - d) / d)) * (large == clockwise ? -1.0f : 1.0f);
  const Vec2 m{k * rx * p.y / ry, -k * ry * p.x / rx};
  const Vec2 centre = Vec2{c * m.x - s * m.y, s * m.x + c * m.y} + (from + to) * 0.5f;
  const float begin = std::atan2((p.y - m.y) / ry, (p.x - m.x) / rx);
  float sweep = std::atan2((-p.y - m.y) / ry, (-p.x - m.x) / rx) - begin;
  if (clockwise && sweep < 0) sweep += 2 * kPi;
  if (!clockwise && sweep > 0) sweep -= 2 * kPi;
  const float r = std::max({rx, ry, 1.0f});
  // A chord over the angle θ strays from a circle by r(1 - cos(θ/2)), solved here for θ. With r =
  // 8 a piece spans about 0.2 radians, so a quarter circle takes 8.
  const int n = std::max(1, static_cast<int>(std::ceil(std::fabs(sweep) / (2 * std::acos(1 - kTolerance / r)))));
  for (int i = 1; i < n; ++i) {
    const float a = begin + sweep * static_cast<float>(i) / static_cast<float>(n);
    const Vec2 e{rx * std::cos(a), ry * std::sin(a)};
    LineTo(centre + Vec2{c * e.x - s * e.y, s * e.x + c * e.y});
  }
  LineTo(to);
}

void Contours::Close() {
  if (begun_.empty() || begun_.back().closed) return;
  begun_.back().closed = true;
  // Repeating the first point gives Stroke its closing piece and puts at() back at the start, from
  // where a relative command then counts.
  LineTo(points_[begun_.back().first]);
}

std::vector<Contours::Contour> Contours::all() const {
  std::vector<Contour> contours = begun_;
  for (std::size_t i = 0; i < contours.size(); ++i)
    contours[i].end = i + 1 < contours.size() ? contours[i + 1].first : points_.size();
  return contours;
}

// --- field
Field::Field(int width, int height, float reach)
    : width_(width), height_(height), reach_(reach), distances_(static_cast<std::size_t>(width) * height, reach) {}

// Calls fn(pixel's index, squared distance) for the pixels near a straight piece.
template <class Fn>
void Field::Near(Vec2 a, Vec2 b, float reach, Fn&& fn) {
  // The corners of this box lie further away than the reach, so fn must take the minimum with what
  // is there.
  const int left = std::max(0, static_cast<int>(std::floor(std::min(a.x, b.x) - reach)));
  const int right = std::min(width_ - 1, static_cast<int>(std::ceil(std::max(a.x, b.x) + reach)));
  const int low = std::max(0, static_cast<int>(std::floor(std::min(a.y, b.y) - reach)));
  const int high = std::min(height_ - 1, static_cast<int>(std::ceil(std::max(a.y, b.y) + reach)));
  const Vec2 along = b - a;
  const float length = Dot(along, along), over = length > 0 ? 1 / length : 0;
  for (int y = low; y <= high; ++y)
    for (int x = left; x <= right; ++x)
      fn(static_cast<std::size_t>(y) * width_ + x,
         SquaredDistance({static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f}, a, along, over));
}

void Field::Fill(const Contours& contours) {
  std::vector<float> near(distances_.size(), reach_ * reach_);
  struct Crossing {
    float x;
    int turn;
  };
  std::vector<std::vector<Crossing>> rows(static_cast<std::size_t>(height_));
  const auto edge = [&](Vec2 a, Vec2 b) {
    Near(a, b, reach_, [&](std::size_t i, float d) { near[i] = std::min(near[i], d); });
    if (a.y == b.y) return;
    const int turn = a.y < b.y ? 1 : -1;
    if (turn < 0) std::swap(a, b);
    // Takes the rows whose centres lie from a.y up to, but not including, b.y, so that pieces
    // meeting exactly at a centre count once: 0.5 to 2.5 takes rows 0 and 1, and a piece going on
    // from 2.5 takes row 2.
    const int first = std::max(0, static_cast<int>(std::ceil(a.y - 0.5f)));
    for (int y = first; y < height_ && static_cast<float>(y) + 0.5f < b.y; ++y)
      rows[static_cast<std::size_t>(y)].push_back(
          {a.x + (b.x - a.x) * (static_cast<float>(y) + 0.5f - a.y) / (b.y - a.y), turn});
  };
  const auto& points = contours.points();
  for (const auto& contour : contours.all()) {
    for (std::size_t i = contour.first; i + 1 < contour.end; ++i) edge(points[i], points[i + 1]);
    // Joins the ends even of a contour that was not closed, because the winding comes out right
    // only for full loops. After Close this piece has no length and crosses no row.
    edge(points[contour.end - 1], points[contour.first]);
  }
  for (int y = 0; y < height_; ++y) {
    auto& row = rows[static_cast<std::size_t>(y)];
    std::sort(row.begin(), row.end(), [](const Crossing& a, const Crossing& b) { return a.x < b.x; });
    // Going right, each crossing passed adds its turn. A hole turning against its surround brings
    // the sum back to 0; one turning the same way makes it 2 or -2 and stays filled.
    int winding = 0;
    std::size_t next = 0;
    for (int x = 0; x < width_; ++x) {
      while (next < row.size() && row[next].x <= static_cast<float>(x) + 0.5f) winding += row[next++].turn;
      const std::size_t i = static_cast<std::size_t>(y) * width_ + x;
      const float d = std::sqrt(near[i]);
      distances_[i] = std::min(distances_[i], winding != 0 ? -d : d);
    }
  }
}

void Field::Stroke(const Contours& contours, float width) {
  const float half = width / 2;
  const auto& points = contours.points();
  for (const auto& contour : contours.all())
    for (std::size_t i = contour.first; i < contour.end; ++i) {
      if (i + 1 == contour.end && i != contour.first) break;  // a lone point is a dot
      // Half the width is taken off the distance to the centre line, which leaves the distance to
      // the stroke's edge. The search is widened by as much, or pixels just outside the edge would
      // be missed.
      Near(points[i], points[std::min(i + 1, contour.end - 1)], reach_ + half,
           [&](std::size_t at, float d) { distances_[at] = std::min(distances_[at], std::sqrt(d) - half); });
    }
}

void Field::Disc(Vec2 centre, float radius) {
  Near(centre, centre, reach_ + radius,
       [&](std::size_t at, float d) { distances_[at] = std::min(distances_[at], std::sqrt(d) - radius); });
}

void Field::Ring(Vec2 centre, float radius, float width) {
  Near(centre, centre, reach_ + radius + width / 2, [&](std::size_t at, float d) {
    distances_[at] = std::min(distances_[at], std::fabs(std::sqrt(d) - radius) - width / 2);
  });
}

// --- the drawings' language
namespace {

class Reader {
 public:
  explicit Reader(std::string_view text) : text_(text) {}
  bool more() {
    Skip();
    return !text_.empty();
  }
  bool number_follows() {
    Skip();
    return !text_.empty() && (text_[0] == '-' || text_[0] == '.' || (text_[0] >= '0' && text_[0] <= '9'));
  }
  // Needs text left, as more() has checked for Follow. The dot sign is several bytes long and is
  // answered as '.', which cannot arrive here itself because number_follows takes it for the start
  // of a number.
  char Command() {
    Skip();
    constexpr std::string_view kDot = "•";
    if (text_.starts_with(kDot)) return text_.remove_prefix(kDot.size()), '.';
    const char c = text_[0];
    text_.remove_prefix(1);
    return c;
  }
  float Number() {
    Skip();
    float value = 0;
    const auto [end, error] = std::from_chars(text_.data(), text_.data() + text_.size(), value);
    if (error != std::errc())
      throw std::invalid_argument("drawing: a number is missing at \"" + std::string(text_.substr(0, 12)) + "\"");
    text_.remove_prefix(static_cast<std::size_t>(end - text_.data()));
    return value;
  }
  // Path data may run flags into the next number: "015" is 0, 1 and then 5, which Number would
  // read as one. At the end of the text the answer is false.
  bool Flag() {  // one digit, even without a space after it
    Skip();
    const bool set = !text_.empty() && text_[0] == '1';
    if (!text_.empty()) text_.remove_prefix(1);
    return set;
  }

 private:
  void Skip() {
    while (!text_.empty() && (text_[0] == ' ' || text_[0] == ',' || text_[0] == '\n')) text_.remove_prefix(1);
  }
  std::string_view text_;
};

void AddBox(Contours& out, float x, float y, Vec2 size, Vec2 corner) {
  const float right = x + size.x, low = y + size.y;
  out.MoveTo({x + corner.x, y});
  out.LineTo({right - corner.x, y});
  out.ArcTo(corner, 0, false, true, {right, y + corner.y});
  out.LineTo({right, low - corner.y});
  out.ArcTo(corner, 0, false, true, {right - corner.x, low});
  out.LineTo({x + corner.x, low});
  out.ArcTo(corner, 0, false, true, {x, low - corner.y});
  out.LineTo({x, y + corner.y});
  out.ArcTo(corner, 0, false, true, {x + corner.x, y});
  out.Close();
}

// Follows one drawing from command to command. Its dots are filled even where all else is lines.
class Drawing {
 public:
  Drawing(Field& field, std::string_view strokes, float stroke, Vec2 scale, Vec2 origin)
      : field_(field), in_(strokes), filled_(stroke <= 0), scale_(scale), origin_(origin) {
    // The geometric mean serves both directions: scales of 2 and 8 give 4, so a stroke of 3
    // becomes 12 pixels wide.
    even_ = std::sqrt(scale.x * scale.y);
    width_ = stroke * even_;
    stretched_ = std::fabs(scale.x - scale.y) > 0.001f * even_;
  }
  // Boxes stay apart from the path because pen() reads the path's last point and must not follow
  // them, and because separate fills cannot cancel each other's winding. Unstretched circles enter
  // the field while reading, so a drawing that throws halfway may leave some behind.
  void Draw() {
    while (in_.more()) Follow();
    for (const Contours* shape : {&path_, &boxes_})
      if (!shape->points().empty()) filled_ ? field_.Fill(*shape) : field_.Stroke(*shape, width_);
    if (!discs_.points().empty()) field_.Fill(discs_);
  }

 private:
  void Follow() {
    if (!in_.number_follows()) Take(in_.Command());
    (this->*draw_)();
  }
  void Take(char command) {
    static constexpr struct {
      std::string_view letters;  // a small one counts from the pen, a capital from the origin
      void (Drawing::*draw)();
    } kCommands[] = {{"Mm", &Drawing::Move},    {"Ll", &Drawing::Line},  {"Hh", &Drawing::Level},
                     {"Vv", &Drawing::Upright}, {"Qq", &Drawing::Quad},  {"Cc", &Drawing::Cubic},
                     {"Aa", &Drawing::Arc},     {"Zz", &Drawing::Close}, {"O", &Drawing::Circle},
                     {"R", &Drawing::Box},      {".", &Drawing::Dot}};
    const auto* known =
        std::ranges::find_if(kCommands, [&](const auto& c) { return c.letters.find(command) != c.letters.npos; });
    if (known == std::end(kCommands)) throw std::invalid_argument(std::string("drawing: unknown command ") + command);
    draw_ = known->draw;
    relative_ = command >= 'a' && command <= 'z';
  }

  Vec2 pen() const { return path_.points().empty() ? origin_ : path_.at(); }
  Vec2 base() const { return relative_ ? pen() : origin_; }
  float Across() { return in_.Number() * scale_.x; }
  float Down() { return in_.Number() * scale_.y; }
  Vec2 Size() {
    const float x = Across(), y = Down();
    return {x, y};
  }
  Vec2 Point() { return base() + Size(); }

  void Move() {
    path_.MoveTo(Point());
    draw_ = &Drawing::Line;  // to the points that follow without a letter
  }
  void Line() { path_.LineTo(Point()); }
  void Level() { path_.LineTo({base().x + Across(), pen().y}); }
  void Upright() { path_.LineTo({pen().x, base().y + Down()}); }
  void Quad() {
    // Read into names first, since the order in which a call's arguments are evaluated is not
    // fixed. Both points count from the same pen, which moves only in QuadTo.
    const Vec2 b = Point(), c = Point();
    path_.QuadTo(b, c);
  }
  void Cubic() {
    const Vec2 b = Point(), c = Point(), d = Point();
    path_.CubicTo(b, c, d);
  }
  void Arc() {
    const Vec2 radii = Size();
    const float turn = in_.Number();
    const bool large = in_.Flag(), clockwise = in_.Flag();
    path_.ArcTo(radii, turn, large, clockwise, Point());
  }
  void Close() { path_.Close(); }
  void Box() {
    const Vec2 at = Point(), size = Size();
    AddBox(boxes_, at.x, at.y, size, scale_ * in_.Number());
  }
  void Circle() {
    const Vec2 at = Point();
    AddDisc(at, in_.Number(), filled_);
  }
  void Dot() { AddDisc(Point(), kDotRadius, true); }

  void AddDisc(Vec2 at, float r, bool filled) {
    // A stretched circle is a box whose corners are half its size: radius 8 at scales 2 and 1
    // gives 32 × 16 with corners of 16 × 8.
    if (stretched_)
      AddBox(filled ? discs_ : boxes_, at.x - r * scale_.x, at.y - r * scale_.y, scale_ * (2 * r), scale_ * r);
    else if (filled)
      field_.Disc(at, r * even_);
    else
      field_.Ring(at, r * even_, width_);
  }

  static constexpr float kDotRadius = 8;
  Field& field_;
  Reader in_;
  Contours path_, boxes_, discs_;
  void (Drawing::*draw_)() = &Drawing::Move;
  bool filled_, stretched_, relative_ = false;
  Vec2 scale_, origin_;
  float even_, width_;  // even: the scale of what keeps its shape
};

}  // namespace

void Draw(Field& field, std::string_view strokes, float stroke, Vec2 scale, Vec2 origin) {
  Drawing(field, strokes, stroke, scale, origin).Draw();
}

}  // namespace engine
