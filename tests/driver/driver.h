#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/math.h"
#include "tests/scratch.h"

namespace QV {

// Plays the real game from outside, without a window: a clock stepped by hand, touches, and a store of its own.
// One command a line, one line of answer; what it cannot do begins with "error: ".
class Driver {
 public:
  Driver();
  ~Driver();
  std::string Do(std::string_view command);

  void Step(int frames, double per_second = 60);
  bool Until(std::string_view condition, double seconds);  // "scene=Game"
  void Tap(engine::Vec2 pixel);
  std::string Tap(std::string_view text_or_name);               // "" or why not
  bool Tap_Both(std::string_view one, std::string_view other);  // with two fingers in the same frame
  std::string State(std::string_view key) const;                // one value of the state line

  static std::vector<std::string> Cards();  // what `card` opens over the menu
  std::string Autoplay(int left = 0);       // plays the level at hand; "" when passed, or why not

 private:
  void Launch();
  void Try_Again();
  void Quit();
  std::string Tree() const;
  std::string Events() const;
  const Scratch scratch_{"driver"};
  const std::string store_ = scratch_.File("player");
  std::uint64_t seed_ = 1;
};

}  // namespace QV
