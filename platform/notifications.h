#pragma once

namespace platform {

// The phone's tray of notifications.
class Notifications {
 public:
  virtual ~Notifications() = default;
  virtual void ClearShown() = 0;
};

}  // namespace platform
