#include "engine/sight.h"

#include "tests/engine/playing.h"

namespace engine {
namespace {

struct Looking : Playing {
  Ball& Stand(Vec3 at, float radius) {
    Ball& ball = Object::Make("Ball").add<Ball>();
    ball.radius = 1;
    ball.object().set_position(at);
    ball.object().set_scale(radius);
    return ball;
  }
};

TEST_F(Looking, ABallIsSeenThroughLargeOnesAloneAndHidesWhatIsBehindIt) {
  for (const bool flat : {true, false}) {
    Camera& camera = Object::Make("Camera").add<Camera>();
    camera.object().set_position({0, 0, -20});
    camera.orthographic = flat;
    Ball& ball = Stand({0, 0, 1}, 0.15f);
    EXPECT_EQ(SeenShare(camera, ball), 1);
    const struct {
      Vec3 at;
      float radius, seen;
    } kCases[] = {{{0, 0, 0}, 0.16f, 0}, {{0, 0, 0}, 0.29f, 0},      {{0, 0, 0}, 0.3f, 1},
                  {{0, 0, 2}, 0.2f, 1},  {{0.2f, 0, 0}, 0.2f, 0.5f}, {{0.4f, 0, 0}, 0.2f, 1}};
    for (const auto& c : kCases) {
      Ball& other = Stand(c.at, c.radius);
      EXPECT_NEAR(SeenShare(camera, ball), c.seen, 0.08f) << c.at.x << ' ' << c.at.z << ' ' << c.radius;
      other.object().Destroy();
      Frames(1);
    }
    ball.object().set_scale(0.2f);  // half of 0.35 is less
    Stand({0, 0, 0}, 0.35f);
    EXPECT_EQ(SeenShare(camera, ball), 0);
    ball.in_front = true;
    EXPECT_EQ(SeenShare(camera, ball), 1);
    for (Renderer* one : Renderer::All()) one->object().Destroy();
    Frames(1);
  }
}

}  // namespace
}  // namespace engine
