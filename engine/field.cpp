#include "engine/field.h"

#include <charconv>
#include <stdexcept>
#include <string>

namespace engine {
namespace {

constexpr float kTolerance = 0.04f;  // pixels between a curve and its pieces

int Pieces(float bend) { return std::clamp(static_cast<int>(std::ceil(std::sqrt(bend / (4 * kTolerance)))), 1, 64); }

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
  const float grow = p.x * p.x / (rx * rx) + p.y * p.y / (ry * ry);
  if (grow > 1) rx *= std::sqrt(grow), ry *= std::sqrt(grow);
  const float d = rx * rx * p.y * p.y + ry * ry * p.x * p.x;
  const float k = std::sqrt(std::max(0.0f, (rx * rx * ry * ry - d) / d)) * (large == clockwise ? -1.0f : 1.0f);
  const Vec2 m{k * rx * p.y / ry, -k * ry * p.x / rx};
  const Vec2 centre = Vec2{c * m.x - s * m.y, s * m.x + c * m.y} + (from + to) * 0.5f;
  const float begin = std::atan2((p.y - m.y) / ry, (p.x - m.x) / rx);
  float sweep = std::atan2((-p.y - m.y) / ry, (-p.x - m.x) / rx) - begin;
  if (clockwise && sweep < 0) sweep += 2 * kPi;
  if (!clockwise && sweep > 0) sweep -= 2 * kPi;
  const float r = std::max({rx, ry, 1.0f});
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
    const int first = std::max(0, static_cast<int>(std::ceil(a.y - 0.5f)));
    for (int y = first; y < height_ && static_cast<float>(y) + 0.5f < b.y; ++y)
      rows[static_cast<std::size_t>(y)].push_back(
          {a.x + (b.x - a.x) * (static_cast<float>(y) + 0.5f - a.y) / (b.y - a.y), turn});
  };
  const auto& points = contours.points();
  for (const auto& contour : contours.all()) {
    for (std::size_t i = contour.first; i + 1 < contour.end; ++i) edge(points[i], points[i + 1]);
    edge(points[contour.end - 1], points[contour.first]);
  }
  for (int y = 0; y < height_; ++y) {
    auto& row = rows[static_cast<std::size_t>(y)];
    std::sort(row.begin(), row.end(), [](const Crossing& a, const Crossing& b) { return a.x < b.x; });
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

}  // namespace

void Draw(Field& field, std::string_view strokes, float stroke, Vec2 scale, Vec2 origin) {
  constexpr float kDotRadius = 8;
  const float even = std::sqrt(scale.x * scale.y), width = stroke * even;
  const bool stretched = std::fabs(scale.x - scale.y) > 0.001f * even;
  Contours path, boxes, discs;
  Reader in(strokes);
  char command = 'M';
  Vec2 start;
  while (in.more()) {
    if (!in.number_follows()) command = in.Command();
    const bool relative = command >= 'a' && command <= 'z';
    const Vec2 from = path.points().empty() ? origin : path.at(), base = relative ? from : origin;
    const auto across = [&] { return in.Number() * scale.x; };
    const auto down = [&] { return in.Number() * scale.y; };
    const auto point = [&] {
      const float x = across(), y = down();
      return base + Vec2{x, y};
    };
    const auto disc = [&](Vec2 at, float r, bool filled) {
      if (stretched)
        AddBox(filled ? discs : boxes, at.x - r * scale.x, at.y - r * scale.y, {2 * r * scale.x, 2 * r * scale.y},
               scale * r);
      else if (filled)
        field.Disc(at, r * even);
      else
        field.Ring(at, r * even, width);
    };
    switch (command) {
      case 'M':
      case 'm':
        path.MoveTo(start = point());
        command = relative ? 'l' : 'L';
        break;
      case 'L':
      case 'l':
        path.LineTo(point());
        break;
      case 'H':
      case 'h':
        path.LineTo({base.x + across(), from.y});
        break;
      case 'V':
      case 'v':
        path.LineTo({from.x, base.y + down()});
        break;
      case 'Q':
      case 'q': {
        const Vec2 b = point(), c = point();
        path.QuadTo(b, c);
        break;
      }
      case 'C':
      case 'c': {
        const Vec2 b = point(), c = point(), d = point();
        path.CubicTo(b, c, d);
        break;
      }
      case 'A':
      case 'a': {
        const float rx = across(), ry = down(), turn = in.Number();
        const bool large = in.Flag(), clockwise = in.Flag();
        path.ArcTo({rx, ry}, turn, large, clockwise, point());
        break;
      }
      case 'Z':
      case 'z':
        path.Close();
        break;
      case 'O': {
        const Vec2 at = point();
        disc(at, in.Number(), stroke <= 0);
        break;
      }
      case 'R': {
        const Vec2 at = point();
        const float width = across(), height = down();
        AddBox(boxes, at.x, at.y, {width, height}, scale * in.Number());
        break;
      }
      case '.':
        disc(point(), kDotRadius, true);
        break;
      default:
        throw std::invalid_argument(std::string("drawing: unknown command ") + command);
    }
  }
  for (const Contours* shape : {&path, &boxes})
    if (!shape->points().empty()) stroke > 0 ? field.Stroke(*shape, width) : field.Fill(*shape);
  if (!discs.points().empty()) field.Fill(discs);
}

}  // namespace engine
