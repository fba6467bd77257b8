#pragma once
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "base/dates.h"

namespace platform {

struct FetchInfo {                   // of the last fetch
  std::string status = "Pending";    // "Success", "Failure", "Pending"
  std::string reason;                // of a failure: "Throttled", "Error" or none
  QV::Policy::DateTime fetched_utc;  // the last successful one
};

// Values that the makers set from afar, by key. The same account carries analytics, crash reports and push.
class RemoteConfig {
 public:
  virtual ~RemoteConfig() = default;
  // Can the services run on this phone? "Available", or the reason why not.
  virtual void CheckServices(std::function<void(const std::string& status)> then) = 0;
  virtual void SetDefaults(std::vector<std::pair<std::string, std::string>> defaults) = 0;
  // From the network when the last successful fetch is older than that; completed is false when it failed.
  virtual void Fetch(double max_age_seconds, std::function<void(bool completed)> then) = 0;
  virtual void Activate(std::function<void()> then) = 0;       // what was fetched last comes into force
  virtual std::string Text(const std::string& key) const = 0;  // the default where nothing remote is in force, else ""
  virtual FetchInfo LastFetch() const = 0;
};

}  // namespace platform
