// The game in a real window, and what the desktop does to it.
#include "engine/screen/window.h"

#include <gtest/gtest.h>

#include "engine/engine.h"
#include "engine/screen/gl.h"
#include "tests/window/person.h"

namespace engine {
namespace {

using namespace person;

int presses = 0;
Sprite* ground = nullptr;

void Build() {
  presses = 0;
  Camera& camera = Object::Make("Camera").add<Camera>();
  camera.object().set_position({0, 0, -10});
  ground = &Object::Make("Ground").add<Sprite>();
  ground->picture = Picture::Box();
  ground->size = {100, 100};
  ground->colour = Colour{1, 0, 0};
  Input::Watch(&camera, [](const Touch& touch) { presses += touch.phase == Touch::Phase::Began; });
}

void Tell(SDL_WindowEventID what) {
  SDL_Event event{};
  event.type = SDL_WINDOWEVENT;
  event.window.event = static_cast<Uint8>(what);
  SDL_PushEvent(&event);
}

void Paint(Colour colour) {
  OnMain([=] { return ground->colour = colour, 0; });
}

std::uint32_t Seen() {  // in the middle of the window, once a change had time to be painted
  Wait(400);
  return OnMain([] {
    GLint view[4];
    glGetIntegerv(GL_VIEWPORT, view);
    std::uint32_t pixel = 0;
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glReadPixels(view[2] / 2, view[3] / 2, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &pixel);
    return pixel;
  });
}

void BeUsed() {
  constexpr std::uint32_t kRed = 0xFF0000FF, kGreen = 0xFF00FF00, kBlue = 0xFFFF0000;
  EXPECT_EQ(Seen(), kRed);
  Paint({0, 1, 0});
  EXPECT_EQ(Seen(), kGreen) << "after it stood still";
  Click();
  EXPECT_EQ(OnMain([] { return presses; }), 1);

  Tell(SDL_WINDOWEVENT_FOCUS_LOST);
  Paint({0, 0, 1});
  EXPECT_EQ(Seen(), kBlue) << "in the background too";
  Mouse(SDL_MOUSEBUTTONDOWN, {50, 50});  // some desktops tell of the click first
  Tell(SDL_WINDOWEVENT_FOCUS_GAINED);
  Mouse(SDL_MOUSEBUTTONUP, {50, 50});
  Click();
  EXPECT_EQ(OnMain([] { return presses; }), 1) << "what brings the window back is no shot";
  Wait(200);
  Click();
  EXPECT_EQ(OnMain([] { return presses; }), 2);
  App::Post(App::AskToQuit);
}

TEST(Window, ShowsWhatChangesAndTakesNoReturnForAPress) {
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  std::thread player;
  const auto boot = [&] {
    Build();
    player = std::thread(BeUsed);
  };
  const int code = RunWindow("test", {.boot = boot, .sound = false});
  if (!player.joinable()) GTEST_SKIP() << "no OpenGL ES here";
  player.join();
  EXPECT_EQ(code, 0);
}

}  // namespace
}  // namespace engine
