#include "tools/turning_ring.h"

#include <cmath>
#include <string>

namespace turning_ring {
namespace {

using namespace engine;

constexpr float kRadius = 2, kSpeed = 60 * kDegrees, kShotSpeed = 8, kShotStart = -4;
constexpr int kShotEvery = 30, kShotLife = 20;

int told = 0;
Ref<Object> board;

struct Shot : Component {
  void OnFrame() override { object().set_y(object().position().y + kShotSpeed * Time::delta()); }
  void OnContact(const Contact&) override { ++told; }
};

// Small enough not to touch its neighbours.
float DotRadius(int dots) { return std::min(0.15f, kRadius * kPi / static_cast<float>(dots) * 0.8f); }

Object& MakeDot(Ref<Object> parent, int dots, int number, Vec2 at) {
  return Object::Build("Dot_Queue", parent, [&](Object& dot) {
    const float radius = DotRadius(dots);
    dot.set_position(at);
    dot.add<Ball>().radius = radius;
    dot.add<CircleCollider>().radius = radius;
    Object& label = Object::Make("Label", dot);
    auto& text = label.add<Text>();
    text.unit = radius / 60;
    text.colour = Colour::Hex(0xFFFFFF);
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
    stick.points = {Vec3{}, home};
    ring_.push_back({home, dot, stick});
  }
}

void Ring::OnFrame() {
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
    const Vec2 at{c * dot.home.x - s * dot.home.y, s * dot.home.x + c * dot.home.y};
    dot.object->set_position(at);
    dot.stick->points[1] = at;
  }
}

void Build(int dots) {
  board = Object::Make("Ring");
  board->add<Ring>(dots);
}

void Rebuild(int dots) {
  board->Destroy();
  Build(dots);
}

int overlaps() { return told; }

}  // namespace turning_ring
