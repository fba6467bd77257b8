#pragma once
#include <SDL2/SDL.h>

#include <chrono>
#include <future>
#include <memory>
#include <thread>

#include "engine/app.h"

// Someone at the window, on a thread of their own while the program runs on the main one.
namespace person {

inline void Wait(int ms) { std::this_thread::sleep_for(std::chrono::milliseconds(ms)); }

template <class Ask>
auto OnMain(Ask ask) {
  const auto answer = std::make_shared<std::promise<decltype(ask())>>();
  engine::App::Post([=] { answer->set_value(ask()); });
  return answer->get_future().get();
}

inline void Mouse(Uint32 type, SDL_Point at) {
  SDL_Event event{};
  event.type = type;
  event.button.button = SDL_BUTTON_LEFT;
  event.button.x = at.x;
  event.button.y = at.y;
  SDL_PushEvent(&event);
}

inline void Click(SDL_Point at = {50, 50}) {
  Mouse(SDL_MOUSEBUTTONDOWN, at);
  Wait(40);
  Mouse(SDL_MOUSEBUTTONUP, at);
}

}  // namespace person
