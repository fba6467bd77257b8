#pragma once
#include <functional>
#include <string>

namespace platform {

// What the store remembers of the link that led to this install.
class InstallReferrer {
 public:
  virtual ~InstallReferrer() = default;
  virtual void Read(std::function<void(int code, const std::string& referrer)> then) = 0;  // code 0: it is known
};

}  // namespace platform
