#pragma once
#include <string>
#include <string_view>

namespace QV::Policy {

struct Mediation {
  static std::string NormaliseMode(std::string_view mode);  // "off", "shadow" or "live"
  static bool ValidUnitId(std::string_view unit);
};

}  // namespace QV::Policy
