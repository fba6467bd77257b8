#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// The process's one running game, from launch to quit. Everything in engine/ works on it.
struct App {
  struct Options {
    std::string store_path = {};      // "": nothing outlives the process
    std::function<void()> boot = {};  // builds the first scene's objects
    bool sound = true;                // else a silent device
    std::uint64_t seed = 0;           // 0: random
  };
  static void Launch(Options options);
  // One frame, in the order the game relies on: scene change, input, fixed steps, started and frame callbacks, deferred
  // work, late callbacks, layout, drawing (when there is a screen), routines at the frame's end, memory.
  static void Frame(double real_seconds);
  static bool running();
  static void Focus(bool gained);
  static bool focused();           // true from the launch until a focus is lost
  static void Pause(bool paused);  // time paused is not played
  // Another app's screen lies over the game. What the window tells meanwhile counts once that is gone.
  static void Cover(bool covered);
  static void OpenedWithLink(const std::string& url);  // before or after the launch
  static std::string TakeLink();
  static void OnLink(std::function<void(const std::string&)> fn);
  static void Quit();       // quit callbacks, save, everything destroyed; Launch may follow
  static void AskToQuit();  // ends the main loop after this frame

  // From any thread: runs on the main thread in step 4 of a later frame.
  static void Post(std::function<void()> fn);

  // The screen, when there is one: draws all cameras and canvases. Set by engine/gl.
  static void SetPainter(std::function<void()> paint);
};

// Scene references left unset, as "Object/Component.reference", over every component alive.
std::vector<std::string> UnsetSceneRefs();

}  // namespace engine
