#pragma once
#include <string>
#include <vector>

#include "engine/math.h"

namespace QV {

// What stands on the screen, for whoever plays the game from outside: tests and the player in code.
struct GameProbe {
  std::string scene, mechanic, camera, card, toast;
  int level = 0, left = 0;  // left: dots still to land
  bool over = false, passed = false, failed = false;
  struct Dot {
    std::string name;
    engine::Vec2 at;
    float radius = 0;
    engine::Colour colour;
  };
  std::vector<Dot> dots;
};
GameProbe Probe();

}  // namespace QV
