#pragma once
#include <coroutine>
#include <cstdint>
#include <exception>
#include <utility>

namespace engine {

// What a routine can wait for: `co_await NextFrame{};`
struct NextFrame {};
struct PhysicsStep {};  // after the contacts of the next fixed step
struct FrameEnd {};     // after drawing
struct Seconds {        // game time
  float seconds;
};
struct RealSeconds {  // real time, also while the game stands still
  float seconds;
};
struct RoutineId {
  std::int64_t id = -1;
  bool running() const;
  void Stop() const;  // what the routine must tidy up is tidied by its destructors
};

// A function that waits in the middle: a coroutine. Give a lambda's captures as parameters, never as captures: they die
// with the lambda.
class Routine {
 public:
  struct Wait {
    enum class Kind { Frame, Physics, FrameEnd, Game, Real, Other } kind = Kind::Frame;
    double amount = 0;
    std::int64_t other = -1;
  };
  struct promise_type {
    Wait wait;
    std::exception_ptr failure;
    Routine get_return_object() { return Routine{std::coroutine_handle<promise_type>::from_promise(*this)}; }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { failure = std::current_exception(); }
    std::suspend_always Until(Wait next) { return wait = next, std::suspend_always{}; }
    auto await_transform(NextFrame) { return Until({Wait::Kind::Frame}); }
    auto await_transform(PhysicsStep) { return Until({Wait::Kind::Physics}); }
    auto await_transform(FrameEnd) { return Until({Wait::Kind::FrameEnd}); }
    auto await_transform(Seconds s) { return Until({Wait::Kind::Game, s.seconds}); }
    auto await_transform(RealSeconds s) { return Until({Wait::Kind::Real, s.seconds}); }
    auto await_transform(RoutineId other) { return Until({Wait::Kind::Other, 0, other.id}); }
  };
  using Handle = std::coroutine_handle<promise_type>;
  explicit Routine(Handle handle) : handle_(handle) {}
  Routine(Routine&& other) noexcept : handle_(std::exchange(other.handle_, {})) {}
  Routine& operator=(Routine&& other) noexcept {
    std::swap(handle_, other.handle_);
    return *this;
  }
  ~Routine() {
    if (handle_) handle_.destroy();
  }
  Handle handle() const { return handle_; }

 private:
  Handle handle_;
};

}  // namespace engine
