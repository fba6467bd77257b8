/*
 * Turns dotted text into an array that compares number by number: "1.10.3" gives {1, 10, 3, 0},
 * which is above 1.9.
 */
#include "core/rules/versions.h"

#include <algorithm>

#include "base/numbers.h"

namespace QV::Policy {

std::optional<Version> ParseVersion(std::string_view text) {
  const auto parts = Split(text, '.');
  Version version{};
  if (parts.size() < 2 || parts.size() > version.size()) return std::nullopt;
  for (std::size_t i = 0; i < parts.size(); ++i) {
    // Digits only, which refuses signs as in "1.-2".
    const bool digits = std::ranges::all_of(parts[i], IsDigit);
    const auto number = digits ? ParseInt(parts[i]) : std::nullopt;
    if (!number) return std::nullopt;
    version[i] = *number;
  }
  return version;
}

}  // namespace QV::Policy
