#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "core/launch.h"

namespace QV {

// A tester's "on" or "off" for one experience, kept in the store. It counts in development and tester builds only.
class TesterOverride {
 public:
  TesterOverride(const char* read_site, const char* write_site, const char* key)
      : read_site_(read_site), write_site_(write_site), key_(key) {}

  static bool Allowed();
  std::string Value();                 // "on", "off" or ""
  std::optional<bool> Forced();        // nothing: as assigned
  bool Store(std::string_view value);  // anything but "on" and "off" clears it

 private:
  const char *read_site_, *write_site_, *key_;
  PerLaunch<std::optional<std::string>> known_;
};

}  // namespace QV
