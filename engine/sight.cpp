#include "engine/sight.h"

#include "engine/camera.h"

namespace engine {
namespace {

constexpr float kLargeEnough = 0.3f, kTimesAsLarge = 2;
constexpr float kRounding = 1e-4f;      // of sizes that are products
constexpr float kHides = 0.5f;          // the alpha from which a ball does
constexpr int kRings = 6, kAround = 6;  // where a ball is looked at: its middle, and rings of 6, 12, … places around it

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

namespace {

// What stands before a ball and doesn't let it show through.
std::vector<Sphere> Hiding(const Camera& camera, const Viewer& viewer, const Sphere& ball) {
  std::vector<Sphere> hiding;
  for (const Renderer* one : Renderer::All()) {
    if (one->kind() != Renderer::Kind::Ball || !one->shown()) continue;
    const Ball& other = static_cast<const Ball&>(*one);
    const Sphere sphere = SphereOf(other);
    const bool there = other.colour.a >= kHides && camera.layers >> static_cast<int>(other.object().layer()) & 1;
    if (there && viewer.Covers(sphere, ball) && !ShowsThrough(ball, sphere)) hiding.push_back(sphere);
  }
  return hiding;
}

}  // namespace

float SeenShare(const Camera& camera, const Ball& seen_ball) {
  const Viewer viewer = ViewerOf(camera);
  const Sphere ball = SphereOf(seen_ball);
  const std::vector<Sphere> before = seen_ball.in_front ? std::vector<Sphere>() : Hiding(camera, viewer, ball);
  if (before.empty()) return 1;
  const Vec3 sight = viewer.ToEye(ball.at), up = Normalised(Cross(sight, {1, 0, 0})), across = Cross(up, sight);
  int looked = 0, seen = 0;
  for (int ring = 0; ring <= kRings; ++ring)
    for (int i = 0; i < std::max(1, ring * kAround); ++i) {
      const float away = ball.radius * static_cast<float>(ring) / (kRings + 0.5f);
      const float angle = 2 * kPi * static_cast<float>(i) / static_cast<float>(std::max(1, ring * kAround));
      const Vec3 place = ball.at + across * (away * std::cos(angle)) + up * (away * std::sin(angle));
      const auto hides = [&](const Sphere& other) { return PastCentre(viewer, place, other) < other.radius; };
      ++looked;
      seen += std::none_of(before.begin(), before.end(), hides);
    }
  return static_cast<float>(seen) / static_cast<float>(looked);
}

}  // namespace engine
