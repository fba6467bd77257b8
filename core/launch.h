#pragma once
#include <atomic>
#include <utility>

namespace QV {

inline std::atomic<int> launches = 0;  // counted by the boot

// What would be a static of the process, but begins anew with every launch: tests launch many times in one process.
template <class T>
class PerLaunch {
 public:
  T& operator*() {
    if (const int now = launches; std::exchange(launch_, now) != now) value_ = T{};
    return value_;
  }
  T* operator->() { return &**this; }

 private:
  T value_{};
  int launch_ = 0;
};

}  // namespace QV
