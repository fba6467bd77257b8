#pragma once
#include <string>

namespace platform {

// Reports of handled failures; from any thread.
class CrashReports {
 public:
  virtual ~CrashReports() = default;
  virtual void SetKey(const std::string& name, const std::string& value) = 0;
  virtual void Log(const std::string& line) = 0;
  virtual void Record(const std::string& failure) = 0;  // not fatal
  virtual void SetUserId(const std::string& id) = 0;
  virtual void UncaughtIsFatal(bool on) = 0;
  virtual void LogAll(bool on) = 0;  // on the services' own console lines; else errors only
};

}  // namespace platform
