#pragma once
#include <algorithm>
#include <vector>

namespace QV {

// What a room tells those above it, whom it doesn't know. The boot connects them (app/joints.cpp).
template <class... Args>
class Signal {
 public:
  using Listener = void (*)(Args...);
  void Connect(Listener listener) {  // once, however often the game is launched in this process
    if (std::find(listeners_.begin(), listeners_.end(), listener) == listeners_.end()) listeners_.push_back(listener);
  }
  void operator()(Args... args) const {
    for (const Listener listener : listeners_) listener(args...);
  }

 private:
  std::vector<Listener> listeners_;
};

}  // namespace QV
