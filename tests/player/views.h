#pragma once
#include <string>

namespace player {

// How a player may see the boards: on the screens that are sold, flat and in 3D.
struct View {
  std::string name;
  int width = 1284, height = 2778;
  bool solid = true;

  void Set() const;
  static constexpr int kCount = 10;
  static View Of(int number);
  static void Reset() { View().Set(); }
};

}  // namespace player
