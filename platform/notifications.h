#pragma once
#include <optional>
#include <string>

#include "base/dates.h"

namespace platform {

struct NotificationChannel {
  std::string id, name, description;
  bool high = true;  // its importance
};

struct Notification {
  int id = 0;
  std::string channel, title, text;
  QV::Policy::DateTime fire_local;  // by the phone's clock, in whatever zone it is by then
  bool daily = false;               // and every day after
  bool auto_cancel = false;
  std::string data, small_icon, large_icon;
};

enum class NotificationStatus { Unavailable, None, Scheduled, Delivered };

// Reminders that the phone shows by itself, and its tray.
class Notifications {
 public:
  virtual ~Notifications() = default;
  virtual bool Exists() const = 0;  // on this phone; without it nothing is asked, counted or stored

  virtual bool Allowed() const = 0;        // the phone's switch for this game
  virtual bool HasPermission() const = 0;  // the player's answer to the request
  virtual void RequestPermission() = 0;
  virtual void OpenSettings() = 0;  // the game's page in the phone's settings

  virtual void AddChannel(const NotificationChannel& channel) = 0;  // again and again, if need be
  // In place of a waiting one with this id; false: it was not taken.
  virtual bool Schedule(const Notification& notification) = 0;
  virtual void Cancel(int id) = 0;
  virtual void CancelAll() = 0;
  virtual NotificationStatus StatusOf(int id) const = 0;
  virtual std::optional<Notification> Opened() const = 0;  // the one that last opened the game, or brought it back
  virtual void ClearShown() = 0;
};

}  // namespace platform
