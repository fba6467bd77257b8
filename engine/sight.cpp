#include "engine/sight.h"

#include <tuple>

#include "engine/camera.h"
#include "engine/interface.h"

namespace engine {
namespace {

constexpr float kLargeEnough = 0.3f, kTimesAsLarge = 2;
constexpr float kRounding = 1e-4f;      // of sizes that are products
constexpr float kHides = 0.5f;          // the alpha from which a piece does
constexpr int kRings = 6, kAround = 6;  // where a ball is looked at: its middle, and rings of 6, 12, … places around it
constexpr int kAlong = 24;              // and a line

// From a ball's centre to the line on which the viewer sees a place.
float PastCentre(const Viewer& viewer, Vec3 place, const Sphere& ball) {
  const Vec3 sight = viewer.ToEye(place), off = ball.at - place;
  return Length(off - sight * Dot(off, sight));
}

}  // namespace

bool ShowsThrough(const Sphere& ball, const Sphere& before) {
  return before.radius + kRounding >= std::max(kTimesAsLarge * ball.radius, kLargeEnough);
}

Colour& shown_through() {
  static Colour print;
  return print;
}

bool Viewer::Covers(const Sphere& before, const Sphere& ball) const {
  const float away = Away(before.at), further = Away(ball.at);
  if (away >= further || (central && away <= 0)) return false;
  const float nearer = central ? away / further : 1;  // its size, brought to where the other stands
  return PastCentre(*this, ball.at, before) < before.radius + ball.radius * nearer;
}

Viewer ViewerOf(const Camera& camera) {
  const Object& eye = camera.object();
  return {eye.world_position(), eye.world_rotation() * Vec3{0, 0, 1}, !camera.orthographic};
}

Sphere SphereOf(const Ball& ball) {
  return {ball.object().world_position(), ball.radius * std::fabs(ball.object().world_scale().x)};
}

Standing StandingOf(const Renderer& piece) {
  using Kind = Renderer::Kind;
  if (piece.kind() == Kind::Text || piece.kind() == Kind::Mesh) return Standing::Print;
  const bool rod = piece.kind() == Kind::Tube && static_cast<const Tube&>(piece).casts_shadow;
  return rod || piece.kind() == Kind::Ball ? Standing::Solid : Standing::Flat;
}

namespace {

// A piece as the eye takes it: a way that a ball or disc has gone along, or where it stands.
struct Shape {
  std::vector<Vec3> points;
  float radius = 0;
  bool hides = false;
};

template <class Way>
Shape Along(const Way& way, float radius, Colour colour) {
  Shape shape{way.points, radius, colour.a >= kHides};
  if (!way.world_space)
    for (Vec3& point : shape.points) point = way.object().ToWorld(point);
  if (way.loop && !shape.points.empty()) shape.points.push_back(shape.points.front());
  return shape;
}

Shape ShapeOf(const Renderer& piece) {
  switch (piece.kind()) {
    case Renderer::Kind::Ball: {
      const Ball& ball = static_cast<const Ball&>(piece);
      const Sphere sphere = SphereOf(ball);
      return {{sphere.at}, sphere.radius, ball.colour.a >= kHides};
    }
    case Renderer::Kind::Sprite: {
      const Sprite& sprite = static_cast<const Sprite&>(piece);
      if (!sprite.picture) return {};
      const bool full = sprite.picture->kind() == Picture::Kind::Disc;
      return {{piece.object().world_position()}, sprite.world_radius(), full && sprite.colour.a >= kHides};
    }
    case Renderer::Kind::Tube: {
      const Tube& tube = static_cast<const Tube&>(piece);
      const float scale = tube.world_space ? 1 : std::fabs(piece.object().world_scale().x);
      return Along(tube, tube.radius * scale, tube.colour);
    }
    case Renderer::Kind::Line: {
      const Line& line = static_cast<const Line&>(piece);
      return Along(line, line.width * line.start_width / 2, line.start_colour);
    }
    default:
      return {};
  }
}

// Where one looks at it.
std::vector<Vec3> Places(const Viewer& viewer, const Shape& shape) {
  std::vector<Vec3> places;
  if (shape.points.size() == 1) {
    const Vec3 at = shape.points[0], sight = viewer.ToEye(at);
    const Vec3 up = Normalised(Cross(sight, {1, 0, 0})), across = Cross(up, sight);
    for (int ring = 0; ring <= kRings; ++ring)
      for (int i = 0; i < std::max(1, ring * kAround); ++i) {
        const float away = shape.radius * static_cast<float>(ring) / (kRings + 0.5f);
        const float angle = 2 * kPi * static_cast<float>(i) / static_cast<float>(std::max(1, ring * kAround));
        places.push_back(at + across * (away * std::cos(angle)) + up * (away * std::sin(angle)));
      }
    return places;
  }
  float length = 0, passed = 0;
  for (std::size_t i = 1; i < shape.points.size(); ++i) length += Length(shape.points[i] - shape.points[i - 1]);
  for (std::size_t i = 1; i < shape.points.size(); ++i) {
    const Vec3 from = shape.points[i - 1], to = shape.points[i];
    const float piece = Length(to - from);
    for (float next; (next = length * (static_cast<float>(places.size()) + 0.5f) / kAlong) < passed + piece;)
      places.push_back(Mix(from, to, (next - passed) / piece));
    passed += piece;
  }
  return places;
}

// Is it drawn over that place of a piece?
bool Hides(const Viewer& viewer, const Shape& over, const Renderer& piece, Vec3 place) {
  const Vec3 sight = viewer.ToEye(place);
  const bool solid = StandingOf(piece) == Standing::Solid;
  const auto hides = [&](Vec3 from, Vec3 to) {  // part of it, as seen from the place
    const Vec3 start = from - place, way = to - from;
    const Vec3 aside = start - sight * Dot(start, sight), across = way - sight * Dot(way, sight);
    const float square = Dot(across, across);
    const float nearest = square > 0 ? std::clamp(-Dot(aside, across) / square, 0.0f, 1.0f) : 0;
    return Length(aside + across * nearest) < over.radius && (!solid || Dot(start + way * nearest, sight) > kRounding);
  };
  if (over.points.size() == 1) return hides(over.points[0], over.points[0]);
  for (std::size_t i = 1; i < over.points.size(); ++i)
    if (hides(over.points[i - 1], over.points[i])) return true;
  return false;
}

// What may hide some of it.
std::vector<Shape> Hiding(const Camera& camera, const Renderer& piece) {
  std::vector<Shape> hiding;
  const bool ball = piece.kind() == Renderer::Kind::Ball;
  const auto order = [](const Renderer& one) {
    return std::tuple(StandingOf(one), one.sorting_order, -one.object().world_position().z, one.id());
  };
  for (const Renderer* one : Renderer::All()) {
    const Standing standing = StandingOf(*one);
    if (one == &piece || standing == Standing::Print || !one->shown() ||
        !(camera.layers >> static_cast<int>(one->object().layer()) & 1))
      continue;
    if (standing == Standing::Flat && order(*one) < order(piece)) continue;
    Shape shape = ShapeOf(*one);
    if (!shape.hides) continue;
    if (ball && one->kind() == Renderer::Kind::Ball &&
        ShowsThrough(SphereOf(static_cast<const Ball&>(piece)), {shape.points[0], shape.radius}))
      continue;
    hiding.push_back(std::move(shape));
  }
  return hiding;
}

}  // namespace

float SeenShare(const Camera& camera, const Renderer& piece) {
  const Viewer viewer = ViewerOf(camera);
  const Box2 screen{0, 0, static_cast<float>(Screen::width()), static_cast<float>(Screen::height())};
  std::vector<Vec3> places = Places(viewer, ShapeOf(piece));
  const auto all = static_cast<float>(places.size());
  std::erase_if(places, [&](Vec3 place) { return !screen.Contains(camera.WorldToScreen(place)); });
  if (places.empty()) return 0;
  const bool in_front = piece.kind() == Renderer::Kind::Ball && static_cast<const Ball&>(piece).in_front;
  if (!in_front)
    for (const Shape& over : Hiding(camera, piece))
      std::erase_if(places, [&](Vec3 place) { return Hides(viewer, over, piece, place); });
  return static_cast<float>(places.size()) / all;
}

}  // namespace engine
