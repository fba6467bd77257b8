#pragma once
#include <functional>

namespace platform {

// The manner of a stand-in's answer. Whatever it is, the game gets it on the main thread, in a later frame.
struct Manner {
  bool succeeds = true;
  int times = 1;              // 0: never
  int frames = 1;             // until it comes
  bool other_thread = false;  // it is handed over from another one

  void Answer(const std::function<void()>& fn) const;
};

}  // namespace platform
