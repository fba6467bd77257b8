#pragma once
#include <functional>
#include <span>
#include <string>
#include <string_view>

namespace QV {

inline constexpr const char* kNotInRelease = "unavailable in a release build";

// A tester's choice for one feature, which keeps it itself and may refuse it.
struct TesterChoice {
  const char* feature;  // as in "Could not set …"
  std::span<const std::string_view> values;
  bool allowed;
  std::string current;
  std::string_view (*label)(std::string_view);
  std::function<bool(std::string_view)> set;
  std::function<std::string(std::string_view)> done;  // what the panel then says
  std::string before = {};                            // every label
  float height = 46, size = 14;

  std::string Shown() const { return allowed ? std::string(label(current)) : kNotInRelease; }
};

inline std::string On_Off(bool on) { return on ? "ON" : "off"; }

}  // namespace QV
