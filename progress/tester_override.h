#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "core/launch.h"
#include "progress/rules/midnight.h"

namespace QV {

// A tester's choice, kept in the store: "on" or "off" for an experience, unless it knows other values. It counts in
// development and tester builds only.
class TesterOverride {
 public:
  using Normalise = std::string_view (*)(std::string_view);  // what it does not know becomes ""
  TesterOverride(const char* read_site, const char* write_site, const char* key,
                 Normalise normalise = Policy::MidnightOverride::Normalise)
      : read_site_(read_site), write_site_(write_site), key_(key), normalise_(normalise) {}

  static bool Allowed();
  std::string Value();                 // "": none
  std::optional<bool> Forced();        // nothing: as assigned
  bool Store(std::string_view value);  // "" clears it

 private:
  const char *read_site_, *write_site_, *key_;
  Normalise normalise_;
  PerLaunch<std::optional<std::string>> known_;
};

}  // namespace QV
