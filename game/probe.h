#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/math.h"

namespace QV {

// What stands on the screen, for whoever plays the game from outside: tests and the player in code.
struct GameProbe {
  std::string scene, mechanic, camera, card, toast;
  std::uint64_t attempt = 0;  // another number for each
  int level = 0, left = 0;    // left: dots still to land
  bool over = false, passed = false, failed = false;
  float clock = -1;     // seconds left; -1 without a time limit
  engine::Vec2 hub;     // the ring's centre on the board
  float ring = 0;       // its radius
  bool choose = false;  // the side that is touched fires

  enum class Where { Waiting, Flying, Turning };  // in a queue, on its way, on the ring
  struct Dot {
    std::uint64_t id = 0;
    std::string name;
    engine::Vec2 at;
    float radius = 0;
    engine::Colour colour;
    Where where = Where::Waiting;
    float stick = 1;  // how wide the stick of an empty place is drawn
  };
  std::vector<Dot> dots;
};
GameProbe Probe();
engine::Vec2 Pixel_Of(engine::Vec2 on_board);  // where it is seen

}  // namespace QV
