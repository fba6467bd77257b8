#pragma once
#include <array>
#include <optional>
#include <string_view>

namespace QV::Policy {

// The numbers of "1.10.3", two to four of them; missing ones are 0, so that "1.2" equals "1.2.0". Compare them with <.
using Version = std::array<int, 4>;
std::optional<Version> ParseVersion(std::string_view text);

}  // namespace QV::Policy
