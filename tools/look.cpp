// Draws the engine's own test scenes into PNG files: a board of balls, sticks and printed numbers, and an interface.
// Usage: look FOLDER [WIDTH]
#include "tools/look.h"

#include <cstdio>
#include <cstdlib>

#include "engine/screen/screen.h"

using namespace engine;

namespace {

constexpr Colour kPaper = Colour::Hex(0xEDEBDE), kInk = Colour::Hex(0x161F29);

// One scene in a game of its own.
bool Draw(const std::string& file, int width, const std::function<void()>& scene) {
  App::Options options;
  options.sound = false;
  options.boot = scene;
  App::Launch(options);
  App::Frame(0);
  const bool saved = SaveScreen(file, width);
  App::Quit();
  return saved;
}

}  // namespace

int main(int count, char** arguments) {
  const std::string folder = count > 1 ? arguments[1] : ".";
  const int width = count > 2 ? std::atoi(arguments[2]) : 1284;
  const struct {
    const char* name;
    std::function<void()> scene;
  } kScenes[] = {{"board-light", [] { look::RingLevel(kPaper, kInk, kPaper, 0.15f); }},
                 {"board-dark", [] { look::RingLevel(kInk, kPaper, kInk, 0.42f); }},
                 {"menu-light", [] { look::Menu("12", kInk, kPaper); }},
                 {"menu-dark", [] { look::Menu("42", kPaper, kInk); }}};
  for (const auto& [name, scene] : kScenes)
    if (!Draw(folder + "/" + name + ".png", width, scene)) return 1;
}
