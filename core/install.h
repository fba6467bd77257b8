#pragma once
#include <string>

namespace QV {

// This copy of the game on this phone.
struct QVInstall {
  static std::string Id();   // kept for its life; empty when it cannot be stored
  static int Day_Of_Life();  // whole local days since the install day
};

}  // namespace QV
