#pragma once
#include <functional>
#include <string>

namespace platform {

// Messages sent to this install from outside.
class Push {
 public:
  struct Message {
    std::string from, id;
    bool notification = false;  // else data only
  };
  struct Permission {
    bool granted = false;
    std::string status, error;  // why not
  };

  virtual ~Push() = default;
  virtual void RequestPermission(std::function<void(const Permission&)> then) = 0;
  virtual void GetToken(std::function<void(const std::string& token)> then) = 0;  // "" when there is none
  // One handler each; a new one takes the old one's place.
  virtual void OnToken(std::function<void(const std::string& token)> fn) = 0;
  virtual void OnMessage(std::function<void(const Message&)> fn) = 0;
};

}  // namespace platform
