#pragma once
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace QV {

// Keys of what is stored now.
std::vector<std::string> JourneyKeys();        // a player's journey: a made-up player begins without it
std::vector<std::string> ParkedKeys();         // with the settings and the install: all that comes back after a test
bool IsLent(std::string_view key);             // of those: a made-up player finds it as it is
std::span<const std::string_view> ModeKeys();  // among both, the choices of the modes tab

}  // namespace QV
