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

  virtual std::string System() const = 0;             // its name and version, for reports
  virtual std::string Graphics() const = 0;           // the same of its graphics chip
  virtual std::string Installer() const = 0;          // the store's package that installed the game; "" when unknown
  virtual void OpenLink(const std::string& url) = 0;  // in its browser, or the app that the link is for
  virtual int TrackingStatus() const = 0;  // 0 undecided, 1 restricted, 2 denied, 3 allowed; -1 where nobody asks
};

}  // namespace platform
