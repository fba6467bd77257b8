#pragma once
#include <functional>
#include <string>

namespace platform {

struct PushMessage {
  std::string from, id;
  bool notification = false;  // else data only
};
struct PushPermission {
  bool granted = false;
  std::string status, error;  // why not
};

// Messages sent to this install from outside.
class Push {
 public:
  virtual ~Push() = default;
  virtual void RequestPermission(std::function<void(const PushPermission&)> then) = 0;
  virtual void GetToken(std::function<void(const std::string& token)> then) = 0;  // "" when there is none
  // One handler each; a new one takes the old one's place.
  virtual void OnToken(std::function<void(const std::string& token)> fn) = 0;
  virtual void OnMessage(std::function<void(const PushMessage&)> fn) = 0;
};

}  // namespace platform
