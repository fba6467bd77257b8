#pragma once
#include <vector>

namespace engine {

// 0 selection, 1 success, 2 warning, 3 failure, 4 light, 5 medium, 6 heavy, 7 rigid, 8 soft impact.
struct Haptics {
  static void Play(int pattern);
  static std::vector<int> TakePlayed();  // since last asked; here nothing shakes
};

}  // namespace engine
