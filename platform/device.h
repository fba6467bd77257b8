#pragma once
#include <functional>
#include <optional>
#include <string>

namespace platform {

// The phone itself.
class Device {
 public:
  virtual ~Device() = default;
  virtual void OnLowMemory(std::function<void()> fn) = 0;  // one handler
  // What an older version of the game kept in the phone's own preferences.
  virtual std::optional<std::string> OldPreference(const std::string& key) = 0;
};

}  // namespace platform
