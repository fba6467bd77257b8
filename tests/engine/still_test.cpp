// A frame in which nothing begins or ends takes no memory, and a scene leaves none behind.
#include "tests/allocations.h"
#include "tests/engine/playing.h"

#ifndef __SANITIZE_ADDRESS__
namespace engine {
namespace {

struct Turning : Component {
  void OnFrame() override { object().set_angle(static_cast<float>(Time::frame())); }
  void OnLateFrame() override {}
};

// Thirty dots, each touching six others all the time, and one of each kind of deferred work.
void BuildRing() {
  auto& ring = Object::Make("Ring").add<Turning>();
  for (int i = 0; i < 30; ++i) {
    Object& dot = Object::Make("Dot", ring.object());
    dot.set_x(static_cast<float>(i) * 0.3f);
    dot.add<CircleCollider>();
    dot.add<Text>().set_text("a number too long to be kept in place");
    Tween::Scale(dot, 1.1f, 0.3f).PingPong();
  }
  ring.Repeat("beat", 0.05f, [] {});
  ring.After(99, [] {});
  ring.Run([]() -> Routine {
    for (;;) co_await NextFrame{};
  }());
}

TEST_F(Playing, AFrameWithoutNewsTakesNoMemory) {
  BuildRing();
  Frames(60);
  const long before = allocations;
  Frames(60);
  EXPECT_EQ(allocations, before);
}

TEST_F(Playing, ScenesLeaveNothingBehind) {
  Scenes::Add("Game", BuildRing);
  const auto attempts = [](int count) {
    while (count-- > 0) {
      Scenes::Load("Game");
      Frames(3);
    }
    return living;
  };
  const long before = attempts(10);
  EXPECT_EQ(attempts(200), before);
}

}  // namespace
}  // namespace engine
#endif
