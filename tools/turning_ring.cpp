/*
 * Turns a ring of numbered balls on sticks about the origin, while a loose ball is shot up at it
 * from below again and again. Build makes the board and its camera; the Ring component then
 * creates the balls, fires the shots and moves everything frame by frame. Each contact told to a
 * shot raises one count, which lives outside the board and so runs on through Rebuild.
 */
#include "tools/turning_ring.h"

#include <cmath>
#include <string>

namespace turning_ring {
namespace {

using namespace engine;

constexpr float kRadius = 2, kSpeed = 60 * kDegrees, kShotSpeed = 8, kShotStart = -4;
// Both are counted in frames, not seconds; the life is shorter than the gap, so a shot is gone
// before the next one starts.
constexpr int kShotEvery = 30, kShotLife = 20;
constexpr float kHalfHeight = 5, kHalfField = 0.3152987888789835f;  // of the view, and its tangent
constexpr Colour kPaper = Colour::Hex(0xEDEBDE), kInk = Colour::Hex(0x161F29);
const Quat kView = Quat::AboutZ(-10) * Quat::AboutX(-60);  // from 30 degrees above the board

int told = 0;
Ref<Object> board;

struct Shot : Component {
  void OnFrame() override { object().set_y(object().position().y + kShotSpeed * Time::delta()); }
  void OnContact(const Ref<Object>&) override { ++told; }
};

// Small enough not to touch its neighbours.
float DotRadius(int dots) { return std::min(0.15f, kRadius * kPi / static_cast<float>(dots) * 0.8f); }

Object& MakeDot(Ref<Object> parent, int dots, int number, Vec2 at) {
  return Object::Build("Dot_Queue", parent, [&](Object& dot) {
    // Up to 33 dots the cap of 0.15 holds; 60 dots get about 0.084.
    const float radius = DotRadius(dots);
    dot.set_position(at);
    auto& ball = dot.add<Ball>();
    ball.radius = radius;
    ball.colour = kInk;
    dot.add<CircleCollider>().radius = radius;
    Object& label = Object::Make("Label", dot);  // before the ball, facing the viewer
    label.set_rotation(kView);
    label.set_position(kView * Vec3{0, 0, -1.4f * radius});
    auto& text = label.add<Text>();
    text.unit = radius / 60;
    text.colour = kPaper;
    text.set_text(std::to_string(number));
  });
}

}  // namespace

void Ring::OnCreate() {
  ring_.reserve(static_cast<std::size_t>(dots_));
  for (int i = 0; i < dots_; ++i) {
    const float angle = 2 * kPi * static_cast<float>(i) / static_cast<float>(dots_);
    const Vec2 home{kRadius * std::cos(angle), kRadius * std::sin(angle)};
    Object& dot = MakeDot(object(), dots_, i + 1, home);
    auto& stick = Object::Make("Stick", object()).add<Tube>();
    stick.radius = DotRadius(dots_) / 8;
    stick.colour = kInk;
    stick.points = {Vec3{}, home};
    ring_.push_back({home, dot, stick});
  }
}

void Ring::OnFrame() {
  // Frames 0, 30, 60 fire and frames 20, 50, 80 clear away. At 60 frames a second a shot climbs
  // about 2.7 units, from -4 past the ring's lowest point at -2.
  const int phase = frames_++ % kShotEvery;
  if (phase == kShotLife && shot_) shot_->Destroy();
  if (phase != 0) return;
  shot_ = MakeDot(object(), dots_, 1, {0, kShotStart});
  shot_->add<Shot>();
}

void Ring::OnLateFrame() {
  angle_ += kSpeed * Time::delta();
  const float c = std::cos(angle_), s = std::sin(angle_);
  for (const Dot& dot : ring_) {
    // Turns the unchanged home by the whole angle instead of nudging the last position, so
    // rounding cannot make the ring shrink or grow.
    const Vec2 at{c * dot.home.x - s * dot.home.y, s * dot.home.x + c * dot.home.y};
    dot.object->set_position(at);
    dot.stick->points[1] = at;
  }
}

void Build(int dots) {
  board = Object::Make("Ring");
  board->add<Ring>(dots);
  Camera& camera = Object::Make("Camera", board).add<Camera>();
  camera.orthographic = false;
  // The light's ground must match the background, or the board would stand out from what surrounds
  // it.
  camera.background = board_light().ground = kPaper;
  camera.object().set_rotation(kView);
  camera.object().set_position(kView * Vec3{0, 0, -kHalfHeight / kHalfField});
}

void Rebuild(int dots) {
  // Needs an earlier Build. The camera hangs from the board too, so destroying this one object
  // clears the scene.
  board->Destroy();
  Build(dots);
}

int overlaps() { return told; }

}  // namespace turning_ring
