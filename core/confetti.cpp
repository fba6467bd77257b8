/*
 * Lets a set of balls fall once over the canvas. Restart() makes them all with random starts, and
 * each frame computes their places from the shared age, so nothing adds up from frame to frame.
 */
#include "core/confetti.h"

#include "engine/time.h"

namespace QV {
namespace {

constexpr float kRadii[] = {8, 12, 18};
constexpr float kFallsWithin = 2.5f, kDrift = 60, kSlowest = 500, kFastest = 1000;

}  // namespace

void Confetti::Restart() {
  // Balls that have fallen out are only inactive; they are destroyed here.
  for (const Ball& ball : balls) engine::Destroy(ball.object);
  balls.clear();
  age = 0;
  const engine::Vec2 half = engine::Screen::canvas() * 0.5f;
  for (int i = 0; i < most; ++i) {
    const float radius = kRadii[i % 3];
    engine::Object& ball = engine::Object::Make("Ball", object());
    const engine::Vec2 from{engine::Random::Range(-half.x, half.x), half.y + radius};
    ball.add<engine::Rect>(from, engine::Vec2{2 * radius, 2 * radius});
    auto& image = ball.add<engine::Image>();
    image.corner = Theme::kRound;
    image.colour = i % 4 == 3 ? accent : Theme::kPaper;
    image.catches_touches = false;
    balls.push_back({ball,
                     from,
                     {engine::Random::Range(-kDrift, kDrift), -engine::Random::Range(kSlowest, kFastest)},
                     engine::Random::Range(0.0f, kFallsWithin)});
  }
}

void Confetti::OnFrame() {
  age += engine::Time::delta();
  const float floor = -engine::Screen::canvas().y;
  for (const Ball& ball : balls) {
    const float t = age - ball.falls_after;
    if (t < 0 || !ball.object->active_self()) continue;
    // With gravity at -80, a ball that began at -500 is 1160 lower after 2 seconds: 1000 by its
    // speed, 160 by gravity.
    const engine::Vec2 at = ball.from + ball.speed * t + engine::Vec2{0, gravity * t * t / 2};
    ball.object->set_position({at.x, at.y, 0});
    if (at.y < floor) ball.object->set_active(false);
  }
}

}  // namespace QV
