// A frame in which nothing begins or ends takes no memory.
#include <cstdlib>
#include <new>

#include "tests/engine/playing.h"

#ifndef __SANITIZE_ADDRESS__  // which keeps its own books
namespace {
long allocations = 0;
}  // namespace

void* operator new(std::size_t size) {
  ++allocations;
  if (void* piece = std::malloc(size)) return piece;
  throw std::bad_alloc();
}
void operator delete(void* piece) noexcept { std::free(piece); }
void operator delete(void* piece, std::size_t) noexcept { std::free(piece); }

namespace engine {
namespace {

TEST_F(Playing, AFrameWithoutNewsTakesNoMemory) {
  struct Turning : Component {
    void OnFrame() override { object().set_angle(static_cast<float>(Time::frame())); }
    void OnLateFrame() override {}
  };
  auto& ring = Object::Make("Ring").add<Turning>();
  for (int i = 0; i < 30; ++i) {
    Object& dot = Object::Make("Dot", ring.object());
    dot.set_x(static_cast<float>(i) * 0.3f);  // each touches six others all the time
    dot.add<CircleCollider>();
    dot.add<Text>().set_text("7");
    Tween::Scale(dot, 1.1f, 0.3f).PingPong();
  }
  ring.Repeat("beat", 0.05f, [] {});
  ring.After(99, [] {});
  ring.Run([]() -> Routine {
    for (;;) co_await NextFrame{};
  }());
  Frames(60);
  const long before = allocations;
  Frames(60);
  EXPECT_EQ(allocations, before);
}

}  // namespace
}  // namespace engine
#endif
