#pragma once
#include <atomic>
#include <utility>

namespace QV {

inline std::atomic<int> launches = 0;  // counted by the boot

// What would be a static of the process, but begins anew with every launch: on a phone the process may outlive the
// game, and tests launch many times. Used like the value itself; *x where the type must be plain.
template <class T>
class PerLaunch {
 public:
  PerLaunch(T initial = {}) : initial_(initial), value_(std::move(initial)) {}
  PerLaunch(const PerLaunch&) = delete;

  T& operator*() const {
    if (const int now = launches; std::exchange(launch_, now) != now) value_ = initial_;
    return value_;
  }
  T* operator->() const { return &**this; }
  operator T&() const { return **this; }
  T& operator=(T value) { return **this = std::move(value); }

 private:
  const T initial_;
  mutable T value_;
  mutable int launch_ = 0;
};

}  // namespace QV
