#pragma once
#include <functional>

namespace platform {

// The store's sheet for rating the game without leaving it. Whether the player rated is never told.
class Review {
 public:
  using Done = std::function<void(bool success)>;

  virtual ~Review() = default;
  virtual bool Exists() const = 0;      // on this phone; without it no button leads there
  virtual void Request(Done then) = 0;  // first
  virtual void Launch(Done then) = 0;   // answers when the sheet is gone
};

}  // namespace platform
