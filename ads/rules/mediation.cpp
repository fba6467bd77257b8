#include "ads/rules/mediation.h"

#include <algorithm>

#include "base/numbers.h"

namespace QV::Policy {

std::string Mediation::NormaliseMode(std::string_view mode) {
  const std::string read = Lower(Trim(mode));
  return read == "shadow" || read == "live" ? read : "off";
}

bool Mediation::ValidUnitId(std::string_view unit) {
  constexpr std::string_view prefix = "ca-app-pub-";
  if (!unit.starts_with(prefix)) return false;
  unit.remove_prefix(prefix.size());
  return unit.size() > 2 && unit.front() != '/' && unit.back() != '/' && std::ranges::count(unit, '/') == 1 &&
         std::ranges::all_of(unit, [](char c) { return c == '/' || (c >= '0' && c <= '9'); });
}

}  // namespace QV::Policy
