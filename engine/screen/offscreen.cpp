#include <SDL2/SDL.h>

#include <cmath>
#include <utility>

#include "engine/app.h"
#include "engine/guard.h"
#include "engine/interface.h"
#include "engine/screen/context.h"
#include "engine/screen/gl.h"
#include "engine/screen/screen.h"

namespace engine {
namespace {

bool OpenContext() {
  if (SDL_GL_GetCurrentContext()) return true;
  if (!SDL_WasInit(SDL_INIT_VIDEO)) {
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return Log(std::string("no screen: ") + SDL_GetError()), false;
  }
  AskForContext();
  SDL_Window* window = SDL_CreateWindow("", 0, 0, 16, 16, SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN);
  if (window && SDL_GL_CreateContext(window)) return true;
  return Log(std::string("no screen: ") + SDL_GetError()), false;
}

Painter* painter = nullptr;  // outlives everything but its window

}  // namespace

void AskForContext() {
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
}

Painter& ThePainter() {
  if (!painter) painter = new Painter;
  return *painter;
}

void ClosePainter() { delete std::exchange(painter, nullptr); }

bool OpenOffscreen(int width, int height) {
  static const bool open = OpenContext() && (ThePainter(), true);
  if (open && width > 0) {
    const auto target = std::make_shared<gl::Target>(width, height);
    App::SetPainter([target] {
      target->Bind();
      ThePainter().Paint({0, 0, target->width(), target->height()});
      glFlush();
    });
  }
  return open;
}

PicturePtr PaintScreen(int width) {
  if (!OpenOffscreen()) return nullptr;
  const int height = static_cast<int>(std::lround(static_cast<double>(width) * Screen::height() / Screen::width()));
  gl::Target target(width, height);
  ThePainter().Paint({0, 0, width, height});
  return target.Read();
}

bool SaveScreen(const std::string& path, int width) {
  const PicturePtr picture = PaintScreen(width);
  return picture && Guard("SaveScreen", [&] { picture->SavePng(path); });
}

}  // namespace engine
