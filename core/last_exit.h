#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace QV {

// How the player last left the app.
struct QVLastExit {
  static void Note();  // now
  static std::optional<double> Seconds_Away();
  // The result they left from: "failed", "passed" or empty for any other screen.
  static void Set_Screen(std::string_view screen);
  static std::string Screen();
};

}  // namespace QV
