#pragma once
#include <string_view>

namespace engine {

void Say(std::string_view line);  // from any thread

// While one lives, no library writes to the terminal. What the game says meanwhile follows then.
class Hush {
 public:
  Hush();
  Hush(const Hush&) = delete;
  ~Hush();

 private:
  int terminal_;
};

}  // namespace engine
